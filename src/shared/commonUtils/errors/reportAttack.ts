import { captureException } from './captureException'

/** Reports removed markup as a possible attack. */
export function reportAttack(removed: string[]) {
  if (removed.length) captureException('Cross Site Attack Detected', { XSS_DATA: removed })
}
