import { effectScope, markRaw, reactive, ref, shallowReactive, watch } from 'vue'
import type { Component, EffectScope } from 'vue'
import type { StateDeclaration, Transition } from '@uirouter/core'
import { mayMove } from './askToLeave'
import { OV_CONSTANTS } from './constants/first'
import type { AnyController, Controller, ControllerName } from './controllers'
import { configConstant } from './environment'
import { focusNewPage } from './focusPage'
import LoadFailed from './load_failed.vue'
import { needsNewPage } from './loading/lostFile'
import { Orvia } from './orvia'
import { plainParams, routeOf, router } from './router'
import type { RouteParams, TemplateKey } from './routes'

/** What a controller gets beside the services: the parameters, and whatever opened it hands over. */
export interface ScreenInputs { params: RouteParams, [name: string]: unknown }

interface Files {
  template(path: string): (() => Promise<{ default: Component }>) | undefined
  controller(name: string): (() => Promise<Record<string, unknown>>) | undefined
}
let signInFiles: Files
let loadAreas: () => Promise<Files>

/** Sign-in knows its few files; where all others lie is told by the areas, which come with their services. */
export function provideFiles(signIn: Files, areas = () => Promise.resolve(signIn)) {
  signInFiles = signIn
  loadAreas = areas
}
export const fetchAreas = () => loadAreas()

/** Most states come with the areas. Whoever asks for one earlier, by name or address, waits for them. */
export function openLateStates() {
  const { stateRegistry, stateService, urlService } = router
  let hasAreas = false
  const areas = () => fetchAreas().then(() => { hasAreas = true })

  stateService.onInvalid(async (wanted) => {
    if (hasAreas || !wanted) return
    await areas()
    if (stateRegistry.get(wanted.name())) return stateService.target(wanted.name(), wanted.params(), wanted.options())
  })
  urlService.rules.otherwise(() => {
    if (hasAreas) void stateService.go('page_not_found', {}, { location: 'replace' })
    // Without them no page opens, and the one in question says so.
    else areas().then(() => urlService.sync(), () => stateService.go('server_error', {}, { location: false }))
  })
}

export interface View { id: number, state: string, template: Component, vm: object, scope: EffectScope, params: RouteParams }
/** What stands in the view area: one entry for a state, and one more for each parent it stands in. */
export const views = shallowReactive<View[]>([])
let lastId = 0
/** All of them, or from this depth on. Only a change of screen that enters its state anew fills the place again. */
export function closeScreens(depth = 0) { for (const view of views.splice(depth)) view.scope.stop() }
/** A screen's files are late: the page says so. */
export const isLoading = ref(false)
let delay: ReturnType<typeof setTimeout> | undefined
export function stopWaiting() {
  clearTimeout(delay)
  isLoading.value = false
}

/** Until something can be seen. */
export async function firstScreen() {
  const isThere = () => views.length > 0 && !!Orvia.rootScope.appLoading
  if (!isThere()) await new Promise((drawn) => watch(isThere, drawn, { once: true, flush: 'post' }))
  await new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)))
}

/** Fetches a template and its controller side by side. */
export async function loadScreen(templatePath: string | undefined, controller: AnyController | undefined) {
  const [template, control] = await Promise.all([
    loadTemplate(templatePath), typeof controller === 'string' ? loadController(controller) : controller,
  ])
  return { template, controller: control }
}

