import Rox, { Flag, RoxNumber, RoxString } from 'rox-browser'
import { configConstant } from '../../environment'
import { flags, NAMESPACE } from '../flagTable'
import type { FlagName } from '../flagTable'
import { within } from '../../timers'

const PATIENCE = 5_000

function made(values: (typeof flags)[FlagName]) {
  if (!Array.isArray(values)) return new Flag(values)
  const [standard, ...others] = values
  return typeof standard === 'number' ? new RoxNumber(standard, others) : new RoxString(standard, others)
}
const own = Object.fromEntries(Object.entries(flags).map(([name, values]) => [name, made(values)]))

/** Waits at most `PATIENCE` for the flag service. Until it answers, its last values or the defaults hold. */
export async function setup() {
  Rox.register(NAMESPACE, own)
  await within(PATIENCE, Rox.setup(configConstant.CLOUDBEES_API_KEY))
}

export const evaluate = (name: FlagName, context: Record<string, unknown>): unknown => own[name]!.getValue(context)
