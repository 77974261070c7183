import { createApp } from 'vue'
import '@fontsource-variable/atkinson-hyperlegible-next/index.css'
import 'virtual:icons.css'
import './shared/styles/look.css'
import './shared/styles/busy.css'
import App from './app.vue'
import { fetchAreas } from './arrived'
import { openAppLinks } from './core/native/openUrl'
import { Orvia } from './core/orvia'
import { installExceptionHandler } from './core/reporting/exceptionHandler'
import { registerStates, router } from './core/router'
import { provideFiles } from './core/screens'
import { startApplication } from './core/start'
import { followAddress, leaveForCleanAddress } from './core/start/addresses'
import { applyPalette } from './core/start/palette'
import { translate } from './core/texts/texts'
import { routes } from './routes'
import { behaviours } from './shared/behaviours'
import './services'
import { signInFiles } from './modules/login/files'

leaveForCleanAddress()
applyPalette()
registerStates(routes)
router.urlService.rules.otherwise({ state: 'page_not_found', options: { location: 'replace' } })
provideFiles(signInFiles, fetchAreas)

const app = createApp(App)
Object.assign(app.config.globalProperties, { $t: translate, $filters: Orvia.filters, $rootScope: Orvia.rootScope })
app.use(behaviours)
installExceptionHandler(app)

await startApplication()
app.mount('#app')
followAddress()
openAppLinks()

// While the member reads and types, everything behind sign-in is on its way.
await fetchAreas()
Orvia.services.myChartUtils.handleMyChartErrorRedirection()

declare module 'vue' {
  interface ComponentCustomProperties {
    $t: typeof translate
    $filters: typeof Orvia.filters
    $rootScope: typeof Orvia.rootScope
  }
}
