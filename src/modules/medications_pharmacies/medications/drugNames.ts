import { markRaw } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { everyPage } from '@/core/rest/everyPage'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { asListed, contains, searchable } from '@/core/texts/contains'
import type { Choice } from '@/shared/records/choice'

const { DEFAULT_MIN_SEARCH_LENGTH, MEDICATION_PAGINATION_LIMIT } = OV_CONSTANTS
const MAX_ROWS = 200
/** Requests under way by category, shared by all callers. */
const underway = new Map<number, Promise<Choice<string>[]>>()
// Requests of an ended session get no answer any more, so forget them.
forgetWithMember({ forget: () => underway.clear() })

/** All drug names of a category, cached until a reload. Those for one `condition` aren't cached. */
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

/** Raw, as thousands of names that never change needn't be reactive. */
const everyName = async (medication_type: number, condition?: unknown) => markRaw(
  await everyPage<Choice<string>>((page) => Orvia.services.prescriptionService.getPrescriptionChoices({
    page, paginate_by: MEDICATION_PAGINATION_LIMIT, medication_type, condition,
  })))

/** The names that contain `text`, or none if it is short. Names that begin with it come first: "Zinc" is part of hundreds. */
export function withText(names: readonly Choice<string>[], text: string): Choice<string>[] {
  if (text.trim().length < DEFAULT_MIN_SEARCH_LENGTH) return []
  const found = names.filter(({ display_text, id }) => contains(display_text, text) || contains(id, text))
  const begins = ({ display_text }: Choice<string>) => searchable(display_text).startsWith(searchable(asListed(text)).trim())
  return [...found.filter(begins), ...found.filter((name) => !begins(name))].slice(0, MAX_ROWS)
}

declare module '@/core/constants/orvia_values' {
  interface OrviaValues {
    /** Drug names by category. */
    prescriptionChoices?: Record<string, { timestamp: number, choices: Choice<string>[] }>
  }
}
