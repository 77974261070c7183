import { OV_CONSTANTS } from '@/core/constants'

/** `unitRatio` is the number of millimetres in the value's unit. */
export const getMeter = (value: number, unitRatio: number): number =>
  value * unitRatio / OV_CONSTANTS.LENGTH_UNIT_RATIOS_WRT_MM.METER
