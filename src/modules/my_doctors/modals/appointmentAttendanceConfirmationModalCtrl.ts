import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { atClinic, daysUntil } from '@/shared/doctor_card/freeTimes'
import type { FollowedAppointment } from '@/shared/records/appointmentRecords'
import { goneText, loadReschedule, openCancelDialog, openReschedule, tellGone, tellPractice, unlessGone } from '../appointments/changeAppointment'
import { isVaccination } from '../appointments/shownAppointment'

interface Question {
  appointment: FollowedAppointment
  mixPanelParentEvent: string
  modalInstance: ModalInstance<number>
}

const { images, TOASTS_TYPES } = OV_CONSTANTS

function dayOf(slot: string) {
  const date = atClinic(slot).format(translate('dddd, MMMM D'))
  return [translate('for today.'), translate('for tomorrow.')][daysUntil(slot)] ?? translate('for [[date]].', { date })
}

/** Closes with the appointment's id if the member will come. */
export function appointmentAttendanceConfirmationModalCtrl(
  { mixPanelService }: Services, { appointment, mixPanelParentEvent, modalInstance }: Question,
) {
  const vm = reactive({
    appointment,
    confirming: sending(unlessGone(() => translateMarkup(
      'An error occurred while setting appointment attendance. [[linkStart]]Please refresh[[linkEnd]]. If problem persists, please contact us at [[email]].'))),
    rescheduling: sending(() => translate('Sorry, an error occurred while loading data.'), { isQuestion: true }),
    confirm() {
      mixPanelService.trackEvent(eventOf('Clicked Yes I’ll be there'))
      return vm.confirming.send(() => tellPractice(appointment.id, { will_attend_appointment: true }, appointment.slot), ({ isGone }) => {
        modalInstance.close(appointment.id)
        if (!isGone) return thank()
        appointment.move?.()
        tellGone()
      }, { success: ({ isGone }) => isGone ? goneText() : translate('You have confirmed your appointment.') })
    },
    reschedule() {
      mixPanelService.trackEvent('Will you be there? - Clicked on I need to reschedule')
      return vm.rescheduling.send(() => loadReschedule(appointment, mixPanelParentEvent, appointment.move), (reschedule) => {
        modalInstance.dismiss()
        openReschedule(reschedule)
      })
    },
    cancel, eventOf,
  })

  function eventOf(name: string) { return `${isVelmont() ? '' : mixPanelParentEvent}Will you be there? - ${name}` }

  function thank() {
    const isShot = isVaccination(appointment)
    const who = isShot ? appointment.visit_reason_text : appointment.physician?.user?.full_name
    Orvia.rootScope.notification.next({
      id: appointment.id, type: TOASTS_TYPES.appointment_type, image: images.thumbsUp, heading: translate('Thank you!'),
      body: translate(isShot ? 'We appreciate your confirmation for' : 'We appreciate you confirming with'),
      name: [who, appointment.slot && dayOf(appointment.slot)].filter(Boolean).join(' '),
    })
  }

  function cancel() {
    mixPanelService.trackEvent(eventOf('Clicked I need to cancel'))
    modalInstance.dismiss()
    openCancelDialog(appointment, 'online', 'Appointment - Will You be there - ').result.then(appointment.cancel, () => {})
  }
  return vm
}
export type appointmentAttendanceConfirmationModalCtrl = ReturnType<typeof appointmentAttendanceConfirmationModalCtrl>
