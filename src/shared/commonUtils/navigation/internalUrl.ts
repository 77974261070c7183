import { Orvia } from '@/core/orvia'
import { plainParams, router } from '@/core/router'
import { encodeParams } from './backParams'

const backQuery = (path: string, backState?: string) => backState
  ? `${path.includes('?') ? '&' : '?'}params=${encodeURIComponent(
    encodeParams({ back: backState, params: plainParams(router.globals.params) }))}`
  : ''

/** The address of a screen in this app, with the way back to `backState`. */
export const prepareInternalURL = (path: string, backState?: string): string =>
  `${location.href.split('#')[0]}#${path}${backQuery(path, backState)}`

/** The same on the web portal, for what the phone app opens outside itself. */
export const prepareWebappSiteURL = (path: string, backState?: string): string =>
  `${Orvia.rootScope.APP_URLS?.webapp_domain ?? ''}/${path}${backQuery(path, backState)}`

/** Opens the screen of a to-do, which leads back to the list. */
export function completeTask(path: string | undefined, backState: string) {
  if (path) location.href = prepareInternalURL(path, backState)
}
