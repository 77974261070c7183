import { leaveFor } from '@/core/openPage'
import type { Wizard } from './useWizard'

/** What was wanted before the registration still follows. */
export const leaveForSignIn = ({ params: { next, next_param } }: Wizard) => void leaveFor('login', { next, params: next_param })
