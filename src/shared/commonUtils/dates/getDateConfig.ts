/*
 * Merges the caller's options over the shared date picker defaults into a new object, so the
 * defaults stay unchanged.
 */
import { OV_CONSTANTS } from '@/core/constants'

type DatePickerOptions = typeof OV_CONSTANTS.datePickerOptions

export const getDateConfig = <Overrides extends object>(overrides?: Overrides): DatePickerOptions & Overrides =>
  ({ ...OV_CONSTANTS.datePickerOptions, ...overrides }) as DatePickerOptions & Overrides
