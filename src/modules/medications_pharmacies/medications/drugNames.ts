import { markRaw } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { everyPage } from '@/core/rest/everyPage'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { contains, searchable } from '@/core/texts/contains'
import type { Choice } from '@/shared/records/choice'

const { DEFAULT_MIN_SEARCH_LENGTH, MEDICATION_PAGINATION_LIMIT } = OV_CONSTANTS
const MAX_ROWS = 200
/** Whoever asks while a category is on its way shares its answer. */
const underway = new Map<number, Promise<Choice<string>[]>>()
// What the last session has asked for gets no answer any more.
forgetWithMember({ forget: () => underway.clear() })

/** The names of all drugs of a category. They are kept for the run, unless they are only those for one condition. */
export function drugNames(type: number, condition?: unknown): Promise<Choice<string>[]> {
  if (condition) return everyName(type, condition)
  const { orviaValues } = Orvia.services
  const kept = orviaValues.prescriptionChoices?.[type]
  if (kept) return Promise.resolve(kept.choices)

  const names = underway.get(type) ?? everyName(type).then((choices) => {
    (orviaValues.prescriptionChoices ??= {})[type] = { timestamp: Date.now(), choices }
    return choices
  }).finally(() => underway.delete(type))
  underway.set(type, names)
  return names
}

/** Thousands, and never changed. */
const everyName = async (medication_type: number, condition?: unknown) => markRaw(
  await everyPage<Choice<string>>((page) => Orvia.services.prescriptionService.getPrescriptionChoices({
    page, paginate_by: MEDICATION_PAGINATION_LIMIT, medication_type, condition,
  })))

/** Nothing before the text says enough. Names that begin with it come first: "Zinc" is part of hundreds. */
export function withText(names: readonly Choice<string>[], text: string): Choice<string>[] {
  if (text.trim().length < DEFAULT_MIN_SEARCH_LENGTH) return []
  const found = names.filter(({ display_text, id }) => contains(display_text, text) || contains(id, text))
  const begins = ({ display_text }: Choice<string>) => searchable(display_text).startsWith(searchable(text).trim())
  return [...found.filter(begins), ...found.filter((name) => !begins(name))].slice(0, MAX_ROWS)
}

declare module '@/core/constants/orvia_values' {
  interface OrviaValues {
    /** By medicine category. */
    prescriptionChoices?: Record<string, { timestamp: number, choices: Choice<string>[] }>
  }
}
