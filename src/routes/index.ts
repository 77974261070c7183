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

/** Routes whose code loads right after sign-in. */
export const areaRoutes = [
  ...core, ...accounts, ...shell, ...profile, ...records, ...connections, ...providers, ...appointments, ...medications,
  ...insurance, ...journeys, ...support,
] as const
/** All routes. Where two patterns match an address, the first one wins. */
export const routes = [...firstRoutes, ...areaRoutes] as const

declare module '@/core/routes' {
  interface AppRoutes { all: typeof routes }
}
