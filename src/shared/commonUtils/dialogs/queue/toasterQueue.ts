import { Orvia } from '@/core/orvia'
import type { AppEvents } from '@/core/orvia'
import { forgetWithMember } from '@/core/storage/forgetWithMember'

type ToasterEvent = keyof AppEvents

function show(eventName: ToasterEvent, payload: unknown) {
  Orvia.rootScope.toasterAlreadyOpen = true
  Orvia.broadcast(eventName, ...[payload] as never)
}

/** Raises the event that shows a toast, or queues it while a dialog or another toast is open. */
export function handleToasterModals(eventName: ToasterEvent, payload: unknown) {
  const { modalAlreadyOpen, toasterAlreadyOpen } = Orvia.rootScope
  if (modalAlreadyOpen || toasterAlreadyOpen) addToasterEventToQueue(eventName, payload)
  else show(eventName, payload)
}

/** A second event of the same name takes the place of the first. */
export function addToasterEventToQueue(eventName: ToasterEvent, payload: unknown) {
  (Orvia.rootScope.toastersInWaiting ??= new Map()).set(eventName, payload)
}

export function broadcastWaitingToasterEvents() {
  const [next] = Orvia.rootScope.toastersInWaiting ?? []
  Orvia.rootScope.toasterAlreadyOpen = !!next
  if (!next) return
  Orvia.rootScope.toastersInWaiting!.delete(next[0])
  show(...next)
}

forgetWithMember({ forget() {
  Object.assign(Orvia.rootScope, { toasterAlreadyOpen: false, toastersInWaiting: undefined })
} })

declare module '@/core/orvia' {
  interface RootScope {
    toasterAlreadyOpen?: boolean
    toastersInWaiting?: Map<ToasterEvent, unknown>
  }
}
