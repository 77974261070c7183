import type { RouteState } from '@/core/routes'
import { accounts } from './accounts'
import { appointments } from './appointments'
import { connections } from './connections'
import { core } from './core'
import { insurance } from './insurance'
import { journeys } from './journeys'
import { medications } from './medications'
import { profile } from './profile'
import { providers } from './providers'
import { records } from './records'
import { shell } from './shell'
import { support } from './support'

/** Every screen that has an address. Where two addresses match alike, the first one opens. */
export const routes: RouteState[] = [
  ...core, ...accounts, ...profile, ...shell, ...records, ...connections, ...providers, ...appointments, ...medications,
  ...insurance, ...journeys, ...support,
]
