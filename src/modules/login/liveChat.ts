/*
 * Loads the chat service's widget on first use, and opens, hides and clears it for the member.
 * Opening a chat hands `widget()` a function that configures the widget and then shows it; this
 * runs at once or waits in a queue until the script has arrived. The global `$zopim` is the shared
 * state: absent, a bare queue, or a widget with `livechat`, so code that may run at other times
 * tests for `livechat` first. `isNamed` records that the widget was given a name, which must be
 * replaced or cleared when the member changes.
 */
import { OV_CONSTANTS } from '@/core/constants/first'
import { THEME_CONSTANTS } from '@/core/edition'
import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { translate } from '@/core/texts/texts'
import { localChat } from './localChat'

/** What the app uses of the chat service's widget. Until its script has arrived it queues every call. */
export interface ChatWidget {
  (run: () => void): void
  livechat: {
    clearAll(): void
    hideAll(): void
    setName(name: string): void
    setEmail(email: string): void
    setLanguage(code: string): void
    setOnUnreadMsgs(handler: (count: number) => void): void
    setOnChatEnd(handler: () => void): void
    offlineForm: { setGreetings(text: string): void }
    theme: { setColor(color: string, part: 'primary' | 'badge' | 'button'): void, reload(): void }
    window: { setTitle(title: string): void, show(): void, openPopout(): void }
    button: { setOffsetVertical(offset: number): void, setOffsetVerticalMobile(offset: number): void, show(): void, hide(): void }
  }
}
declare global {
  interface Window { $zopim?: ChatWidget }
}

const OUT_OF_SIGHT = 99_999
/** The widget has the member's name, which has to be cleared for the next person. */
let isNamed = false

/** The chat service's widget, loaded on first use. Without a key `localChat` stands in for it. */
function widget(): ChatWidget {
  // This is also the queue while the script is loading, so a second press adds its call there and
  // requests no second script.
  if (window.$zopim) return window.$zopim
  if (!configConstant.ZOPIM_API_KEY) return window.$zopim = localChat()

  const waiting: (() => void)[] = []
  // The queue has no `livechat`, so hiding or ending the chat does nothing while the script loads.
  const queue = ((run: () => void) => { waiting.push(run) }) as ChatWidget & { _: typeof waiting }
  queue._ = waiting
  window.$zopim = queue
  const script = Object.assign(document.createElement('script'), {
    id: 'zopim-chat-button', src: `${configConstant.CHAT_URL}?${configConstant.ZOPIM_API_KEY}`, async: true, charset: 'utf-8',
    onerror() {
      // Remove the script, so that the next press tries again.
      script.remove()
      // Drops the queue with its waiting calls. Were it left in place, `widget()` would go on
      // returning it and would not request the script again.
      delete window.$zopim
      Orvia.services.commonUtils.openErrorModal(false, false, false, translate('The chat could not be opened. Please try again, or write to [[email]].'))
    },
  })
  document.head.append(script)
  return queue
}

function speak() {
  const { livechat } = window.$zopim!
  const language = Orvia.services.commonUtils.getCurrentLanguageCode() as 'en' | 'es'
  livechat.offlineForm.setGreetings(OV_CONSTANTS[language].ChatNotAvailable)
  livechat.setLanguage(language)
  livechat.window.setTitle(translate('[[name]] Chat Support', { name: Orvia.rootScope.parentCompanyName ?? '' }).trim())
}

function introduceVisitor() {
  const { livechat } = window.$zopim!
  const user = Orvia.services.appStorage.get<UserInfo>('user_info')
  if (!user) return
  // `filter` drops a missing part, so 'Ana' without a last name gives 'Ana' with no trailing
  // space.
  livechat.setName([user.first_name, user.last_name].filter(Boolean).join(' '))
  livechat.setEmail(user.email ?? '')
  isNamed = true
}

function configure() {
  const { livechat } = window.$zopim!
  const { BROADCAST_EVENTS, COLORS } = OV_CONSTANTS
  speak()
  livechat.setOnChatEnd(() => { livechat.clearAll(); livechat.hideAll() })
  introduceVisitor()
  livechat.theme.setColor(THEME_CONSTANTS.CHAT_WIDGET_COLOR, 'primary')
  livechat.theme.setColor(COLORS.SECONDARY, 'badge')
  livechat.theme.setColor(COLORS.SECONDARY, 'button')
  livechat.theme.reload()
  livechat.setOnUnreadMsgs((count) => Orvia.broadcast(BROADCAST_EVENTS.ZOPIM_UNREAD_MESSAGE as 'zopimUnreadMessage', count))
}

/**
 * With `windowOnly` the chat opens without its button, which is hidden and also pushed far away by
 * both offsets. Otherwise the offsets go back to 93 and 0, which undoes an earlier
 * `hideDefaultChatButton`.
 */
function show(windowOnly: boolean) {
  const { button, window: chat } = window.$zopim!.livechat
  button.setOffsetVerticalMobile(windowOnly ? OUT_OF_SIGHT : 93)
  button.setOffsetVertical(windowOnly ? OUT_OF_SIGHT : 0)
  if (windowOnly) button.hide()
  else button.show()
  chat.show()
  if (!windowOnly && Orvia.services.commonUtils.isMobileOrTabletDevice()) chat.openPopout()
}

Orvia.listen('languageChanged', () => { if (window.$zopim?.livechat) speak() })
// After a switch to a relative the chat takes the relative's name.
Orvia.listen('isLoggedIn', (isSignedIn) => { if (isSignedIn && isNamed) introduceVisitor() })

/**
 * An absent, null or empty `eventName` is tracked as 'Activate Live Chat'. Tracking comes before
 * loading, so the event is sent even if the script then fails to arrive.
 */
export function liveChat(eventName?: string | null, eventProps: Record<string, unknown> = {}, windowOnly = false) {
  if (Orvia.rootScope.liveChatDisabled) return
  Orvia.services.mixPanelService.trackEvent(eventName || 'Activate Live Chat', eventProps)
  widget()(() => { configure(); show(windowOnly) })
}

/** Hides the chat without ending it. */
export const hideChat = () => window.$zopim?.livechat?.hideAll()

export function endChat() {
  const chat = window.$zopim?.livechat
  if (Orvia.rootScope.liveChatDisabled !== false || !chat) return
  chat.clearAll()
  chat.hideAll()
  Orvia.services.mixPanelService.trackEvent('Deactivate Live Chat')
}

forgetWithMember({
  survivesSwitch: true,
  // Resets `isNamed` too, after which the `isLoggedIn` listener above no longer renames the chat.
  // Run before a switch to a relative, it would leave the chat without a name.
  forget() {
    const chat = window.$zopim?.livechat
    if (!chat) return
    if (isNamed) {
      chat.setName('')
      chat.setEmail('')
      isNamed = false
    }
    chat.clearAll()
    chat.hideAll()
  },
})

export function hideDefaultChatButton() {
  const button = window.$zopim?.livechat?.button
  button?.setOffsetVerticalMobile(OUT_OF_SIGHT)
  button?.setOffsetVertical(OUT_OF_SIGHT)
}

declare module '@/core/orvia' {
  interface AppEvents { zopimUnreadMessage: [count: number] }
}
