import { Orvia } from '../orvia'
import { router } from '../router'
import { isSafeAddress } from './isSafeAddress'

const FOR_THE_PHONE = /^(tel|sms|mailto):/i

/** Browsers only open a window right after a press. Old ones don't report presses (`userActivation`), so assume there was one. */
const mayOpenWindow = () => (navigator.userActivation as UserActivation | undefined)?.isActive !== false

/**
 * False if the browser refuses to open a window. Safari refuses if a request
 * ran between the press and this call, even if `userActivation` is active.
 */
function openWindow(address: string) {
  // `noopener` would hide a refusal, so `opener` is removed below, before the new page loads.
  const view = window.open(address, '_blank')
  // Browsers built into other apps may have only one window. The address has then opened in this one.
  if (!view || view === window) return !!view
  // The new window gets a copy of `sessionStorage`: a page of this app would show half-filled forms there, too.
  try { view.sessionStorage.clear() } catch { /* Members may block storage. */ }
  view.opener = null
  return true
}

/** An empty window, to be filled from here. Null in browsers that have only this one, like those within other apps. */
export function openEmptyWindow(name = '_blank', options?: string) {
  const view = window.open('', name, options)
  return view === window ? null : view
}

/** Opens the address in this window. If a page of the app is still opening, waits for it, so that "Back" leads there. */
async function leaveTo(address: string) {
  while (router.globals.transition) await router.globals.transition.promise.catch(() => {})
  location.assign(address)
}

/**
 * Opens an address from the server in a new window, or in this one if the browser allows no
 * other. False if it is missing or could run script. The phone opens it over the app, with
 * `inSystemView` in the system's view, and with the target "_system" in its own browser.
 */
export function openAddress(address: string | null | undefined, target = '_blank', inSystemView = false): boolean {
  if (!address || !isSafeAddress(address)) return false
  const { isMobileApp } = Orvia.services.deviceService
  // The browser over the app can't open these addresses.
  if (isMobileApp && FOR_THE_PHONE.test(address)) window.open(address, '_system', undefined, undefined, false, true)
  else if (isMobileApp) window.open(address, target, undefined, undefined, inSystemView)
  else if (target === '_self' || !mayOpenWindow() || !openWindow(address)) void leaveTo(address)
  return true
}

/** For an address that has to be fetched first: opens an empty window at once, as browsers only open one right after a press. */
export async function openAddressOnceKnown(asked: Promise<string | undefined>, target?: string) {
  const view = Orvia.services.deviceService.isMobileApp ? null : openEmptyWindow()
  try {
    const address = await asked
    if (!address || !isSafeAddress(address)) throw new Error('There is no safe address to open.')
    if (!view) return void openAddress(address, target)
    view.opener = null
    view.location.replace(address)
  } catch (error) {
    view?.close()
    throw error
  }
}
