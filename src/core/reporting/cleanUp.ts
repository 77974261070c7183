import { Orvia } from '../orvia'

/** Runs one of several clean-ups. If it fails, as in the script of an outside chat, the failure is reported and the others still run. */
export function cleanUp(run: () => void) {
  try { run() } catch (error) { Orvia.services.commonUtils.captureException(error) }
}
