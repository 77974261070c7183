import { captureException } from './captureException'

/** Reports markup that had no business to be there. */
export function reportAttack(removed: string[]) {
  if (removed.length) captureException('Cross Site Attack Detected', { XSS_DATA: removed })
}
