import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import { refusalOf } from '@/core/rest/refusals'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { whenRefused } from '@/modules/find_care/scheduling/bookingWizard'
import type { Reschedule } from '@/shared/commonUtils/dialogs/appointments/openEditAppointmentConfirmationModal'
import type { FreeTime } from '@/shared/records/appointmentSlot'
import { findBooked, goneText, tellGone, unlessGone } from './changeAppointment'
import { isCanceled } from './shownAppointment'

/** A new `time` for an appointment, with what the dialog needs to offer other times. */
export interface Move extends Reschedule { time: FreeTime }

const { errorMessageCatalog, templateUrls } = OV_CONSTANTS
const TAKEN = [errorMessageCatalog.overbookErrorCheckString, errorMessageCatalog.urgentCareOverbookingErrorCheckString]

export const isTaken = (error: unknown) => {
  const refusal = refusalOf(error)?.toLowerCase() ?? ''
  return TAKEN.some((text) => refusal.includes(text.toLowerCase()))
}
export const openTaken = (getAppointmentSlots = (): unknown => undefined) => Orvia.services.commonUtils.openAppointmentNoLongerAvailableModal({
  heading: translate('Appointment no longer available.'), mixPanelParentEvent: 'Appointment no longer available',
  paragraphs: [translate('We’re sorry, it seems this appointment time has already been booked. Please choose another time.')],
  crossMixpanelEvent: 'Appointment no longer available - Clicked x', getAppointmentSlots,
})

/** `dialog` is where the member confirms the new time. It closes once the appointment is moved. */
export function rescheduling({ time, updatePageCallback, ...choice }: Move, dialog: ModalInstance) {
  const { appointmentsService, commonUtils, modalService } = Orvia.services
  const { appointmentInfo } = choice
  const failure = () => translateMarkup('An error occurred while rescheduling appointment. Please contact us at [[email]].')
  /** The patient details that were sent, to fill the form again if the time is taken. */
  let sentVisitor = appointmentInfo.visitor_data
  const moving = sending(failure, {
    outcomes: whenRefused((error) => {
      if (!isTaken(error)) return unlessGone(failure)(error)
      dialog.close()
      openTaken(() => commonUtils.openEditAppointmentConfirmationModal({
        ...choice, appointmentInfo: { ...appointmentInfo, visitor_data: sentVisitor }, updatePageCallback,
      }))
    }),
  })

  return {
    moving,
    move(visitor_data = appointmentInfo.visitor_data, prepare = async () => {}) {
      const done = (new_appointment_id: number) => {
        updatePageCallback?.()
        return new_appointment_id
      }
      return moving.send(async () => {
        sentVisitor = visitor_data
        // Don't move an appointment that was canceled or moved in another tab: it would be booked again.
        if (isCanceled(await appointmentsService.getAppointmentDetails(appointmentInfo.id))) return void updatePageCallback?.()
        await prepare()
        const { new_appointment_id } = await appointmentsService.rescheduleAppointment({ ...appointmentInfo, visitor_data }, time)
        return done(new_appointment_id)
      }, (new_appointment_id) => {
        dialog.close()
        if (!new_appointment_id) return tellGone()
        modalService.open({
          templateUrl: templateUrls.updateAppointmentModal, controller: 'UpdateAppointmentModalCtrl',
          resolve: { appointment: { ...appointmentInfo, slot: time.UTCSlot }, new_appointment_id },
        })
      }, {
        success: (id) => id ? translate('Your appointment has been rescheduled.') : goneText(), entry: visitor_data,
        async found() {
          const { physician, visit_reason_code } = appointmentInfo
          const moved = await findBooked(time.UTCSlot, visitor_data ?? undefined, physician?.id, visit_reason_code)
          return moved && done(moved.id)
        },
      })
    },
  }
}
