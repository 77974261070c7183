/*
 * Reports removed markup as one error with the texts attached; an empty list reports nothing.
 */
import { captureException } from './captureException'

export function reportAttack(removed: string[]) {
  if (removed.length) captureException('Cross Site Attack Detected', { XSS_DATA: removed })
}
