import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants/first'
import { Orvia } from '@/core/orvia'

interface KinfoldTermValues { kinfoldTerm?: string }

/** The client's name for Kinfold, or the default one. */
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
