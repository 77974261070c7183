import { OV_CONSTANTS } from '@/core/constants'

type DatePickerOptions = typeof OV_CONSTANTS.datePickerOptions

/** The date picker's options with the screen's own laid over them. */
export const getDateConfig = <Overrides extends object>(overrides?: Overrides): DatePickerOptions & Overrides =>
  ({ ...OV_CONSTANTS.datePickerOptions, ...overrides }) as DatePickerOptions & Overrides
