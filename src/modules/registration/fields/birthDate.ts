/*
 * Checks a birth date against the future, the earliest date allowed and the age of consent, and
 * gives the first problem as a translated message.
 */
import type { Moment } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import type { Wizard } from '../wizard/useWizard'

export function birthDateProblem(date: Moment | undefined, ageOfConsent: number): string | undefined {
  // A missing date is no problem here, so whether one is required has to be checked elsewhere.
  if (!date) return undefined
  if (date.isAfter(moment())) return translate('Oops! Birth date cannot be a future date.')
  // Compares whole days, so the limit itself still passes.
  if (date.isBefore(OV_CONSTANTS.MAXIMUM_REGISTRATION_DATE, 'day')) {
    return translate('Oops! Birth date cannot be before 12/31/1899.')
  }
  // The limit carries the current time. At 09:00 on an 18th birthday it is 09:00 on the day of
  // birth, so a date held as midnight is before it and passes.
  if (!date.isBefore(moment().subtract(ageOfConsent, 'years'))) {
    return translate('You must be at least [[ageOfConsent]] years old to create an account.', { ageOfConsent })
  }
}

export const hasWrongBirthDate = ({ ageOfConsent, forms }: Wizard): boolean =>
  !!birthDateProblem(forms.personalInfoForm.birthDate as Moment | undefined, ageOfConsent)

/** Focuses a wrong date, whose field shows the reason. */
export function isBirthDateRight(wizard: Wizard): boolean {
  const isRight = !hasWrongBirthDate(wizard)
  if (!isRight) wizard.form.fields.date_of_birth?.element()?.focus()
  return isRight
}
