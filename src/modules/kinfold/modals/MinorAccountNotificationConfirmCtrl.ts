import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'

/** The child knows that the account is theirs to take. */
export const MinorAccountNotificationConfirmCtrl = ({ commonUtils }: Services, { params }: ScreenInputs) => ({
  minorFullName: commonUtils.sanitizeInput(String(params.minorName ?? '')),
  goToKinfold: () => { void commonUtils.goToState('kinfold', {}, undefined, undefined, undefined, false, true) },
  goBack: () => commonUtils.doubleBackToState(params.params, 'dashboard'),
})
