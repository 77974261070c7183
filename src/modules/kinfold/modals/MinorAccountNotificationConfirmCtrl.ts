import { leadBack, leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'

/** The child knows that the account is theirs to take. */
export const MinorAccountNotificationConfirmCtrl = ({ commonUtils }: Services, { params }: ScreenInputs) => ({
  minorFullName: commonUtils.sanitizeInput(String(params.minorName ?? '')),
  goToKinfold: () => { void leaveFor('kinfold') },
  goBack: () => void leadBack('dashboard', {}, { further: true }),
})
