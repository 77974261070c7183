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
import { cleanUp } from './reporting/cleanUp'
import { plainParams, routeOf, router } from './router'
import type { RouteParams, TemplateKey } from './routes'

/** What a controller gets beside the services: the address's parameters, and values from its opener. */
export interface ScreenInputs { params: RouteParams, [name: string]: unknown }

interface Files {
  template(path: string): (() => Promise<{ default: Component }>) | undefined
  controller(name: string): (() => Promise<Record<string, unknown>>) | undefined
}
let signInFiles: Files
let loadAreas: () => Promise<Files>

/** `signIn` has the files of sign-in, the only ones known at start. `areas` loads all others, with their services. */
export function provideFiles(signIn: Files, areas = () => Promise.resolve(signIn)) {
  signInFiles = signIn
  loadAreas = areas
}
export const fetchAreas = () => loadAreas()

/** Most states are only known once the areas have loaded, so pages that are requested earlier wait for them. */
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
    // If the areas can't be loaded, the error page shows at the wanted address.
    else areas().then(() => urlService.sync(), () => stateService.go('server_error', {}, { location: false }))
  })
}

export interface View { id: number, state: string, template: Component, vm: object, scope: EffectScope, params: RouteParams }
/** The open screens: parent states first, then the state itself. */
export const views = shallowReactive<View[]>([])
let lastId = 0
/** Closes all screens, or those from `depth` on. Only a page change that enters their state anew shows them again. */
export function closeScreens(depth = 0) { for (const { scope } of views.splice(depth)) cleanUp(() => scope.stop()) }
/** True while a screen's files take long, so that a loader shows. */
export const isLoading = ref(false)
let delay: ReturnType<typeof setTimeout> | undefined
export function stopWaiting() {
  clearTimeout(delay)
  isLoading.value = false
}

/** Resolves once the first screen has been painted. */
export async function firstScreen() {
  const isThere = () => views.length > 0 && !!Orvia.rootScope.appLoading
  if (!isThere()) await new Promise((drawn) => watch(isThere, drawn, { once: true, flush: 'post' }))
  await new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)))
}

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
  if (key && !(key in paths)) await loadAreas()
  return loadScreen(key && paths[key], controller)
}

const MINUTE = 60_000
/**
 * When the first page opened. Less than a minute later the app is still
 * the newest release, so reloading it for missing files might never end.
 */
let openSince = Infinity

/** Reloads the app if a new release has removed a page's files. The address is already the page's, so it opens afterwards. */
function startNewRelease() {
  if (!mayMove()) return
  Orvia.rootScope.appLoading = false
  location.reload()
}

/**
 * Replaces a page whose files are missing. Offline, the no-connection page opens; online,
 * the page reloads or offers to. A reload signs out on the phone, so there it only offers.
 */
async function withoutFiles(error: unknown, isOld: boolean): Promise<Loaded> {
  const { commonUtils, throttle } = Orvia.services
  await throttle.refreshOnlineStatus()
  if (!Orvia.rootScope.isOnline) throw error
  commonUtils.captureException(error)
  const mayStart = isOld && !configConstant.IS_MOBILE
  return { template: LoadFailed, controller: mayStart && await needsNewPage(error) ? startNewRelease : undefined }
}

/** Runs the controller. If it throws, a message shows in place of the screen. */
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

/** The states that a change enters, without the router's nameless root, which a reload enters, too. */
const entered = (transition: Transition) => transition.entering().filter(({ name }) => name)

/** Loads a screen's files before the change to it completes, then shows it. */
export function showScreens() {
  const loaded = new WeakMap<Transition, Loaded[]>()

  // Redirects run after the guard, so that they can't bypass it.
  router.transitionService.onStart({ to: (state) => !!routeOf(state?.self)?.screen?.redirectTo }, (transition) => {
    const next = routeOf(transition.to()).screen!.redirectTo!(plainParams(transition.params('to')))
    // `inherit: false`: the same screen may be open with other parameters, which don't belong here.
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
      // If another page change has begun meanwhile, its own delay goes on.
      if (own === delay) stopWaiting()
    }
  })

  // Runs last, so that the page's app-wide values are set before its screen starts.
  router.transitionService.onSuccess({}, (transition) => {
    openSince = Math.min(openSince, performance.now())
    const params = plainParams(transition.params())
    closeScreens(Math.max(transition.treeChanges().retained.length - 1, 0))
    for (const view of views) Object.assign(view.params, params)
    const states = entered(transition)
    loaded.get(transition)?.forEach((files, index) => { views.push(viewOf(files, states[index]!, params)) })
    // The first page after a load needs no focus: reading begins at its top.
    if (states.length && transition.from().name) void focusNewPage()
  }, { priority: -100 })
}
