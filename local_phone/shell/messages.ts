import type { LocalNotification, NativeShell, PushHandlers, PushMessage } from '../../src/core/native/bridge'
import { controls } from './controls'
import { ask } from './screen'

let handlers: PushHandlers | undefined
const reminderListeners: ((notification: LocalNotification) => void)[] = []

controls.receive = (title, body, route, tapped) => {
  const message: PushMessage = { title, body, additionalData: { redirect_url: route } }
  if (tapped) handlers?.onOpened(message, false)
  else handlers?.onReceived(message)
}

/** As the push service takes it. */
interface Posted { headings?: { en: string }, contents?: { en: string }, data?: { redirect_url?: string } }

export const messages: Pick<NativeShell, 'localNotifications' | 'push'> = {
  push: {
    async start(_appId, own) { handlers = own },
    getPermission: async () => controls.platform === 'android' ? { state: 1 } : { status: 2 },
    getIds: async () => ({ userId: 'local-phone' }),
    async postNotification(payload) {
      const { headings, contents, data } = payload as Posted
      controls.receive(headings?.en ?? '', contents?.en ?? '', data?.redirect_url ?? '', false)
    },
  },
  localNotifications: {
    async schedule(notification) {
      // It shows at once: nobody wants to travel to the place of a test.
      if (await ask(notification.title, notification.text, 'Open', 'Later') === 'Open') {
        for (const listener of reminderListeners) listener(notification)
      }
    },
    onClick: (listener) => { reminderListeners.push(listener) },
    setBadge() {},
    clearBadge() {},
  },
}
