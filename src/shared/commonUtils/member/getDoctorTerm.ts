/*
 * Gives the translated "Provider" in the Velmont edition and "Doctor" elsewhere.
 */
import { isVelmont } from '@/core/edition'
import { translate } from '@/core/texts/texts'

export const getDoctorTerm = (): string => translate(isVelmont() ? 'Provider' : 'Doctor')
