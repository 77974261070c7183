import { OV_CONSTANTS } from '@/core/constants'

/** A length in metres; the ratio is the number of millimetres in its unit. */
export const getMeter = (value: number, unitRatio: number): number =>
  value * unitRatio / OV_CONSTANTS.LENGTH_UNIT_RATIOS_WRT_MM.METER
