import { leavePage } from '@/core/askToLeave'
import { openPath } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { decoded } from '../commonUtils/navigation/queryString'

/** What links in texts can do instead of opening an address. */
export const actions: Record<string, (link: HTMLAnchorElement) => void> = {
  path: (link) => openPath(link.hash.slice(1)),
  /** Jumps to another place of the same text. */
  place(link) {
    const name = JSON.stringify(decoded(link.hash.slice(1)))
    const place = link.closest('.markup')?.querySelector<HTMLElement>(`[id=${name}], [name=${name}]`)
    if (!place) return
    place.tabIndex = -1
    place.focus({ preventScroll: true })
    place.scrollIntoView()
  },
  /** A reload loses what is typed in a form, so `leavePage` asks first. */
  reload: () => { void leavePage(() => router.stateService.reload()) },
  chat: () => Orvia.services.loginFactory.liveChat(),
}
