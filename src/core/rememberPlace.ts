import { onScopeDispose } from 'vue'
import { Orvia } from './orvia'
import { router } from './router'
import { forgetWithMember } from './storage/forgetWithMember'
import { sameSession } from './storage/sameSession'
import { wayBackIn } from './wayBack'

interface Place { top: number, leftFor: string, kept: unknown }
const places = new Map<string, Place>()
forgetWithMember({ forget: () => places.clear() })

/**
 * For long lists: members who come back from a page find the list as they left it. Call it during
 * setup: it returns what `keep` returned when they left, and scrolls to their place as the rows arrive.
 */
export function rememberPlace<Kept>(screen: string, keep?: () => Kept): Kept | undefined {
  const place = places.get(screen)
  places.delete(screen)
  const isSameSession = sameSession()
  onScopeDispose(router.transitionService.onStart({}, (change) => {
    // Only remember the place for a page whose "Back" leads here.
    if (change.to() === change.from() || wayBackIn(change.params()).back !== change.from().name || !isSameSession()) return
    places.set(screen, { top: scrollY, leftFor: change.to().name!, kept: keep?.() })
  }) as () => void)

  if (!place || Orvia.rootScope.latestStateParams?.fromState.name !== place.leftFor) return undefined
  scrollAsItGrows(place.top)
  return place.kept as Kept
}

const OWN_WAY = ['wheel', 'touchstart', 'keydown', 'pointerdown'] as const

/** Scrolls as the page grows, until the place is reached or the member scrolls, presses or types. */
function scrollAsItGrows(top: number) {
  const ended = new AbortController()
  const growth = new ResizeObserver(() => {
    scrollTo({ top, behavior: 'instant' })
    if (scrollY >= top - 1) ended.abort()
  })
  ended.signal.addEventListener('abort', () => growth.disconnect())
  for (const event of OWN_WAY) addEventListener(event, () => ended.abort(), { capture: true, signal: ended.signal })
  growth.observe(document.body)
  onScopeDispose(() => ended.abort())
}
