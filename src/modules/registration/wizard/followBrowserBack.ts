import { backBySteps } from '@/core/backBySteps'
import { goBack } from './goBack'
import type { Wizard } from './useWizard'
import { canGoBack } from './wayBack'

/**
 * Whether "Back" leaves the page instead of returning to the step before:
 * on the first step, and in the identity check, which has its own address.
 */
const isFirst = ({ cursor, pages }: Wizard) => !cursor || !!pages[cursor]?.isComingFromMFE

/** The browser's and the phone's own Back do what the arrow on the page does. */
export const followBrowserBack = (wizard: Wizard) => backBySteps(() => isFirst(wizard), () => {
  if (!wizard.isBusy && canGoBack({ ...wizard, isInvited: !!wizard.inviteToken })) goBack(wizard)
})
