import moment from '@/core/texts/moment'
import { numberOf } from '@/core/texts/numberOf'
import { translate } from '@/core/texts/texts'
import type { WellnessOverview, WellnessSummary } from './wellness'
import { beyondSensor, summaryOf, todayOf, WELLNESS_KINDS, writtenText } from './wellnessKinds'

/** Such as "Today 3:15PM", with non-breaking spaces. */
export const formatDate = (utc: string) => moment.utc(utc).local().calendar({
  sameDay: translate('[Today] h:mmA'), lastDay: translate('[Yesterday] h:mmA'), nextDay: translate('[Tomorrow] h:mmA'),
  lastWeek: translate('[Last] dddd h:mmA'), nextWeek: 'dddd h:mmA', sameElse: translate('MMM DD - h:mmA'),
}).replaceAll(' ', '\u00A0')

export enum CardState { Value, NothingToday, Empty, Syncing }
const SYNC_IS_FRESH = 60

/**
 * The state of a card. Without a value for today it is `NothingToday` after a
 * recent sync, `Syncing` after an older one if there are readings, else `Empty`.
 */
export function getNoDataState(value: number | string | null, hasData: boolean, lastSync: string | null) {
  if (value !== null) return CardState.Value
  if (!lastSync) return CardState.Empty
  if (moment().diff(moment.utc(lastSync), 'minutes') < SYNC_IS_FRESH) return CardState.NothingToday
  return hasData ? CardState.Syncing : CardState.Empty
}

export interface WellnessCard {
  view: string
  icon: string
  name: string
  value?: string
  isOutside?: boolean
  unit?: string
  share?: number
  text?: string
  state?: 'add' | 'syncing'
  note?: string
}

function cardOf(view: string, summary: WellnessSummary, mayAdd: boolean): WellnessCard {
  const { icon, invitation = 'Add', label, most, show, synced, title, unit } = WELLNESS_KINDS[view]!
  const today = todayOf(view, summary)
  const value = typeof today === 'string' ? writtenText(today)
    : today === null ? undefined : show?.(today, summary) ?? today.toLocaleString('en-US')
  const lastSync = moment.utc(summary.last_sync, moment.ISO_8601).isValid() ? summary.last_sync : null
  const state = getNoDataState(today, summary.wellness_data_exists, lastSync)
  const isEmpty = state === CardState.Empty && mayAdd
  const isSyncing = state === CardState.Syncing && summary.primary_source
  const text = isEmpty ? translate(invitation) : isSyncing ? translate('Syncing. We\'ll alert you when it\'s done')
    : state === CardState.NothingToday ? translate('No data for today.') : undefined
  const [placeholder] = /\w+(?=\]\])/.exec(synced) ?? []
  return {
    view, icon, name: translate(label ?? title), text, value, isOutside: !!beyondSensor(today),
    unit: unit && /\d/.test(value ?? '') ? translate(unit) : undefined,
    share: most && (numberOf(today) ?? 0) / most,
    state: isEmpty ? 'add' : isSyncing ? 'syncing' : undefined,
    note: lastSync ? translate(synced, { [placeholder!]: formatDate(lastSync) }) : undefined,
  }
}

/** A card for each kind that the member's devices measure or that they enter by hand. */
export const wellnessCards = (data: WellnessOverview['data'], mayAdd: boolean) =>
  Object.keys(WELLNESS_KINDS).filter((view) => view !== 'fitness').flatMap((view) => {
    const summary = summaryOf(view, data)
    return summary ? [cardOf(view, summary, mayAdd)] : []
  })
