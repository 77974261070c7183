/*
 * Builds a small chat window of the app's own behind the same interface as the service's widget.
 * Calls on the widget write to one reactive `state`, which the Vue component receives as a prop;
 * calls with no local counterpart do nothing.
 */
import { createApp, reactive } from 'vue'
import { behaviours } from '@/shared/behaviours'
import type { ChatWidget } from './liveChat'

/** Stands in for the chat service if it has no key. Nobody answers. */
export function localChat(): ChatWidget {
  const state = reactive({ open: false, title: '', greeting: '', name: '', email: '' })
  const host = document.createElement('div')
  document.body.append(host)
  const nothing = () => {}

  // The component arrives later than the first calls. What they set is kept in `state`, so a chat
  // opened meanwhile appears once the component is mounted.
  void import('./local_chat.vue').then(({ default: window }) => createApp(window, { state }).use(behaviours).mount(host))

  // There is nothing to wait for, so the function runs at once instead of being queued.
  const widget = ((run: () => void) => run()) as ChatWidget
  widget.livechat = {
    clearAll: () => { Object.assign(state, { name: '', email: '' }) },
    hideAll: () => { state.open = false },
    setName: (name) => { state.name = name },
    setEmail: (email) => { state.email = email },
    setLanguage: nothing, setOnUnreadMsgs: nothing, setOnChatEnd: nothing,
    offlineForm: { setGreetings: (text) => { state.greeting = text } },
    theme: { setColor: nothing, reload: nothing },
    window: { setTitle: (title) => { state.title = title }, show: () => { state.open = true }, openPopout: nothing },
    button: { setOffsetVertical: nothing, setOffsetVerticalMobile: nothing, show: nothing, hide: nothing },
  }
  return widget
}
