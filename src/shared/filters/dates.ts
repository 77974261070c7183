import type { MomentInput } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { getCurrentLanguageCode } from '../commonUtils/language/getCurrentLanguageCode'

const DAY = 'YYYY-MM-DD'
const isDay = (utc: MomentInput) => typeof utc === 'string' && utc.length <= DAY.length
/** A date without a time is the same day wherever the member is. */
const inLocalTime = (utc: MomentInput) => isDay(utc) ? moment(utc) : moment.utc(utc).local()

const filters = {
  toLocalTime: (utc?: MomentInput, format = 'MM/DD/YYYY'): string => utc ? inLocalTime(utc).format(translate(format)) : '',

  /** "in 3 hours" within a day, else "Tomorrow 9:40AM" and the like. */
  toSmartDateTime(utc?: MomentInput, _kind?: unknown, forceCalendar = false): string {
    if (!utc) return ''
    const formats = OV_CONSTANTS[getCurrentLanguageCode() as 'en' | 'es'].MOMENT_SMART_FILTER_CALENDAR
    const time = inLocalTime(utc)
    if (isDay(utc)) {
      // A date without a time shows no hour, and no "15 hours ago" either, which would count from midnight.
      const withoutHour = Object.entries(formats).map(([when, format]) => [when, format.replace(' h:mmA', '')])
      return time.calendar(null, Object.fromEntries(withoutHour) as typeof formats)
    }
    const isNear = moment().diff(time, 'days') === 0
    return isNear && !forceCalendar ? time.fromNow() : time.calendar(null, formats)
  },

  convertFormat: (value: MomentInput, inputFormat: string | undefined, outputFormat: string): string =>
    value ? moment(value, inputFormat).format(translate(outputFormat)) : '',

  /** Writes "05/06" as "5/06". */
  trimDate: (text?: string | null): string => text?.replace(/^0+/, '') ?? '',

  /** The month's name in the member's language, and the rest of the title. */
  monthTitleTranslate: (title?: string | null): string => title?.replace(/\S+/, (month) => translate(month)) ?? '',
}

type DateFilters = typeof filters
declare module '@/core/orvia' { interface Filters extends DateFilters {} }
Object.assign(Orvia.filters, filters)
