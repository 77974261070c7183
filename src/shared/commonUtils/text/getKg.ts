import { OV_CONSTANTS } from '@/core/constants'

/** `unitRatio` is the number of grams in the value's unit. */
export const getKg = (value: number, unitRatio: number): number =>
  value * unitRatio / OV_CONSTANTS.WEIGHT_UNIT_RATIOS_WRT_GM.KILOGRAM
