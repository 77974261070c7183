import { accounts } from './accounts'
import { core } from './core'
import { shell } from './shell'

/** Known from the start; the router takes its time over each address. All others come with their areas. */
export const firstRoutes = [...core, ...accounts, ...shell] as const
