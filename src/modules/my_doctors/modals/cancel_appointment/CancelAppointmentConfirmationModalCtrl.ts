import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { CancelReason } from '@/shared/records/appointmentRecords'
import { goneText, tellGone, unlessGone } from '../../appointments/changeAppointment'
import type { AboutAppointment } from '../../appointments/changeAppointment'
import { isCanceled } from '../../appointments/shownAppointment'

interface Canceling { options: AboutAppointment, mixPanelParentEvent: string, modalInstance: ModalInstance }

const { appointmentTypes, cancelReasonType: { urgentCare }, templateUrls } = OV_CONSTANTS
const WRONG_PROVIDER = 'WRONG PROVIDER'
const REASONS = 'What is the reason for cancelation? - '

/** Closes once the appointment is canceled. */
export function CancelAppointmentConfirmationModalCtrl(
  { appointmentsService, commonUtils, mixPanelService, modalService }: Services,
  { options, mixPanelParentEvent, modalInstance }: Canceling,
) {
  const isUrgentCare = options.appointmentType === appointmentTypes.urgentCare
  const vm = reactive({
    options: { ...options, visitReasonText: translate(options.appointmentType ?? '') || options.visitReasonText },
    screen: 'summary' as 'summary' | 'reasons' | 'advice',
    reasons: loading(loadReasons),
    reason: undefined as CancelReason | undefined,
    canceling: sending(unlessGone(() => translateMarkup('An error occurred while cancelling the appointment. Please contact us at [[email]].'))),
    openReasons, select, leaveReasons, cancel, cancelOrAdvise, leaveAdvice, call, track,
    keep: () => modalInstance.dismiss(),
    close() {
      track('Clicked Back', 'Cancel this appointment - Clicked X', options.isVaccineFlow)
      modalInstance.dismiss()
    },
  })
  const nameDetails = () => commonUtils.updateMixpanelText('Appointments', 'Appointment Details')
  modalInstance.result.catch(() => { if (vm.screen === 'advice') nameDetails() })

  /** Tracks `inVelmont` if `hasOwnName`. Otherwise tracks `event` with the prefix of the page. */
  function track(event: string, inVelmont = `Cancel this appointment - ${event}`, hasOwnName = isVelmont()) {
    if (hasOwnName) mixPanelService.trackEvent(inVelmont)
    else mixPanelService.trackEvent(mixPanelParentEvent + event, { appointmentId: options.appointmentId })
  }

  async function loadReasons() {
    const known = recordsOf(await appointmentsService.getAppointmentCancelReasons({
      ...options.isVaccineAppointment && { is_vaccine_appointment: true },
      ...isUrgentCare && { cancel_reason_choices: [urgentCare] },
    }))
    // A vaccination has no provider that could have been the wrong one.
    const reasons = known.filter(({ reason }) => !options.isVaccineAppointment || reason !== WRONG_PROVIDER)
    if (isUrgentCare) vm.reason = reasons.find(({ cancel_reason_type }) => cancel_reason_type?.includes(urgentCare))
    if (isUrgentCare ? !vm.reason : !reasons.length) throw new Error('There is no reason to cancel.')
    return reasons
  }

  function openReasons() {
    if (isVelmont()) track('Clicked What is the reason for your cancelation?')
    vm.screen = 'reasons'
  }
  function select(reason: CancelReason) {
    track('Selected Reason for cancellation', `${REASONS} Clicked ${reason.display_name}`)
    vm.reason = reason
    vm.screen = 'summary'
  }
  function leaveReasons() {
    track(`${REASONS}Clicked Back`, `${REASONS}Clicked Back`, options.isVaccineFlow)
    vm.screen = 'summary'
  }

  /** For a vaccination, first warns members that they can't schedule a new one. */
  function cancelOrAdvise() {
    track('Clicked Cancel appointment')
    if (!options.isVaccineAppointment) return cancel()
    commonUtils.updateMixpanelText('Appointments', 'Appointment Details - Please be advised')
    vm.screen = 'advice'
  }
  function leaveAdvice() {
    nameDetails()
    vm.screen = 'summary'
  }

  function cancel() {
    const reasonId = vm.reason!.id
    vm.screen = 'summary'
    let isSent = false
    const isCanceledNow = async () => isCanceled(await appointmentsService.getAppointmentDetails(options.appointmentId))
    return vm.canceling.send(async () => {
      // If the appointment was moved in another tab, canceling the old time would leave the new one.
      const isGone = await isCanceledNow()
      isSent = !isGone
      if (isSent) await appointmentsService.cancelAppointment({ reason: reasonId }, options.appointmentId!)
      return { isGone }
    }, ({ isGone }) => {
      modalInstance.close()
      if (isGone) return tellGone()
      modalService.open({
        templateUrl: templateUrls.appointmentCanceledModal, controller: 'AppointmentCanceledModalCtrl',
        resolve: { options, reasonId, mixPanelParentEvent },
      })
    }, {
      success: ({ isGone }) => isGone ? goneText() : translate('Your appointment has been canceled.'),
      found: async () => await isCanceledNow() ? { isGone: !isSent } : undefined,
    })
  }

  function call() { location.href = `tel:${options.practiceLocationPhone}` }

  return vm
}
export type CancelAppointmentConfirmationModalCtrl = ReturnType<typeof CancelAppointmentConfirmationModalCtrl>
