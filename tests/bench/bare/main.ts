/*
 * Draws a sign-in form once the router has settled on its only state, so that the page appears
 * after routing, not before. The fields keep their text in refs, and the button has no action.
 */
import { hashLocationPlugin, servicesPlugin, UIRouter } from '@uirouter/core'
import { createApp, h, ref } from 'vue'
import '@fontsource-variable/atkinson-hyperlegible-next/index.css'
import '../../../src/shared/styles/look.css'

// The smallest page with a router and a sign-in form, for comparison with the app's own.
const router = new UIRouter()
router.plugin(servicesPlugin)
router.plugin(hashLocationPlugin)
router.stateRegistry.register({ name: 'login', url: '/' })
router.urlService.rules.initial({ state: 'login' })

const values = { Email: ref(''), Password: ref('') }
const field = ([label, value]: [string, { value: string }]) => h('label', { class: 'field' }, [
  label, h('input', { value: value.value, onInput: ({ target }: Event) => { value.value = (target as HTMLInputElement).value } }),
])
const page = createApp({
  render: () => h('main', { class: 'page page--form' }, [
    h('h1', 'Log in'), ...Object.entries(values).map(field), h('button', { class: 'orvia-btns__primary' }, 'Log in'),
  ]),
})
// Has to be registered before `sync`, which starts the first transition; otherwise the page might
// never be mounted.
router.transitionService.onSuccess({}, () => { page.mount('#app') })
router.urlService.listen()
router.urlService.sync()
