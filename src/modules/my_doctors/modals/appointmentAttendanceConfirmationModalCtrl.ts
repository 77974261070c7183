import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { ModalInstance } from '@/shared/modal/modalService'
import type { FollowedAppointment } from '../appointments/appointmentRecords'
import { failureOf, openCancelDialog, openReschedule } from '../appointments/changeAppointment'
import { isToday, isVaccination } from '../appointments/shownAppointment'

interface Question {
  appointment: FollowedAppointment
  mixPanelParentEvent: string
  modalInstance: ModalInstance<number>
}

const { images, TOASTS_TYPES } = OV_CONSTANTS

/** Closes with the appointment's id once the member has said yes. */
export function appointmentAttendanceConfirmationModalCtrl(
  { appointmentsService, mixPanelService }: Services, { appointment, mixPanelParentEvent, modalInstance }: Question,
) {
  const vm = reactive({
    appointment, apiError: undefined as Markup | undefined, busyWith: undefined as 'yes' | 'reschedule' | undefined,
    confirm: () => attempt('yes', async () => {
      track('Clicked Yes I’ll be there')
      await appointmentsService.updateAppointment(appointment.id, { will_attend_appointment: true })
      modalInstance.close(appointment.id)
      thank()
    }, 'An error occurred while setting appointment attendance. [[linkStart]]Please refresh[[linkEnd]]. If problem persists, please contact us at [[email]].'),
    reschedule: () => attempt('reschedule', async () => {
      mixPanelService.trackEvent('Will you be there? - Clicked on I need to reschedule')
      await openReschedule(appointment, mixPanelParentEvent, appointment.move)
      modalInstance.dismiss()
    }, 'Sorry, an error occurred while loading data.'),
    cancel, track,
  })

  function track(event: string) {
    mixPanelService.trackEvent(`${isVelmont() ? '' : mixPanelParentEvent}Will you be there? - ${event}`)
  }

  async function attempt(answer: 'yes' | 'reschedule', run: () => Promise<void>, failure: string) {
    vm.apiError = undefined
    vm.busyWith = answer
    try {
      await run()
    } catch (error) {
      vm.apiError = failureOf(error, failure)
    }
    vm.busyWith = undefined
  }

  function thank() {
    const isShot = isVaccination(appointment)
    const who = isShot ? appointment.visit_reason_text : appointment.physician?.user?.full_name
    Orvia.rootScope.notification.next({
      id: appointment.id, type: TOASTS_TYPES.appointment_type, image: images.thumbsUp, heading: translate('Thank you!'),
      body: translate(isShot ? 'We appreciate your confirmation for' : 'We appreciate you confirming with'),
      name: `${who ?? ''} ${translate(isToday(appointment) ? 'for today.' : 'for tomorrow.')}`,
    })
  }

  function cancel() {
    track('Clicked I need to cancel')
    modalInstance.dismiss()
    openCancelDialog(appointment, 'online', 'Appointment - Will You be there - ').result.then(appointment.cancel, () => {})
  }
  return vm
}
export type appointmentAttendanceConfirmationModalCtrl = ReturnType<typeof appointmentAttendanceConfirmationModalCtrl>
