import { reactive } from 'vue'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { Markup } from '@/core/texts/markup'
import { patientOfVisitor, registrationOf, visitorOf } from '@/modules/find_care/scheduling/patient'
import { useForm } from '@/shared/forms/useForm'
import type { ModalInstance } from '@/shared/modal/modalService'
import { failureOf } from '../appointments/changeAppointment'
import { reschedule } from '../appointments/reschedule'
import type { Move } from '../appointments/reschedule'

/** New contact data of the patient, then the new time. */
export function EditAppointmentModalCtrl(
  { accountsService, mixPanelService, schedulingService }: Services,
  { modalInstance, move }: { move: Move, modalInstance: ModalInstance<void> },
) {
  const { appointmentInfo } = move
  const vm = reactive({
    form: useForm(), patient: patientOfVisitor(appointmentInfo.visitor_data),
    states: loading(() => accountsService.getStateOptions()),
    apiError: undefined as Markup | undefined,
    track: (event: string, properties?: object) =>
      mixPanelService.trackEvent(`Update your information - ${event}`, properties as Record<string, unknown>),
    updateInformation,
  })

  async function updateInformation() {
    vm.track('Clicked Update information', {
      provider_npi: appointmentInfo.physician?.npi, provider_speciality: appointmentInfo.physician?.speciality,
    })
    vm.apiError = undefined
    const facility_code = appointmentInfo.facility_code || Orvia.rootScope.solv_registration_mrn
    const isForOthers = appointmentInfo.appointment_for_self === false
    try {
      await schedulingService.registerAppointmentMember({
        payload: { ...registrationOf(vm.patient), facility_code }, bookingForOthers: isForOthers,
      })
      await reschedule({
        ...move, appointmentInfo: {
          ...appointmentInfo,
          visitor_data: { ...appointmentInfo.visitor_data, address_2: '', ...visitorOf(vm.patient), facility_code },
        },
      }, modalInstance)
    } catch (error) {
      vm.apiError = failureOf(error, 'An error occurred while rescheduling appointment. Please contact us at [[email]].')
    }
  }
  return vm
}
export type EditAppointmentModalCtrl = ReturnType<typeof EditAppointmentModalCtrl>
