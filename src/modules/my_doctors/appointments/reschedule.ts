import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { refusalsOf } from '@/core/rest/refusals'
import { translate } from '@/core/texts/texts'
import type { Reschedule } from '@/shared/commonUtils/dialogs/appointments/openEditAppointmentConfirmationModal'
import type { ModalInstance } from '@/shared/modal/modalService'
import type { FreeTime } from './appointmentSlot'

/** An appointment on its way to another time, and all that is needed to choose once more. */
export interface Move extends Reschedule { time: FreeTime }

const { errorMessageCatalog, templateUrls } = OV_CONSTANTS
const TAKEN = [errorMessageCatalog.overbookErrorCheckString, errorMessageCatalog.urgentCareOverbookingErrorCheckString]

/** Somebody else was faster. */
export const isTaken = (error: unknown) => {
  const refusal = refusalsOf(error)['']?.toLowerCase() ?? ''
  return TAKEN.some((text) => refusal.includes(text.toLowerCase()))
}

/** Moves the appointment and goes on from the dialog that asked for it. Throws what that dialog has to tell. */
export async function reschedule(move: Move, dialog: ModalInstance<void>) {
  const { appointmentsService, commonUtils, modalService } = Orvia.services
  const { appointmentInfo, time, ...choice } = move
  try {
    const { new_appointment_id } = await appointmentsService.rescheduleAppointment(appointmentInfo, time)
    dialog.close()
    choice.updatePageCallback?.()
    modalService.open({
      templateUrl: templateUrls.updateAppointmentModal, controller: 'UpdateAppointmentModalCtrl', size: 'SIZE_414',
      windowClass: 'animate-bottom', resolve: { appointment: { ...appointmentInfo, slot: time.UTCSlot }, new_appointment_id },
    })
  } catch (error) {
    if (!isTaken(error)) throw error
    dialog.close()
    commonUtils.openAppointmentNoLongerAvailableModal({
      heading: translate('Appointment no longer available.'),
      paragraphs: [translate('We’re sorry, it seems this appointment time has already been booked. Please choose another time.')],
      mixPanelParentEvent: 'Appointment no longer available',
      crossMixpanelEvent: 'Appointment no longer available - Clicked x',
      getAppointmentSlots: () => commonUtils.openEditAppointmentConfirmationModal({ ...choice, appointmentInfo }),
    })
  }
}
