import { getCurrentScope, onScopeDispose } from 'vue'
import type { EffectScope } from 'vue'
import { Orvia } from './orvia'
import { router } from './router'
import { isChangingAnything, isSendingAnything, isSendingFrom } from './sending/sending'

interface Typed { isUnsaved(): boolean, dialog?: object, page?: EffectScope }
const open = new Set<Typed>()
/** What the app's own ways keep, and only the end of the page or of the session loses. */
const drafts = new Set<Typed>()
/** What is on its way isn't lost. */
const isSent = ({ dialog, page }: Typed) =>
  isSendingFrom(dialog ? Orvia.services.modalService.stack.find(({ instance }) => instance === dialog)?.scope : page)

/** Whether leaving would lose something typed, in this dialog or anywhere on the screen. */
export const isTypedAtStake = (dialog?: object) =>
  [...open].some((typed) => (!dialog || typed.dialog === dialog) && typed.isUnsaved() && !isSent(typed))

const isDraftAtStake = () => [...drafts].some((draft) => draft.isUnsaved() && !isSent(draft))

/** Whether the app may lead to another page by itself: what is typed or on its way would be lost with this one. */
export const mayMove = () => !isTypedAtStake() && !isSendingAnything()

/** Another page is on its way already: what was typed has been saved, or the member has let it go. */
const isLeaving = () => {
  const { current, transition } = router.globals
  return !!transition && transition.to() !== current
}

let isAsking = false
/**
 * Resolves with false when the member would rather keep what they have typed, in this dialog or anywhere on the screen, and
 * while they are still asked about another way out.
 */
export function mayLeave(dialog?: object, isForGood?: boolean): Promise<boolean> | true {
  if (!(isTypedAtStake(dialog) || (isForGood && isDraftAtStake())) || (!dialog && isLeaving())) return true
  if (isAsking) return Promise.resolve(false)
  isAsking = true
  return Orvia.services.commonUtils.openNavigationModal().result.then(() => true, () => false).finally(() => { isAsking = false })
}

/**
 * For the menu and whatever else stands around the page: asks first, where something typed would be lost. With the session or the
 * member drafts go, too.
 */
export function leavePage(leave: () => unknown, isForGood?: boolean) {
  const answer = mayLeave(undefined, isForGood)
  if (answer === true) return leave()
  return answer.then((leaves) => { if (leaves) return leave() })
}

/**
 * For what members have typed or chosen and not sent yet. The browser's Back asks before it is lost, and so do Escape and a
 * press beside the dialog. Returns what a "Cancel" that has to ask calls. Forms in dialogs do it by themselves.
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

/** For drafts. */
export function askAtClosing(isUnsaved: () => boolean) {
  const own = { isUnsaved, page: getCurrentScope() }
  drafts.add(own)
  onScopeDispose(() => drafts.delete(own))
}

/** The browser asks before its own reload, or a tab that is closed, loses what is typed or on its way. */
export function askBeforeClosing() {
  const { navigation } = window as { navigation?: Navigation }
  // It tells what the app opens by itself, such as a phone number: that has asked already, or has to go on.
  if (!navigation) return
  let isOwn = false
  navigation.addEventListener('navigate', () => {
    isOwn = true
    setTimeout(() => { isOwn = false })
  })
  const isAtStake = () => isTypedAtStake() || isChangingAnything() || isDraftAtStake()
  window.addEventListener('beforeunload', (event) => { if (!isOwn && isAtStake()) event.preventDefault() })
}
