import { cleanUp } from '../reporting/cleanUp'
import { forgetStored } from './owners'

/** Data of a member that a service keeps in memory. Stored values are removed by themselves: see `stored`. */
interface InMemory {
  forget(): void
  /** Belongs to the signed-in member, so it stays while they act for another. */
  survivesSwitch?: boolean
}
const list: InMemory[] = []
export function forgetWithMember(kept: InMemory) { list.push(kept) }

const UNTIL = { 'switch': 'member', 'hand-over': 'signedIn', 'expiry': 'signedIn', 'sign-out': 'visitor' } as const

/** Removes a member's data. Close their page first. Otherwise it could store something again. */
export function forgetMember(occasion: keyof typeof UNTIL) {
  for (const { forget, survivesSwitch } of list) if (occasion !== 'switch' || !survivesSwitch) cleanUp(forget)
  // The old token stays until it is overwritten: without one, another tab would end the new session.
  forgetStored(UNTIL[occasion], occasion === 'hand-over' ? 'auth_token' : undefined)
}
