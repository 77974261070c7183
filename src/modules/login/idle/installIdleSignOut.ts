import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { keepSessionAlive } from '@/core/rest/keepSessionAlive'
import { loadScreen } from '@/core/screens'
import { signOutForIdling } from './signOutForIdling'

const { numericConstants: { IDLE_TIMEOUT, LOGOUT_COUNTDOWN, SESSION_COOKIE_AGE, UNIT_SECOND }, templateUrls } = OV_CONSTANTS
const ACTIVITY = [
  'mousemove', 'keydown', 'keypress', 'keyup', 'mouseenter', 'scroll', 'resize', 'click', 'dblclick', 'DOMMouseScroll',
  'mousewheel', 'mousedown', 'touchstart', 'touchend', 'touchmove', 'touchcancel',
]
const DIALOG = [templateUrls.userTimeoutModal, 'UserTimeoutModalInstanceCtrl'] as const
/** A burst of events counts once, when it is over. */
const BURST = 300
/** What the touch that opened a native screen still sends after it. */
const AFTERGLOW = 5_000
/** Kept while the member is active, beside the keys that every answer of the platform renews. */
const KEYS = ['my_health_journey_id', 'set_reward_modal', 'anaphylaxisHistory']

let lastActive = 0
let clock: ReturnType<typeof setInterval> | undefined
let burst: ReturnType<typeof setTimeout> | undefined
/** Ends the watch for the member's return from a native screen; set while one is in front. */
let stopWaiting: (() => void) | undefined

const isSignedIn = () => !!Orvia.services.appStorage.get('auth_token')

function restart() {
  clearInterval(clock)
  lastActive = Date.now()
  clock = setInterval(check, UNIT_SECOND)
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
  const idle = Date.now() - lastActive
  if (idle < IDLE_TIMEOUT - LOGOUT_COUNTDOWN) return
  if (stopWaiting) return restart()
  clearInterval(clock)
  // A phone that slept has no time left to count down. Its session may have run out, but the screen still shows it.
  if (idle >= IDLE_TIMEOUT) return signOutForIdling()
  if (!isSignedIn()) return stop()
  Orvia.services.modalService.open<void>({
    templateUrl: DIALOG[0], controller: DIALOG[1], size: 'SIZE_504', windowClass: 'center-modal',
    resolve: { logoutTime: lastActive + IDLE_TIMEOUT },
  }).result.then(signOutForIdling, () => {})
}

function noticeActivity() {
  clearTimeout(burst)
  burst = setTimeout(restart, BURST)
}

function start() {
  if (!isSignedIn()) return
  // It has to open without a connection, too.
  loadScreen(...DIALOG).catch(() => {})
  for (const event of ACTIVITY) document.body.addEventListener(event, noticeActivity, { passive: true })
  restart()
}

function stop() {
  for (const event of ACTIVITY) document.body.removeEventListener(event, noticeActivity)
  clearInterval(clock)
  clearTimeout(burst)
}

/** While a native screen is in front, nobody can see a countdown or touch the page. */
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

/** Signs a member out who has left the app alone for a while, after a countdown that asks them to stay. */
export function installIdleSignOut() {
  Orvia.listen('isLoggedIn', (signedIn) => signedIn ? start() : stop())
  Orvia.listen('usingSdk', nativeScreen)
  start()
}

declare module '@/core/orvia' {
  interface AppEvents {
    /** A native screen of the phone came in front of the app, or went. */
    usingSdk: [isInFront: boolean]
  }
}
