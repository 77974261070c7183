import { nationalPhone } from './nationalPhone'

/** Drops the country code and parts the digits with dashes, unless the text has its own form. */
export function updatePhoneNumberFormat<Phone extends string | null | undefined>(phone: Phone): Phone | string {
  if (!phone) return phone
  // Some come as numbers.
  const digits = String(phone)
  const national = digits.length > 10 ? nationalPhone(digits) : digits
  return /[-(]/.test(national) ? national : national.replace(/^(\d{3})\D*(\d{3})\D*/, '$1-$2-')
}
