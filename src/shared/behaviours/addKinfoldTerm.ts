import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'

interface KinfoldTermValues { kinfoldTerm?: string }

/** What the client calls sharing with the family, or what it is called elsewhere. */
export const termOfKinfold = () =>
  Orvia.services.kinfoldService.getKinfoldTerm().catch(() => OV_CONSTANTS.DEFAULT_KINFOLD_TERM)

/** Adds `[[kinfoldTerm]]` to the values of a text. */
export function addKinfoldTerm<Values extends object>(
  interpolateParams = reactive({}) as Values, { lowerCase = false } = {},
): Values & KinfoldTermValues {
  const values = interpolateParams as Values & KinfoldTermValues
  void termOfKinfold().then((term) => { values.kinfoldTerm = lowerCase ? term.toLowerCase() : term })
  return values
}
