/*
 * Looks up the translated label for a sort value and offers this lookup to the app as the Orvia
 * service commonFilterUtils.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'

const { RELEVANCE, RATINGS, AVAILABILITY, DISTANCE, ALPHABET } = OV_CONSTANTS.SORT_OPTIONS
/** The index of a choice is its id. */
const CHOICES: [value: string, text: string][] = [
  [RELEVANCE, 'Relevance'], [RATINGS, 'Highest rated'], [AVAILABILITY, 'Next available'], [DISTANCE, 'Distance'],
  [ALPHABET, 'Alphabetical order'],
]

export interface SortingChoice { id: number, label: string, name: string, value: string }

function getSortingChoice(option: string): SortingChoice | undefined {
  // A value outside CHOICES gives -1 and thus undefined. DISTANCE, the fourth entry, has id 3, so
  // reordering the list changes the ids.
  const id = CHOICES.findIndex(([value]) => value === option)
  if (id < 0) return undefined
  const text = translate(CHOICES[id]![1])
  return { id, label: text, name: text, value: option }
}

const commonFilterUtils = { getSortingChoice }

declare module '@/core/orvia' {
  interface Services { commonFilterUtils: typeof commonFilterUtils }
}
Orvia.service('commonFilterUtils', () => commonFilterUtils)
