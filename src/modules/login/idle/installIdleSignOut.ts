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
/** A burst of events counts once, when it is over. */
const BURST = 300
/** What the touch that opened a native screen still sends after it. */
const AFTERGLOW = 5_000
/** Kept while the member is active, beside the keys that every answer of the platform renews. */
const KEYS = ['my_health_journey_id', 'set_reward_modal', 'anaphylaxisHistory']

/** When the member last did something, in whichever tab. That it goes tells the others that the session has ended. */
const LAST_ACTIVE = 'lastActive'
const activity = inBrowser<number>(LAST_ACTIVE, 'device')
const lastActive = () => activity.get() ?? Date.now()
/** Nobody can touch the page behind a native screen. There only a phone that has slept for a whole session ends it. */
const hasRunOut = (since: number) => Date.now() - since >= (stopWaiting ? SESSION_COOKIE_AGE * UNIT_SECOND : IDLE_TIMEOUT)

let clock: ReturnType<typeof setInterval> | undefined
let burst: ReturnType<typeof setTimeout> | undefined
let countdown: ModalInstance<boolean> | undefined
/** Ends the watch for the member's return from a native screen; set while one is in front. */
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
  // It ran out while the phone slept, or ended in another tab, but the screen still shows it.
  if (!isSignedIn()) return signOutForIdling()
  if (reloadForNextMember()) return stop()
  const idle = Date.now() - lastActive()
  if (idle < IDLE_TIMEOUT - LOGOUT_COUNTDOWN) return
  if (stopWaiting && !hasRunOut(lastActive())) return restart()
  clearInterval(clock)
  // A phone that slept has no time left to count down.
  if (idle >= IDLE_TIMEOUT) return signOutForIdling()
  countdown = Orvia.services.modalService.open({
    templateUrl: DIALOG[0], controller: DIALOG[1], size: 'SIZE_504', windowClass: 'center-modal',
    resolve: { logoutTime: lastActive() + IDLE_TIMEOUT },
  })
  countdown.result.then(signOutForIdling, (reason) => {
    // It could not open: the time runs out all the same, unless somebody moves.
    if (reason instanceof Error) burst = setTimeout(watch, LOGOUT_COUNTDOWN)
    // The phone's own "Back" is no event on the page.
    else if (isSignedIn()) restart()
  }).finally(() => { countdown = undefined })
}

/** Another tab tells that the member is there, that somebody else's records are open now, or that the session has ended. */
function hearOtherTab({ key, newValue }: StorageEvent) {
  if (key !== LAST_ACTIVE) return
  if (reloadForNextMember()) return stop()
  // Late news of the session before: this one goes on.
  if (!newValue && isSignedIn()) return restart()
  if (!newValue) return signOutForIdling()
  if (!countdown) return
  countdown.dismiss()
  watch()
}

function noticeActivity() {
  clearTimeout(burst)
  // A device that has slept may tell of a touch before the clock goes on, or of the end of a burst from before.
  if (hasRunOut(lastActive())) return signOutForIdling()
  const now = Date.now()
  burst = setTimeout(() => { if (!hasRunOut(now)) restart() }, BURST)
}

/** It has to open without a connection, too. */
function fetchCountdown() {
  if (isSignedIn()) loadScreen(...DIALOG).catch(() => {})
}

function start() {
  if (!isSignedIn()) return
  fetchCountdown()
  // Scrolling is told to nobody above the part that scrolls, unless they listen on the way down.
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
  Orvia.listen('sessionStarted', start)
  Orvia.listen('isLoggedIn', (signedIn) => {
    if (signedIn) return
    stop()
    // Of somebody who takes the member's place at once, other tabs hear by what they do.
    if (!isSignedIn()) activity.remove()
  })
  Orvia.listen('usingSdk', nativeScreen)
  router.transitionService.onSuccess({}, fetchCountdown)
  // A switch begins a session anew without any sign-in. A message may ask for one on a phone that has slept, before the clock looks.
  router.transitionService.onStart({ to: 'kinfold_switch' }, () => {
    if (!hasRunOut(lastActive())) return
    signOutForIdling()
    return false
  })
  start()
}

declare module '@/core/orvia' {
  interface AppEvents {
    /** A native screen of the phone came in front of the app, or went. */
    usingSdk: [isInFront: boolean]
  }
}
