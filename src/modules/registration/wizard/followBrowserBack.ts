import { backBySteps } from '@/core/backBySteps'
import { goBack } from './goBack'
import type { Wizard } from './useWizard'
import { canGoBack } from './wayBack'

/** The identity check has an address of its own, from which Back leads to the page before. */
const isFirst = ({ cursor, pages }: Wizard) => !cursor || !!pages[cursor]?.isComingFromMFE

/** The browser's and the phone's own Back do what the arrow on the page does. */
export const followBrowserBack = (wizard: Wizard) => backBySteps(() => isFirst(wizard), () => {
  if (!wizard.isBusy && canGoBack({ ...wizard, isInvited: !!wizard.inviteToken })) goBack(wizard)
})
