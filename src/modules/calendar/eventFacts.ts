import { OV_CONSTANTS } from '@/core/constants'
import { ApiError } from '@/core/rest/client'
import { textsOf } from '@/core/rest/refusals'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import type { CalendarEvent } from './calendarRecords'
import { dayHeading } from './health_calendar_events_list/days'

const { settings: { NOT_FOUND, SERVER_ERROR }, timeFormats: { hourMinute } } = OV_CONSTANTS

/** The platform's own text for an error, or else `otherwise`. Texts of 5xx errors aren't for members. */
export const reasonOf = (error: unknown, otherwise: Markup | string) =>
  (error instanceof ApiError && error.status < SERVER_ERROR && Object.values(textsOf(error)).at(-1)) || otherwise
/** The error text for an event. A 404 means that it was deleted. */
export const eventFailure = (error: unknown, otherwise: Markup) => (error as ApiError | undefined)?.status === NOT_FOUND
  ? translateMarkup('This event could not be found. It may have been deleted.') : reasonOf(error, otherwise)

/** When an event takes place, where and for whom; what is unknown is left out. */
export function eventFacts(event: CalendarEvent): [label: string, value: string][] {
  const { all_day, end_datetime, family_member, location, rule_text, start_datetime } = event
  const [start, end] = [start_datetime, end_datetime].map((time) => time ? moment(time) : undefined)
  const facts: [string, string | undefined][] = [
    ['Date:', end && !end.isSame(start, 'day') ? `${dayHeading(start)} - ${dayHeading(end)}` : dayHeading(start)],
    ['Time:', all_day ? translate('All Day') : [start, end].flatMap((time) => time?.format(hourMinute) ?? []).join(' - ')],
    ['Repeats', rule_text], ['Event for:', family_member], ['Location:', location],
  ]
  return facts.filter((fact): fact is [string, string] => !!fact[1])
}

/** A "<", with the name behind it, that begins neither a tag that needs no end, nor one with attributes, nor a comment. */
const SIGN = /<(?!(?:br|hr|li|p) ?\/?>|[a-z]\w* [a-z-]+=[^<>]*>|!--)\/?([a-z]\w*)?/gi
/** Notes may hold markup. Any other "<" is plain text, as in "pulse < 60 or > 100" and "<address>", unless it begins a tag that is closed. */
export const notesOf = ({ notes = '' }: CalendarEvent) => notes.replace(SIGN, (found, name?: string) =>
  name && notes.toLowerCase().includes(`</${name.toLowerCase()}`) ? found : `&lt;${found.slice(1)}`)
