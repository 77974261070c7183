import { reactive, watch } from 'vue'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { patientOfVisitor, visitorOf } from '@/modules/find_care/scheduling/patient'
import type { AppointmentVisitor } from '@/shared/records/appointmentRecords'
import { rescheduling } from '../appointments/reschedule'
import type { Move } from '../appointments/reschedule'

const EVENT = 'Update your information - '
/** Event names that differ from those of a booking. */
const EVENTS: Record<string, string> = {
  'Entered Primary contact number': `${EVENT}Entered Phone Number`,
  'Can this number receive text messages? - Clicked Yes': `${EVENT}Clicked Can this number receive text messages? - Yes`,
  'Can this number receive text messages? - Clicked No': 'Update your information  - Clicked Can this number receive text messages? - No',
  'Entered Home Address': `${EVENT}Entered Home address`,
  'Clicked Update information': `${EVENT}${EVENT}Clicked Update information`,
}

/** Updates the patient's contact data, then moves the appointment. */
export function EditAppointmentModalCtrl(
  { accountsService, mixPanelService, schedulingService }: Services,
  { modalInstance, move }: { move: Move, modalInstance: ModalInstance },
) {
  const { appointmentInfo } = move
  const ways = rescheduling(move, modalInstance)
  const vm = reactive({
    patient: patientOfVisitor(appointmentInfo.visitor_data), states: loading(() => accountsService.getStateOptions()),
    moving: ways.moving,
    track: (event: string, properties?: object) =>
      mixPanelService.trackEvent(EVENTS[event] ?? EVENT + event, properties as Record<string, unknown>),
    updateInformation,
  })

  watch(vm.patient, () => { vm.moving.failure = undefined })

  function updateInformation() {
    vm.track('Clicked Update information', {
      provider_npi: appointmentInfo.physician?.npi, provider_speciality: appointmentInfo.physician?.speciality,
    })
    const { appointment_for_self, facility_code, visitor_data: before } = appointmentInfo
    const { address_1, address_2, can_receive_text, city, email, phone_number, state, zip } = visitorOf(vm.patient)
    const visitor: AppointmentVisitor = {
      ...before, address_1, address_2: address_2 ?? (before?.address_2 && ''), can_receive_text, city, email, phone_number, state, zip,
      facility_code: facility_code || Orvia.rootScope.solv_registration_mrn,
      // Urgent care has the phone number in `phone`.
      ...before?.phone && { phone: phone_number },
    }
    return ways.move(visitor, async () => {
      await schedulingService.registerAppointmentMember({ payload: visitor, bookingForOthers: appointment_for_self === false })
    })
  }
  return vm
}
export type EditAppointmentModalCtrl = ReturnType<typeof EditAppointmentModalCtrl>
