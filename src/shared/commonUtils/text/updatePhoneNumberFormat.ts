import { nationalPhone } from './nationalPhone'

/** "+12055550134" as "205-555-0134". Numbers that have dashes or parentheses already keep them. */
export function updatePhoneNumberFormat<Phone extends string | null | undefined>(phone: Phone): Phone | string {
  if (!phone) return phone
  // Some phone numbers come as numbers, not texts.
  const digits = String(phone)
  const national = digits.length > 10 ? nationalPhone(digits) : digits
  return /[-(]/.test(national) ? national : national.replace(/^(\d{3})\D*(\d{3})\D*/, '$1-$2-')
}
