import { hashLocationPlugin, servicesPlugin, UIRouter } from '@uirouter/core'
import type { StateDeclaration } from '@uirouter/core'
import type { RouteParams, RouteState } from './routes'

export const router = new UIRouter()
router.plugin(servicesPlugin)
router.plugin(hashLocationPlugin)

// The library's own always adds a history entry: where it has to replace one, "back" would lead in circles. And it
// tells of each change like the browser's own buttons do.
Object.assign(router.locationService, {
  _set(_state: unknown, _title: unknown, url: string, replace: boolean) {
    if (replace) history.replaceState(history.state, '', `#${url}`)
    else if (location.hash !== `#${url}`) history.pushState(null, '', `#${url}`)
  },
})

// Whoever asks for the page that is being opened gets it. The library would take its address back meanwhile.
const takeBack = router.urlRouter.update.bind(router.urlRouter)
router.urlRouter.update = (read) => { if (read || !router.globals.transition) takeBack(read) }

// Every address gets a final "/", and an insurer returns to one that has none.
router.urlService.config.strictMode(false)

// The library's own reads "false" as true and writes 1 and 0.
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

/** The record under which a state was registered. */
export const routeOf = (state: StateDeclaration | undefined) => state as unknown as RouteState & {
  screen?: Pick<RouteState, 'template' | 'controller' | 'redirectTo'>
}

/** Current parameters without the router's own entry for the page anchor. */
export function plainParams(params: RouteParams): RouteParams {
  const { '#': _anchor, ...own } = params
  return own
}
