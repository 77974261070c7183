import { OV_CONSTANTS } from '@/core/constants'
import type { ListPage } from '@/core/loading/endlessList'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type {
  AppointmentChange, AppointmentFilterChoices, AppointmentQuery, AppointmentRecord, CancelModalContent, CancelReason,
  CancelReasonQuery, FollowedAppointment, VaccineStatus,
} from '@/shared/records/appointmentRecords'
import type { FreeTime } from '@/shared/records/appointmentSlot'
import type { MenuOptions, PreVisitOpening, PreVisitRegistration } from '../pre_visit_appointment_sched_form/preVisitRecords'

const { APIUrls: { endpoints } } = OV_CONSTANTS
const { appointments } = endpoints

/** The member's booked appointments, which are never cached. */
export class AppointmentsService {
  constructor(private services: Services) {}
  #one = (path: string, ...more: (string | number)[]) => this.services.Divurodarez.one(path, ...more)
  /** A failure opens no error page: the screen shows it. */
  #part = (path: string, ...more: (string | number)[]) => this.#one(path, ...more).inBackground()

  /** Looks the appointment up by `id`, else by `number`. */
  getAppointmentDetails = (id?: number, number?: string) =>
    (id ? this.#one(appointments.get_list, id) : this.#one(appointments.get_list, number!, appointments.details))
      .get<AppointmentRecord>()
  getPaginatedAppointmentsList = (query: AppointmentQuery) =>
    this.#part(appointments.get_list).get<ListPage<AppointmentRecord>>(query)
  getAppointmentFilterChoices = (query: { is_past: boolean }) =>
    this.#part(appointments.appointment_filter_choices).get<AppointmentFilterChoices>(query)
  updateAppointment = (id: number, change: AppointmentChange) => this.#one(appointments.update_appointment, id).put(change)

  getAppointmentCancelReasons = (query: CancelReasonQuery) =>
    this.#part(appointments.appointmentCancelReasons).get<CancelReason[]>(query)
  cancelAppointment = (body: { reason: number }, id: number) =>
    this.#one(appointments.get_list, id, appointments.cancel).patch(body)
  getCancelModalContent = (reason: number, query: { is_self_appointment: boolean }) =>
    this.#part(appointments.canceledAppointmentModalContent, reason).get<CancelModalContent>(query)

  rescheduleAppointment({ id, insurances, visitor_data }: AppointmentRecord, slot: FreeTime) {
    const { department, session, session_start_time, slot_type, UTCSlot: appt_datetime } = slot
    return this.#one(appointments.get_list, id, appointments.reschedule).put<{ new_appointment_id: number }>({
      appt_datetime, department, session, session_start_time, slot_type, visitor_data,
      insurances: recordsOf(insurances).map((insurance) => insurance.id),
    })
  }

  /** Empty when the pre-visit form was never filled in. */
  getRegistrationData = async (id: number): Promise<{ registration_data: PreVisitRegistration }> => {
    const answer = await this.#part(endpoints.registration_data, id).get<{ registration_data?: PreVisitRegistration | null } | null>()
    return { registration_data: answer?.registration_data ?? {} }
  }
  completeRegistration = (body: PreVisitRegistration) => this.#one(appointments.registerAppointmentMember).put(body)
  getVaccineStatus = async () => await this.#part(appointments.vaccine_status).get<VaccineStatus | null>() ?? {}
  getMenuOptions = async (feature: number) => await this.#part(endpoints.generic_menu_options, feature).get<MenuOptions | null>() ?? {}
  openPreVisitForm = (opening: PreVisitOpening) => this.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.preVisitSchedAppointmentFormModal, controller: 'PreVisitScheduleAppointModalCtrl',
    resolve: { opening },
  })

  appointmentAttendenceConfirmationModal = (
    appointment: FollowedAppointment, mixPanelParentEvent: string,
  ) => this.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.willYouthereModal, controller: 'appointmentAttendanceConfirmationModalCtrl',
    resolve: { appointment, mixPanelParentEvent },
  })
}

declare module '@/core/orvia' {
  interface Services { appointmentsService: AppointmentsService }
}
Orvia.service('appointmentsService', (services) => new AppointmentsService(services))
