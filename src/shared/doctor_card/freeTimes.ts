import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import { recordsOf } from '@/core/rest/recordsOf'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import type { ProviderSearchResponse, PssClient, PssProviderResult } from '../records/providerSearch'
import type { ProviderCardDetails } from './providerCardDetails'

const { FACILITY_ALIAS_PREFIX, MEMBER_DEFAULT_TIMEZONE, pssClientIds } = OV_CONSTANTS

/** The edition's client at the provider-search service. Not every edition has one. */
export const pssClient = (): PssClient[] =>
  [{ id: (pssClientIds as Record<string, string | undefined>)[THEME_CONSTANTS.APP_PORTAL] }]

/** A facility's id at the provider-search service. `alias` may have the prefix already, or be a number. */
export const facilityId = (alias: string | number) => FACILITY_ALIAS_PREFIX + String(alias).replace(FACILITY_ALIAS_PREFIX, '')

/** The free times to come, the next one first. */
export const startsOf = (result?: Pick<PssProviderResult, 'next_available_slot'>) =>
  recordsOf(result?.next_available_slot).map(({ start }) => start)
    .filter((start) => moment.utc(start).isAfter()).sort((a, b) => moment.utc(a).diff(moment.utc(b)))
export const startsIn = ({ data }: ProviderSearchResponse) => startsOf(data.providers?.results?.[0])

export async function askFreeTimes(service: NonNullable<ProviderCardDetails['providerService']>, id: string | string[]) {
  const answer = await service.getProviders({ id_: id, client: pssClient() })
  return { answer, result: answer.data.providers?.results?.[0], starts: startsIn(answer) }
}

/** In the clinics' time zone, like all appointments. */
export const atClinic = (instant: string) => moment.utc(instant).tz(MEMBER_DEFAULT_TIMEZONE)
export const timeOf = (instant: string) =>
  atClinic(instant).format('h:mm A').replace('AM', 'a.m.').replace('PM', 'p.m.')

/** By the calendar of the clinics: 0 is today, 1 tomorrow. */
export const daysUntil = (instant: string) =>
  atClinic(instant).startOf('day').diff(moment.tz(MEMBER_DEFAULT_TIMEZONE).startOf('day'), 'days')

/** "Today", "Tomorrow" or the weekday; from a week ahead also the date. */
export function dayOf(instant: string) {
  const days = daysUntil(instant)
  return [translate('Today'), translate('Tomorrow')][days] ?? atClinic(instant).format(days < 7 ? 'dddd' : translate('dddd, MMMM D'))
}

/** The next free time, and up to two more on the same day. */
export const firstOnes = ([first, ...more]: string[]) =>
  first ? [first, ...more.filter((start) => atClinic(start).isSame(atClinic(first), 'day')).slice(0, 2)] : []