async function loadTemplate(path = '') {
  const file = path.replace(/^\//, '')
  let load = signInFiles.template(file)
  if (!load) {
    const areas = await loadAreas()
    load = areas.template(file) ?? areas.template(OV_CONSTANTS.templateUrls.construction)
  }
  return markRaw((await load!()).default)
}

async function loadController(name: ControllerName): Promise<Controller | undefined> {
  const load = signInFiles.controller(name) ?? (await loadAreas()).controller(name)
  return (await load?.())?.[name] as Controller | undefined
}

/** Runs a controller so that its listeners, timers and watchers end with the returned scope. */
export function runController(controller: Controller | undefined, inputs: ScreenInputs) {
  const scope = effectScope(true)
  const vm = scope.run(() => controller?.(Orvia.services, inputs as never)) ?? {}
  return { vm, scope }
}

type Loaded = Awaited<ReturnType<typeof loadScreen>>

async function screenOf(state: StateDeclaration, params: RouteParams): Promise<Loaded> {
  const { template, controller } = routeOf(state).screen ?? {}
  const key = typeof template === 'function' ? await template(params) : template
  const paths: Partial<Record<TemplateKey, string>> = OV_CONSTANTS.templateUrls
  // All but those of sign-in come with the areas.
  if (key && !(key in paths)) await loadAreas()
  return loadScreen(key && paths[key], controller)
}

const MINUTE = 60_000
/** Who has just come has the newest release: a page that still lacks files would load anew for ever. */
let openSince = Infinity

/** In place of a page whose files a new release has taken away. The address is that page's by now. */
function startNewRelease() {
  if (!mayMove()) return
  Orvia.rootScope.appLoading = false
  location.reload()
}

/**
 * Offline, the no-connection page says so; otherwise the page in question loads anew, or offers to. On the phone that signs out,
 * so members decide.
 */
async function withoutFiles(error: unknown, isOld: boolean): Promise<Loaded> {
  const { commonUtils, throttle } = Orvia.services
  await throttle.refreshOnlineStatus()
  if (!Orvia.rootScope.isOnline) throw error
  commonUtils.captureException(error)
  const mayStart = isOld && !configConstant.IS_MOBILE
  return { template: LoadFailed, controller: mayStart && await needsNewPage(error) ? startNewRelease : undefined }
}

/** A controller that fails leaves a page that says so. */
function viewOf({ template, controller }: Loaded, state: StateDeclaration, params: RouteParams): View {
  const own = reactive({ ...params })
  const view = { id: ++lastId, state: state.name!, params: own }
  try {
    return { ...view, template, ...runController(controller, { params: own, data: state.data }) }
  } catch (error) {
    Orvia.services.commonUtils.captureException(error)
    return { ...view, template: LoadFailed, ...runController(undefined, { params: own }) }
  }
}

/** A reload enters the router's own nameless root, too. */
const entered = (transition: Transition) => transition.entering().filter(({ name }) => name)

/** Loads the files of a screen before its change completes, and shows it once it has. */
export function showScreens() {
  const loaded = new WeakMap<Transition, Loaded[]>()

  // After the guard, so that nobody is led past it.
  router.transitionService.onStart({ to: (state) => !!routeOf(state?.self)?.screen?.redirectTo }, (transition) => {
    const next = routeOf(transition.to()).screen!.redirectTo!(plainParams(transition.params('to')))
    // Without what the address doesn't say: the same screen may be open with other parameters.
    return next ? router.stateService.target(next.state, next.params, { inherit: false }) : false
  })

  router.transitionService.onFinish({}, async (transition) => {
    const params = plainParams(transition.params())
    clearTimeout(delay)
    const own = delay = setTimeout(() => { isLoading.value = true }, OV_CONSTANTS.LOADER_DELAY)
    const isOld = performance.now() - openSince > MINUTE
    try {
      loaded.set(transition, await Promise.all(entered(transition).map((state) => screenOf(state, params))))
    } catch (error) {
      loaded.set(transition, [await withoutFiles(error, isOld)])
    } finally {
      // Another change may have begun meanwhile.
      if (own === delay) stopWaiting()
    }
  })

  // Last of the success handlers, so that a screen finds every app-wide value of its page in place.
  router.transitionService.onSuccess({}, (transition) => {
    openSince = Math.min(openSince, performance.now())
    const params = plainParams(transition.params())
    closeScreens(Math.max(transition.treeChanges().retained.length - 1, 0))
    for (const view of views) Object.assign(view.params, params)
    const states = entered(transition)
    loaded.get(transition)?.forEach((files, index) => { views.push(viewOf(files, states[index]!, params)) })
    // The first page of all begins at its top.
    if (states.length && transition.from().name) void focusNewPage()
  }, { priority: -100 })
}
