import type { Component } from 'vue'
import 'virtual:icons.css'
import { installEditionTabs } from './core/constants/edition_tabs'
import './core/native/imageCache'
import { registerStates } from './core/router'
import { tellNews } from './core/tellNews'
import './shared/styles/pieces.css'
import { datesAreReady } from './core/texts/moment'
import { installChallengeAnnouncements } from './modules/health_journey/announcements/announceChallenges'
import { installIdleSignOut } from './modules/login/idle/installIdleSignOut'
import './modules/kinfold/checkUnsavedForms'
import { areaRoutes } from './routes'
import './shared/commonUtils/later'

export { default as PageFrame } from './page_frame.vue'
export { default as BrowserSupport } from './shared/browser_support/browser_support.vue'
export { default as ToastHost } from './shared/toasts/toast_host.vue'
export { standsWithMenu } from './shared/menu/standsWithMenu'

// Everything that sign-in doesn't need: the services of all areas, and the paths of their screens and dialogs.
import.meta.glob([
  './{core,shared,modules,views}/**/*{Service,Factory,Utils}.ts', './shared/filters/*.ts', '!./**/*.test.ts',
], { eager: true })

/**
 * Bundles dialogs and pages about lost connections and unsaved input: on
 * use, the connection could be gone, or the files removed by a new release.
 */
const atHand = <File>(files: Record<string, File>) =>
  Object.fromEntries(Object.entries(files).map(([path, file]) => [path, () => Promise.resolve(file)]))
const templates = {
  ...import.meta.glob<{ default: Component }>('./{modules,views,shared}/**/*.vue'),
  ...atHand(import.meta.glob<{ default: Component }>([
    './views/no_connection.vue', './views/modals/{generic_info,no_internet_connection,open_error,throttle_requests}_modal.vue',
  ], { eager: true })),
}
const controllers = {
  ...import.meta.glob<Record<string, unknown>>('./{core,modules,shared,views}/**/*Ctrl.ts'),
  ...atHand(import.meta.glob<Record<string, unknown>>('./views/**/{NoConnectionError,ErrorModal,ThrottleRequestsModal}Ctrl.ts', { eager: true })),
}
const byName = Object.fromEntries(Object.entries(controllers).map(([path, load]) => [path.split('/').pop()!.slice(0, -3), load]))

registerStates(areaRoutes)
await datesAreReady
installEditionTabs()
installIdleSignOut()
installChallengeAnnouncements()
tellNews()

/** `template` and `controller` find a file by the name that the route table and `modalService.open` use. */
export const template = (path: string) => templates[`./${path}.vue`]
export const controller = (name: string) => byName[name]
