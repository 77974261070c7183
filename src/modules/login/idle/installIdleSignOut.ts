import { OV_CONSTANTS } from '@/core/constants'
import { reloadForNextMember } from '@/core/guard'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import { keepSessionAlive } from '@/core/rest/keepSessionAlive'
import { router } from '@/core/router'
import { loadScreen } from '@/core/screens'
import { inBrowser } from '@/core/storage/stored'
import { signOutForIdling } from './signOutForIdling'

const { numericConstants: { IDLE_TIMEOUT, LOGOUT_COUNTDOWN, SESSION_COOKIE_AGE, UNIT_SECOND }, templateUrls } = OV_CONSTANTS
const ACTIVITY = [
  'mousemove', 'keydown', 'keypress', 'keyup', 'mouseenter', 'scroll', 'resize', 'click', 'dblclick', 'DOMMouseScroll',
  'mousewheel', 'mousedown', 'touchstart', 'touchend', 'touchmove', 'touchcancel',
]
const DIALOG = [templateUrls.userTimeoutModal, 'UserTimeoutModalInstanceCtrl'] as const
/** Debounce of activity events. */
const BURST = 300
/** How long the touch that opened a native screen may still send events. */
const AFTERGLOW = 5_000
/** Stored values that expire unless the member is active. `keepSessionAlive` renews the session's own values. */
const KEYS = ['my_health_journey_id', 'set_reward_modal', 'anaphylaxisHistory']

/** Time of the last activity in any tab. When it is removed, other tabs know that the session has ended. */
const LAST_ACTIVE = 'lastActive'
const activity = inBrowser<number>(LAST_ACTIVE, 'device')
const lastActive = () => activity.get() ?? Date.now()
/** Behind a native screen nobody can touch the page, so only the session's whole lifetime counts. */
const hasRunOut = (since: number) => Date.now() - since >= (stopWaiting ? SESSION_COOKIE_AGE * UNIT_SECOND : IDLE_TIMEOUT)

let clock: ReturnType<typeof setInterval> | undefined
let burst: ReturnType<typeof setTimeout> | undefined
let countdown: ModalInstance<boolean> | undefined
/** Ends the wait for the member's return from a native screen. Set while one is open. */
let stopWaiting: (() => void) | undefined

const isSignedIn = () => !!Orvia.services.appStorage.get('auth_token')

function watch() {
  clearInterval(clock)
  clock = setInterval(check, UNIT_SECOND)
}

function restart() {
  activity.set(Date.now())
  watch()
  renewKeys()
}

function renewKeys() {
  const { appStorage } = Orvia.services
  keepSessionAlive()
  for (const key of KEYS) {
    const value = appStorage.get(key)
    if (value) appStorage.set(key, value, { expires: SESSION_COOKIE_AGE, expirationUnit: 'seconds' })
  }
}

function check() {
  // The session expired while the phone slept, or ended in another tab.
  if (!isSignedIn()) return signOutForIdling()
  if (reloadForNextMember()) return stop()
  const idle = Date.now() - lastActive()
  if (idle < IDLE_TIMEOUT - LOGOUT_COUNTDOWN) return
  if (stopWaiting && !hasRunOut(lastActive())) return restart()
  clearInterval(clock)
  // The time ran out while the phone slept, so sign out without a countdown.
  if (idle >= IDLE_TIMEOUT) return signOutForIdling()
  countdown = Orvia.services.modalService.open({
    templateUrl: DIALOG[0], controller: DIALOG[1], size: 'SIZE_504', windowClass: 'center-modal',
    resolve: { logoutTime: lastActive() + IDLE_TIMEOUT },
  })
  countdown.result.then(signOutForIdling, (reason) => {
    // The dialog didn't load: `check` signs out once the countdown's time is over, unless there is activity.
    if (reason instanceof Error) burst = setTimeout(watch, LOGOUT_COUNTDOWN)
    // The phone's own "Back" closes the dialog without an activity event, but counts as activity.
    else if (isSignedIn()) restart()
  }).finally(() => { countdown = undefined })
}

/** Another tab reports activity, maybe of another member, or the end of the session. */
function hearOtherTab({ key, newValue }: StorageEvent) {
  if (key !== LAST_ACTIVE) return
  if (reloadForNextMember()) return stop()
  // An earlier session has ended. The current one goes on.
  if (!newValue && isSignedIn()) return restart()
  if (!newValue) return signOutForIdling()
  if (!countdown) return
  countdown.dismiss()
  watch()
}

function noticeActivity() {
  clearTimeout(burst)
  // After sleep a touch may come before `check` runs, so check the time here, too.
  if (hasRunOut(lastActive())) return signOutForIdling()
  const now = Date.now()
  burst = setTimeout(() => { if (!hasRunOut(now)) restart() }, BURST)
}

/** Loads the countdown dialog ahead, so that it opens without a connection. */
function fetchCountdown() {
  if (isSignedIn()) loadScreen(...DIALOG).catch(() => {})
}

function start() {
  if (!isSignedIn()) return
  fetchCountdown()
  // Scroll events don't bubble, so listen in the capture phase.
  for (const event of ACTIVITY) window.addEventListener(event, noticeActivity, { capture: true, passive: true })
  window.addEventListener('storage', hearOtherTab)
  restart()
}

function stop() {
  for (const event of ACTIVITY) window.removeEventListener(event, noticeActivity, { capture: true })
  window.removeEventListener('storage', hearOtherTab)
  clearInterval(clock)
  clearTimeout(burst)
  countdown = undefined
  stopWaiting?.()
}

/** No countdown opens behind a native screen, where nobody would see it. The next touch of the page counts as the member's return. */
function nativeScreen(isInFront: boolean) {
  if (isInFront === !!stopWaiting) return
  if (!isInFront) return stopWaiting!()
  const waiting = new AbortController()
  const cameBack = () => {
    stopWaiting!()
    restart()
  }
  const timer = setTimeout(() => {
    for (const event of ACTIVITY) document.addEventListener(event, cameBack, { signal: waiting.signal })
  }, AFTERGLOW)
  stopWaiting = () => {
    clearTimeout(timer)
    waiting.abort()
    stopWaiting = undefined
  }
}

/** Signs inactive members out, after a countdown that asks them to stay. */
export function installIdleSignOut() {
  Orvia.listen('sessionStarted', start)
  Orvia.listen('isLoggedIn', (signedIn) => {
    if (signedIn) return
    stop()
    // Other tabs notice this and sign out, too. If another member has signed in at once, they notice that member's activity instead.
    if (!isSignedIn()) activity.remove()
  })
  Orvia.listen('usingSdk', nativeScreen)
  router.transitionService.onSuccess({}, fetchCountdown)
  // After a phone has slept, a link may switch members before `check` runs, and so renew the expired session. So check here, too.
  router.transitionService.onStart({ to: 'kinfold_switch' }, () => {
    if (!hasRunOut(lastActive())) return
    signOutForIdling()
    return false
  })
  start()
}

declare module '@/core/orvia' {
  interface AppEvents {
    /** A native screen of the phone has come in front of the app, or has closed. */
    usingSdk: [isInFront: boolean]
  }
}
