import { shallowRef } from 'vue'

type PhoneLibrary = typeof import('libphonenumber-js')

const library = shallowRef<PhoneLibrary>()

/** Fetches the phone-number library for the first field that asks for it. */
export async function loadPhoneNumbers() {
  library.value ??= await import('libphonenumber-js')
}

/**
 * For fields of ten digits: removes the country code of "+1 (205) 555-0142", also with an extension. No area
 * code begins with 1. Numbers from abroad are removed, as their first ten digits would be somebody else's.
 */
export const withoutCountryCode = (typed: string) =>
  /^\s*\+[2-9]/.test(typed) ? '' : typed.replace(/^\D*1(?=(?:\D*\d){10})/, '')

/**
 * North American numbers whose area code is too new for the library. Codes with a 9 in the
 * middle, or with two equal digits at the end like 800 and 911, count only if the library knows them.
 */
const AMERICAN = /^\+1[2-9](?!(\d)\1)[0-8]\d[2-9]\d{6}$/

/**
 * Reads a typed phone number: `value` for the model, with the country code if valid,
 * and `text` for display. Until the library has loaded, any number is taken as it is.
 */
export function readPhoneNumber(typed: string) {
  if (!typed || !library.value) return { valid: true, value: typed, text: typed }
  const digits = library.value.parseIncompletePhoneNumber(typed)
  const number = library.value.parsePhoneNumberFromString(digits.startsWith('+') ? digits : `+1${digits}`)
  if (!number || !(number.isValid() || AMERICAN.test(number.number))) return { valid: false, value: digits, text: typed }
  const text = number.countryCallingCode === '1' ? number.formatNational() : number.formatInternational()
  return { valid: true, value: number.number as string, text }
}
