/*
 * Adds the age of consent to a text's values, as a number and as a translated word. The values are
 * returned at once and filled when the service answers; if it fails, they stay as they were.
 */
import { reactive } from 'vue'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'

const NUMBERS = [
  'one', 'two', 'three', 'four', 'five', 'six', 'seven', 'eight', 'nine', 'ten', 'eleven', 'twelve', 'thirteen',
  'fourteen', 'fifteen', 'sixteen', 'seventeen', 'eighteen', 'nineteen', 'twenty',
]

interface AgeOfConsentValues { ageOfConsent?: number, ageOfConsentText?: string }

/** Adds `[[ageOfConsent]]` and, as a word, `[[ageOfConsentText]]` to the values of a text. */
export function addAgeOfConsent<Values extends object>(
  interpolateParams = reactive({}) as Values,
): Values & AgeOfConsentValues {
  const values = interpolateParams as Values & AgeOfConsentValues
  Orvia.services.kinfoldService.getAgeOfConsent().then((age) => {
    // Age 18 reads index 17, "eighteen". An age of 0 or above 20 has no word.
    const word = age && NUMBERS[age - 1]
    values.ageOfConsent = age
    values.ageOfConsentText = word ? translate(word) : ''
  }, () => {})
  return values
}
