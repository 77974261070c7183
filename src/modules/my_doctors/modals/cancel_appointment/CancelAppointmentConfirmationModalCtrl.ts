import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { ModalInstance } from '@/shared/modal/modalService'
import type { CancelReason } from '../../appointments/appointmentRecords'
import { failureOf } from '../../appointments/changeAppointment'
import type { AboutAppointment } from '../../appointments/changeAppointment'

interface Canceling { options: AboutAppointment, mixPanelParentEvent: string, modalInstance: ModalInstance<void> }

const { appointmentTypes, cancelReasonType: { urgentCare }, templateUrls } = OV_CONSTANTS
const WRONG_PROVIDER = 'WRONG PROVIDER'

/** Why the appointment shall not take place. Closes once it is canceled. */
export function CancelAppointmentConfirmationModalCtrl(
  { appointmentsService, commonUtils, mixPanelService, modalService }: Services,
  { options, mixPanelParentEvent, modalInstance }: Canceling,
) {
  const isUrgentCare = options.appointmentType === appointmentTypes.urgentCare
  const vm = reactive({
    options: { ...options, visitReasonText: translate(options.appointmentType ?? '') || options.visitReasonText },
    screen: 'summary' as 'summary' | 'reasons' | 'advice',
    reasons: [] as CancelReason[],
    reason: undefined as CancelReason | undefined,
    isLoading: false, isCanceling: false,
    apiError: undefined as Markup | undefined,
    select, cancel, cancelOrAdvise, call, track,
    keep: () => modalInstance.dismiss(),
  })

  function track(event: string) {
    if (options.isVaccineFlow) mixPanelService.trackEvent(`Cancel this appointment - ${event}`)
    else mixPanelService.trackEvent(mixPanelParentEvent + event, { appointmentId: options.appointmentId })
  }

  async function loadReasons() {
    vm.isLoading = true
    try {
      const reasons = await appointmentsService.getAppointmentCancelReasons({
        ...options.isVaccineAppointment && { is_vaccine_appointment: true },
        ...isUrgentCare && { cancel_reason_choices: [urgentCare] },
      })
      // A vaccination has no provider that could have been the wrong one.
      vm.reasons = reasons.filter(({ reason }) => !options.isVaccineAppointment || reason !== WRONG_PROVIDER)
      if (isUrgentCare) {
        vm.reason = reasons.find(({ cancel_reason_type }) => cancel_reason_type?.includes(urgentCare))
        if (!vm.reason) throw new Error('Urgent care has no reason to cancel.')
      }
    } catch (error) {
      vm.apiError = failureOf(error, 'An error occurred while loading data. Please contact us at [[email]].')
    }
    vm.isLoading = false
  }

  function select(reason: CancelReason) {
    track('Selected Reason for cancellation')
    vm.reason = reason
    vm.screen = 'summary'
  }

  /** Whoever gives up a vaccination has to know that there won't be another one soon. */
  function cancelOrAdvise() {
    track('Clicked Cancel appointment')
    if (!options.isVaccineAppointment) return cancel()
    commonUtils.updateMixpanelText('Appointments', 'Appointment Details - Please be advised')
    vm.screen = 'advice'
  }

  async function cancel() {
    const reasonId = vm.reason!.id
    vm.screen = 'summary'
    vm.apiError = undefined
    vm.isCanceling = true
    try {
      await appointmentsService.cancelAppointment({ reason: reasonId }, options.appointmentId!)
      modalInstance.close()
      modalService.open({
        templateUrl: templateUrls.appointmentCanceledModal, controller: 'AppointmentCanceledModalCtrl', size: 'SIZE_414',
        windowClass: 'animate-bottom', resolve: { options, reasonId, mixPanelParentEvent },
      })
    } catch (error) {
      vm.apiError = failureOf(error, 'An error occurred while cancelling the appointment. Please contact us at [[email]].')
    }
    vm.isCanceling = false
  }

  function call() { location.href = `tel:${options.practiceLocationPhone}` }

  void loadReasons()
  return vm
}
export type CancelAppointmentConfirmationModalCtrl = ReturnType<typeof CancelAppointmentConfirmationModalCtrl>
