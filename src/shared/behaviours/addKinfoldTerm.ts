import { reactive } from 'vue'
import { Orvia } from '@/core/orvia'

export interface KinfoldTermValues { kinfoldTerm?: string }

/** Adds `[[kinfoldTerm]]` to the values of a text: what the client calls sharing with the family. */
export function addKinfoldTerm<Values extends object>(
  interpolateParams = reactive({}) as Values, { lowerCase = false } = {},
): Values & KinfoldTermValues {
  const values = interpolateParams as Values & KinfoldTermValues
  Orvia.services.kinfoldService.getKinfoldTerm().then((term) => {
    values.kinfoldTerm = lowerCase ? term.toLowerCase() : term
  }, () => {})
  return values
}
