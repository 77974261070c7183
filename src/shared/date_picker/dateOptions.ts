import type { Moment, MomentInput } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import moment from '@/core/texts/moment'

/** A screen's options for a date field. Times of day are ignored. */
export interface DatePickerOptions {
  minDate?: MomentInput
  maxDate?: MomentInput
  /** Where an empty calendar opens. */
  initDate?: MomentInput
  /** "month" asks for a month and a year only. */
  minMode?: 'day' | 'month'
  datepickerMode?: 'day' | 'month' | 'year'
  dateDisabled?: (day: Moment) => boolean
}

const { dateFormats, altDateInputFormats, MINIMUM_REGISTRATION_AGE } = OV_CONSTANTS

export const formatOf = (mask: string) => (mask === '99/9999' ? dateFormats[15]! : dateFormats[4]!)

/** A typed text as a date, when it is one. */
export function readDate(text: string, format: string): Moment | undefined {
  const date = moment(text, [format, ...altDateInputFormats], true)
  return date.isValid() ? date : undefined
}

/** Error keys: "date" for an invalid or disabled date, "min" or "max" out of range. */
export function dateErrors(value: MomentInput, { dateDisabled, minDate, maxDate, minMode = 'day' }: DatePickerOptions): string[] {
  const date = moment(value)
  if (!date.isValid() || dateDisabled?.(date)) return ['date']
  if (minDate && date.isBefore(minDate, minMode)) return ['min']
  if (maxDate && date.isAfter(maxDate, minMode)) return ['max']
  return []
}

/** Error keys of a date of birth: "dob" for an impossible one, "age" for somebody too young to register. */
export function dobErrors(value: MomentInput): string[] {
  const isDate = !dateErrors(value, OV_CONSTANTS.datePickerOptions as DatePickerOptions).length
  const isOldEnough = isDate && !moment(value).isAfter(moment().subtract(MINIMUM_REGISTRATION_AGE, 'years'))
  return [...(isDate ? [] : ['dob']), ...(isOldEnough ? [] : ['age'])]
}
