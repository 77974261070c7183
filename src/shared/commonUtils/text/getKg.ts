import { OV_CONSTANTS } from '@/core/constants'

/** A weight in kilograms; the ratio is the number of grams in its unit. */
export const getKg = (value: number, unitRatio: number): number =>
  value * unitRatio / OV_CONSTANTS.WEIGHT_UNIT_RATIOS_WRT_GM.KILOGRAM
