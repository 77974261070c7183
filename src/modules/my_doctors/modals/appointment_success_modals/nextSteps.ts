import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'

/** A button of a success dialog. Its texts are translated when they show. */
export interface NextStep { id: string, text: string, note: string, event: string, open(): void }

const { APP_ROUTES: { APPOINTMENTS } } = OV_CONSTANTS

export function nextSteps(modalInstance: Pick<ModalInstance, 'dismiss'>) {
  const { commonUtils } = Orvia.services
  const goTo = (state: string) => () => {
    void openPage(state)
    modalInstance.dismiss()
  }
  return {
    appointments: {
      id: 'appointments', text: 'View my appointments', note: 'See what’s coming up.', event: 'Clicked View my appointments',
      open: goTo(APPOINTMENTS.UPCOMING_LIST),
    },
    reminders: {
      id: 'reminders', text: 'Modify reminders', note: 'Update notification preferences to get text or email reminders.',
      event: 'Clicked Modify reminders', open: goTo('notification_settings'),
    },
    menu: {
      id: 'menu', text: 'Go to main menu', note: 'Do something else.', event: 'Clicked Go to main menu', open: goTo('dashboard'),
    },
    account: {
      id: 'account', text: 'Create an Account', note: 'Manage and schedule all your appointments in one place.',
      event: 'Clicked Create an account', open() {
        void commonUtils.guestSignUp()
        modalInstance.dismiss()
      },
    },
  } satisfies Record<string, NextStep>
}
