import { isVelmont } from '@/core/edition'
import { translate } from '@/core/texts/texts'

/** What the edition calls those who care for members. */
export const getDoctorTerm = (): string => translate(isVelmont() ? 'Provider' : 'Doctor')
