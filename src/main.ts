import { createApp } from 'vue'
import '@fontsource-variable/atkinson-hyperlegible-next/index.css'
import 'virtual:first_icons.css'
import './shared/styles/look.css'
import './shared/styles/busy.css'
import App from './app.vue'
import { fetchAreas } from './arrived'
import { openAppLinks } from './core/native/openUrl'
import { Orvia } from './core/orvia'
import { installExceptionHandler } from './core/reporting/exceptionHandler'
import { registerStates } from './core/router'
import { firstScreen, openLateStates, provideFiles } from './core/screens'
import { startApplication } from './core/start'
import { followAddress, leaveForCleanAddress } from './core/start/addresses'
import { helpOldBrowsers } from './core/start/oldBrowsers'
import { applyPalette } from './core/start/palette'
import { translate } from './core/texts/texts'
import { firstRoutes } from './routes/first'
import { behaviours } from './shared/behaviours'
import './services'
import { signInFiles } from './modules/login/files'

// Load the font after the scripts, but before the first text shows.
void document.fonts.load('1em "Atkinson Hyperlegible Next Variable"')
leaveForCleanAddress()
helpOldBrowsers()
applyPalette()
registerStates(firstRoutes)
provideFiles(signInFiles, fetchAreas)
openLateStates()

const app = createApp(App)
Object.assign(app.config.globalProperties, { $t: translate, $filters: Orvia.filters, $rootScope: Orvia.rootScope })
app.use(behaviours)
installExceptionHandler(app)

await startApplication()
app.mount('#app')
followAddress()
openAppLinks()

// The code behind sign-in loads while the member reads and types; earlier it would only delay the sign-in page.
if (!Orvia.services.appStorage.get('auth_token')) await firstScreen()
await fetchAreas()
// Returning from the patient portal is handled once a page shows and the member is known.
await firstScreen()
Orvia.services.myChartUtils.handleMyChartErrorRedirection()

declare module 'vue' {
  interface ComponentCustomProperties {
    $t: typeof translate
    $filters: typeof Orvia.filters
    $rootScope: typeof Orvia.rootScope
  }
}
