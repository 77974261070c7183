import { createApp } from 'vue'
import '@fontsource-variable/atkinson-hyperlegible-next/index.css'
import 'virtual:icons.css'
import './shared/styles/look.css'
import App from './app.vue'
import { Orvia } from './core/orvia'
import { registerStates, router } from './core/router'
import { provideFiles } from './core/screens'
import { startApplication } from './core/start'
import { keepAddressesClean } from './core/start/addresses'
import { translate } from './core/texts/texts'
import { files } from './files'
import { routes } from './routes'
import './services'

keepAddressesClean()
registerStates(routes)
router.urlService.rules.otherwise({ state: 'page_not_found' })
provideFiles(files)
await startApplication()

const app = createApp(App)
Object.assign(app.config.globalProperties, { $t: translate, $filters: Orvia.filters, $rootScope: Orvia.rootScope })
app.mount('#app')
router.urlService.listen()
router.urlService.sync()

declare module 'vue' {
  interface ComponentCustomProperties {
    $t: typeof translate
    $filters: typeof Orvia.filters
    $rootScope: typeof Orvia.rootScope
  }
}
