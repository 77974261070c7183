import { OV_CONSTANTS } from '@/core/constants'
import { toDay } from '@/core/texts/days'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { cloneObject } from '@/shared/commonUtils/text/cloneObject'
import type { Choice, EntryRow, Id, MonthAndYear, Selectable, SubOptionMap } from './records'

/** Adds a row to a group that can grow. */
export function addModelToObject<Model>(rows: EntryRow<Model>[], template: EntryRow<Model>) {
  const last = rows.at(-1)
  rows.push({ ...cloneObject(template), id: last ? last.id + 1 : template.id })
}

export const byText = <Item>(textOf: (item: Item) => string) => (a: Item, b: Item) =>
  textOf(a).toLowerCase().localeCompare(textOf(b).toLowerCase())

/** Compares ids as texts: answers on record may have "4" where options have 4. */
export const hasId = (ids: Id[], id: Id) => ids.map(String).includes(String(id))

/** The kinds of each disease or surgery, with the member's own selected. Kinds that are no longer offered have only an id, and read "Other (23)". */
export const subOptions = (kinds: Record<string, Choice[]> = {}, chosen: (id: string) => Id[] = () => []): SubOptionMap =>
  Object.fromEntries(Object.entries(kinds).map(([id, offered]) => {
    const unlisted = chosen(id).filter((own) => !hasId(offered.map((option) => option.id), own))
    const options = [...offered, ...unlisted.map((own) => ({ id: own, display_text: `${translate('Other')} (${own})` }))]
    return [id, Object.fromEntries(options.map((option) => [option.display_text, { id: option.id, selected: hasId(chosen(id), option.id) }]))]
  }))

const chosenOf = <Option extends Selectable>(options: Record<string, Option> = {}) =>
  Object.entries(options).filter(([, { selected }]) => selected)
export const chosenIds = (options?: SubOptionMap[string]) => chosenOf(options).map(([, { id }]) => id)
export const chosenTexts = (options?: SubOptionMap[string]) => chosenOf(options).map(([text]) => ` - ${text}`).join('')

export function monthAndYear(date: string): Partial<MonthAndYear> {
  const day = toDay(date)
  return day ? { month: day.month() + 1, year: day.year(), value: day.format(OV_CONSTANTS.ISO_DATE_FORMAT) } : {}
}
/** The day on record, or the first of the month if the member has chosen another month. */
export function dayOf({ month, value, year }: Partial<MonthAndYear>) {
  const first = moment({ year, month: month! - 1 })
  return value && first.isSame(value, 'month') ? value : first.format(OV_CONSTANTS.ISO_DATE_FORMAT)
}
