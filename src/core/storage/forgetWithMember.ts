import { forgetStored } from './owners'

/** What an area keeps of a member in memory. What it stores goes by itself: see `stored`. */
interface InMemory {
  forget(): void
  /** It belongs to whoever has signed in, not to the member they act for. */
  survivesSwitch?: boolean
}
const list: InMemory[] = []
export function forgetWithMember(kept: InMemory) { list.push(kept) }

const UNTIL = { 'switch': 'member', 'hand-over': 'signedIn', 'expiry': 'signedIn', 'sign-out': 'visitor' } as const

/** The member's page has closed before, or it could still leave something. */
export function forgetMember(occasion: keyof typeof UNTIL) {
  for (const { forget, survivesSwitch } of list) if (occasion !== 'switch' || !survivesSwitch) forget()
  // Without a token in between another tab would end the next session.
  forgetStored(UNTIL[occasion], occasion === 'hand-over' ? 'auth_token' : undefined)
}
