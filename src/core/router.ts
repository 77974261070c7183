import { hashLocationPlugin, servicesPlugin, UIRouter } from '@uirouter/core'
import type { StateDeclaration } from '@uirouter/core'
import type { RouteParams, RouteState } from './routes'

export const router = new UIRouter()
router.plugin(servicesPlugin)
router.plugin(hashLocationPlugin)

// The library's `_set` ignores `replace` and always adds a history entry, so "Back"
// would go in circles. It also fires `hashchange`, like the browser's own buttons.
Object.assign(router.locationService, {
  _set(_state: unknown, _title: unknown, url: string, replace: boolean) {
    if (replace) history.replaceState(history.state, '', `#${url}`)
    else if (location.hash !== `#${url}`) history.pushState(null, '', `#${url}`)
  },
})

// While a page opens, the library would set the address back to that of the old page, so its update is skipped.
const takeBack = router.urlRouter.update.bind(router.urlRouter)
router.urlRouter.update = (read) => { if (read || !router.globals.transition) takeBack(read) }

// Routes end in "/", but an insurer leads back to an address without it.
router.urlService.config.strictMode(false)

// The library's own type reads "false" as true, and writes 1 and 0.
router.urlService.config.type('bool', {
  encode: (value: unknown) => String(value),
  decode: (text: string) => text === 'true' || text === '1',
  is: (value: unknown) => typeof value === 'boolean',
  equals: (a: unknown, b: unknown) => a === b,
  pattern: /true|false|0|1/,
})

export function registerStates(states: readonly RouteState[]) {
  for (const { template, controller, redirectTo, ...state } of states) {
    router.stateRegistry.register({ ...state, screen: { template, controller, redirectTo } } as StateDeclaration)
  }
}

/** The route from `src/routes` with which a state was registered. */
export const routeOf = (state: StateDeclaration | undefined) => state as unknown as RouteState & {
  screen?: Pick<RouteState, 'template' | 'controller' | 'redirectTo'>
}

/** Current parameters without the router's own entry for the page anchor. */
export function plainParams(params: RouteParams): RouteParams {
  const { '#': _anchor, ...own } = params
  return own
}
