import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { AppointmentVisitor } from '@/shared/records/appointmentRecords'
import type {
  BookAppointmentPayload, BookedAppointment, BookedDoses, MemberRegistrationPayload, MemberRegistrationResult,
  ProtocolRequest, ProtocolResponse,
} from '@/shared/records/schedulingRecords'

const { appointments } = OV_CONSTANTS.APIUrls.endpoints

/** To move an appointment, `payload` is the patient as the practice knows them. */
export interface Registration { payload: MemberRegistrationPayload | AppointmentVisitor, bookingForOthers?: boolean, appointment_id?: number }

/** The requests of a booking, in order: questions to find the right care, the patient, the appointment. */
export class SchedulingService {
  constructor(private services: Services) {}
  /**
   * All requests are POST, even those that only read: a failed POST
   * opens no error page, so a half-finished booking stays on the screen.
   */
  #ask = (path: string) => this.services.Divurodarez.one(path)

  getAppointmentProtocol = (request: ProtocolRequest, isPhysicianRecommended?: boolean) =>
    this.#ask(appointments.appointmentProtocol)
      .post<ProtocolResponse>(request, isPhysicianRecommended ? { is_physician_recommended: true } : {})

  registerAppointmentMember = ({ payload, bookingForOthers, appointment_id }: Registration) =>
    this.#ask(appointments.registerAppointmentMember)
      .post<MemberRegistrationResult>(payload, { appointment_id, someone_else: bookingForOthers ? 1 : 0 })

  /** Before a vaccination is booked: returns the patient, or the doses that are booked already. */
  getUserEmpi = (body: { facility_code?: string }) =>
    this.#ask(appointments.getUserEmpi).post<MemberRegistrationResult | BookedDoses>(body)

  bookVelmontAppointment = (booking: BookAppointmentPayload) =>
    this.#ask(appointments.scheduleAppointment).post<BookedAppointment>(booking)
}

declare module '@/core/orvia' {
  interface Services { schedulingService: SchedulingService }
}
Orvia.service('schedulingService', (services) => new SchedulingService(services))
