/*
 * Lists four consent choices by id and answers a submission with an empty object.
 */
import type { ConsentChoice } from '@/modules/my_health/consentService'
import type { Handlers } from '../platform'

export const consent: Handlers = {
  consent_choices: { GET: (): ConsentChoice[] => [1, 2, 3, 4].map((id) => ({ id })) },
  member_consent: { POST: () => ({}) },
}
