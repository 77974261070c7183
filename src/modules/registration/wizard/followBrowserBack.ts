import { backBySteps } from '@/core/backBySteps'
import { goBack } from './goBack'
import type { Wizard } from './useWizard'
import { canGoBack } from './wayBack'

/** The identity check counts as a first page: it has its own address, so the browser goes back by itself. */
const isFirst = ({ cursor, pages }: Wizard) => !cursor || !!pages[cursor]?.isComingFromMFE

/** The browser's and the phone's own Back do what the arrow on the page does. */
export const followBrowserBack = (wizard: Wizard) => backBySteps(() => isFirst(wizard), () => {
  if (!wizard.isBusy && canGoBack({ ...wizard, isInvited: !!wizard.inviteToken })) goBack(wizard)
})
