import { backBySteps } from '@/core/backBySteps'
import { goBack } from './goBack'
import type { Wizard } from './useWizard'
import { canGoBack } from './wayBack'

/** The browser's and the phone's own Back do what the arrow on the page does. */
export const followBrowserBack = (wizard: Wizard) => backBySteps(() => wizard.cursor === 0, () => {
  if (!wizard.asking.isSending && canGoBack({ ...wizard, isInvited: !!wizard.inviteToken })) goBack(wizard)
})
