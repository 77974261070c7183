import { Orvia } from '../orvia'
import { router } from '../router'
import { isSafeAddress } from './isSafeAddress'

const FOR_THE_PHONE = /^(tel|sms|mailto):/i

/** Browsers open a window for whoever has just pressed something, and for nobody else. Old ones don't tell. */
const mayOpenWindow = () => (navigator.userActivation as UserActivation | undefined)?.isActive !== false

/** False when none has come: Safari has none for a press that had to wait for an answer, though it says that it may. */
function openWindow(address: string) {
  // `noopener` would hide the refusal. What opens is cut off from this page before anything of it arrives.
  const view = window.open(address, '_blank')
  // Browsers within other apps may have this window alone.
  if (!view || view === window) return !!view
  // It gets a copy of what is half-filled here, and a page of ours would offer to send that, too.
  try { view.sessionStorage.clear() } catch { /* Members may block storage. */ }
  view.opener = null
  return true
}

/** An empty window, to be filled from here. None where there is this one alone, as in browsers within other apps. */
export function openEmptyWindow(name = '_blank', options?: string) {
  const view = window.open('', name, options)
  return view === window ? null : view
}

/** "Back" leads to the page that is on its way, and not to the link that has opened both. */
async function leaveTo(address: string) {
  while (router.globals.transition) await router.globals.transition.promise.catch(() => {})
  location.assign(address)
}

/**
 * Opens an address that came from the server in a window of its own, or in this one where the browser allows no other.
 * None at all, or one that could run script, is refused.
 * On the phone that is the browser over the app, the system's view, or for "_system" the phone's own browser.
 */
export function openAddress(address: string | null | undefined, target = '_blank', inSystemView = false): boolean {
  if (!address || !isSafeAddress(address)) return false
  const { isMobileApp } = Orvia.services.deviceService
  // A browser over the app would stay empty.
  if (isMobileApp && FOR_THE_PHONE.test(address)) window.open(address, '_system', undefined, undefined, false, true)
  else if (isMobileApp) window.open(address, target, undefined, undefined, inSystemView)
  else if (target === '_self' || !mayOpenWindow() || !openWindow(address)) void leaveTo(address)
  return true
}

/** For an address that has to be asked for: browsers only let a press open a window, so it is there before its address. */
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
