import { openPath } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'

/** All that a link in a text can do beside leading to an address. */
export const actions: Record<string, (link: HTMLAnchorElement) => void> = {
  path: (link) => openPath(link.hash.slice(1)),
  reload: () => { void router.stateService.reload() },
  chat: () => Orvia.services.loginFactory.liveChat(),
}
