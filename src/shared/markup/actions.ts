import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { completeTask } from '../commonUtils/navigation/internalUrl'

/** All that a link in a text can do beside leading to an address. */
export const actions: Record<string, (link: HTMLAnchorElement) => void> = {
  path: (link) => completeTask(link.hash.slice(1), router.globals.current.name!),
  reload: () => { void router.stateService.reload() },
  chat: () => Orvia.services.loginFactory.liveChat(),
}
