/*
 * Stands in for the push and reminder plugins of the native shell. `controls.receive` and the
 * app's own `postNotification` share one path to the handlers that `push.start` stored. Reminders
 * go another way: a dialog asks first, and the click listeners hear of the reminder only after
 * "Open".
 */
import type { LocalNotification, NativeShell, PushHandlers, PushMessage } from '../../src/core/native/bridge'
import { controls } from './controls'
import { ask } from './screen'

/**
 * Undefined until `push.start` runs; a message that comes earlier is dropped without an error.
 */
let handlers: PushHandlers | undefined
const reminderListeners: ((notification: LocalNotification) => void)[] = []

controls.receive = (title, body, route, tapped) => {
  const message: PushMessage = { title, body, additionalData: { redirect_url: route } }
  if (tapped) handlers?.onOpened(message, false)
  else handlers?.onReceived(message)
}

/** The payload of the push service. */
interface Posted { headings?: { en: string }, contents?: { en: string }, data?: { redirect_url?: string } }

export const messages: Pick<NativeShell, 'localNotifications' | 'push'> = {
  push: {
    async start(_appId, own) { handlers = own },
    getPermission: async () => controls.platform === 'android' ? { state: 1 } : { status: 2 },
    getIds: async () => ({ userId: 'local-phone' }),
    async postNotification(payload) {
      const { headings, contents, data } = payload as Posted
      // Missing parts become empty strings. With `false` the message counts as not tapped, so it
      // goes to `onReceived`.
      controls.receive(headings?.en ?? '', contents?.en ?? '', data?.redirect_url ?? '', false)
    },
  },
  localNotifications: {
    async schedule(notification) {
      // Location reminders show at once, so that nobody has to go to the place to try them.
      if (await ask(notification.title, notification.text, 'Open', 'Later') === 'Open') {
        for (const listener of reminderListeners) listener(notification)
      }
    },
    onClick: (listener) => { reminderListeners.push(listener) },
    setBadge() {},
    clearBadge() {},
  },
}
