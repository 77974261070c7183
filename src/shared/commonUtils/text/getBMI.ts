/*
 * Divides kilograms by the square of metres. The default ratios take inches and pounds: 70 and 154
 * give about 22.1.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { getKg } from './getKg'
import { getMeter } from './getMeter'

export function getBMI(
  height: number, weight: number,
  heightRatio: number = OV_CONSTANTS.LENGTH_UNIT_RATIOS_WRT_MM.INCH,
  weightRatio: number = OV_CONSTANTS.WEIGHT_UNIT_RATIOS_WRT_GM.POUND,
): number {
  return getKg(weight, weightRatio) / getMeter(height, heightRatio) ** 2
}
