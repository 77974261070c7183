import { getCurrentScope, onScopeDispose } from 'vue'
import type { EffectScope } from 'vue'
import { Orvia } from './orvia'
import { router } from './router'
import { isChangingAnything, isSendingAnything, isSendingFrom } from './sending/sending'

interface Typed { isUnsaved(): boolean, dialog?: object, page?: EffectScope }
const open = new Set<Typed>()
/** Drafts survive a change of page, but are lost when the tab is closed or the session ends. */
const drafts = new Set<Typed>()
/** Whether these entries are being sent: then leaving doesn't lose them. */
const isSent = ({ dialog, page }: Typed) =>
  isSendingFrom(dialog ? Orvia.services.modalService.stack.find(({ instance }) => instance === dialog)?.scope : page)

/** Whether leaving would lose something typed, in this dialog or anywhere on the screen. */
export const isTypedAtStake = (dialog?: object) =>
  [...open].some((typed) => (!dialog || typed.dialog === dialog) && typed.isUnsaved() && !isSent(typed))

const isDraftAtStake = () => [...drafts].some((draft) => draft.isUnsaved() && !isSent(draft))

/** Whether the app may open another page by itself: not while something typed or being sent would be lost. */
export const mayMove = () => !isTypedAtStake() && !isSendingAnything()

/** Whether another page is opening already. The member has then saved or given up what was typed. */
const isLeaving = () => {
  const { current, transition } = router.globals
  return !!transition && transition.to() !== current
}

let isAsking = false
/** Asks before something typed is lost, in this dialog or on the whole screen. False if the member stays, or is being asked already. */
export function mayLeave(dialog?: object, isForGood?: boolean): Promise<boolean> | true {
  if (!(isTypedAtStake(dialog) || (isForGood && isDraftAtStake())) || (!dialog && isLeaving())) return true
  if (isAsking) return Promise.resolve(false)
  isAsking = true
  return Orvia.services.commonUtils.openNavigationModal().result.then(() => true, () => false).finally(() => { isAsking = false })
}

/**
 * For the menu and other links around the page: asks before something typed is lost.
 * `isForGood`: the session ends or changes its member, so drafts are lost, too.
 */
export function leavePage(leave: () => unknown, isForGood?: boolean) {
  const answer = mayLeave(undefined, isForGood)
  if (answer === true) return leave()
  return answer.then((leaves) => { if (leaves) return leave() })
}

/**
 * Protects what members have typed and not sent yet: Back, Escape and a press beside the dialog ask
 * first, and so does a "Cancel" that calls the returned function. Forms in dialogs do this by themselves.
 */
export function askToLeave(isUnsaved: () => boolean, dialog?: object) {
  const page = getCurrentScope()
  const own = { isUnsaved, dialog, page }
  open.add(own)
  if (page) onScopeDispose(() => open.delete(own))
  return async (leave: () => unknown) => {
    if (!isUnsaved() || await mayLeave(dialog)) await leave()
  }
}

/** Asks before a draft is lost with the tab or the session. */
export function askAtClosing(isUnsaved: () => boolean) {
  const own = { isUnsaved, page: getCurrentScope() }
  drafts.add(own)
  onScopeDispose(() => drafts.delete(own))
}

/** Whether a reload would lose something typed, or cut off a change. */
export const isAtStake = () => isTypedAtStake() || isChangingAnything() || isDraftAtStake()

/** Makes the browser ask before a reload, or closing the tab, loses what is typed or being sent. */
export function askBeforeClosing() {
  const { navigation } = window as { navigation?: Navigation }
  // The browser must not ask when the app itself opens an address, as to call a phone
  // number. Only the `navigate` event shows this, so browsers without it never ask.
  if (!navigation) return
  let isOwn = false
  navigation.addEventListener('navigate', () => {
    isOwn = true
    setTimeout(() => { isOwn = false })
  })
  window.addEventListener('beforeunload', (event) => {
    if (isOwn || !isAtStake()) return
    event.preventDefault()
    // Chrome before 119 only asks if this is set.
    event.returnValue = true
  })
}
