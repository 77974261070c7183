import { accounts } from './accounts'
import { appointments } from './appointments'
import { connections } from './connections'
import { core } from './core'
import { firstRoutes } from './first'
import { insurance } from './insurance'
import { journeys } from './journeys'
import { medications } from './medications'
import { profile } from './profile'
import { providers } from './providers'
import { records } from './records'
import { shell } from './shell'
import { support } from './support'

/** They arrive right behind sign-in, area by area. */
export const areaRoutes = [
  ...core, ...accounts, ...shell, ...profile, ...records, ...connections, ...providers, ...appointments, ...medications,
  ...insurance, ...journeys, ...support,
] as const
/** Every screen that has an address. Where two addresses match alike, the first one opens. */
export const routes = [...firstRoutes, ...areaRoutes] as const

declare module '@/core/routes' {
  interface AppRoutes { all: typeof routes }
}
