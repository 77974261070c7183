import { leavePage } from '@/core/askToLeave'
import { openPath } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { decoded } from '../commonUtils/navigation/queryString'

/** All that a link in a text can do beside leading to an address. */
export const actions: Record<string, (link: HTMLAnchorElement) => void> = {
  path: (link) => openPath(link.hash.slice(1)),
  /** Another place of the same text, where reading goes on. */
  place(link) {
    const name = JSON.stringify(decoded(link.hash.slice(1)))
    const place = link.closest('.markup')?.querySelector<HTMLElement>(`[id=${name}], [name=${name}]`)
    if (!place) return
    place.tabIndex = -1
    place.focus({ preventScroll: true })
    place.scrollIntoView()
  },
  /** Beside a form it would take along what is typed there. */
  reload: () => { void leavePage(() => router.stateService.reload()) },
  chat: () => Orvia.services.loginFactory.liveChat(),
}
