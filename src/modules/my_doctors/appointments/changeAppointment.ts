import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { ProviderPracticeLocation, ProviderRecord } from '../providerRecords'
import type { AppointmentRecord } from './appointmentRecords'
import { isUrgentCare, isVaccination, isWithPlace, whenOf } from './shownAppointment'

const { APPOINTMENT_STATUS, images, settings: { NOT_FOUND }, templateUrls, TOASTS_TYPES } = OV_CONSTANTS

/** An overloaded server or a lost connection is told elsewhere. */
export function failureOf(error: unknown, text: string): Markup | undefined {
  const { status } = error as ApiError
  if (Orvia.services.commonUtils.getExpectedExceptionStatusCodes().includes(status)) return
  return translateMarkup(status === NOT_FOUND ? 'Appointment could not be found.' : text)
}

/** Tells urgent care that the member is there. */
export async function checkIn(appointment: AppointmentRecord) {
  const appointment_status = APPOINTMENT_STATUS.ARRIVED
  await Orvia.services.appointmentsService.updateAppointment(appointment.id, { appointment_status })
  appointment.appointment_status = appointment_status
  Orvia.rootScope.notification.next({
    id: appointment.id, type: TOASTS_TYPES.appointment_type, image: images.thumbsUp,
    heading: translate('Thank you!'), body: translate('You\'ve been checked-in.'), name: '',
  })
}

// Canceling

/** What the dialogs about a canceled appointment show and need of it. */
export function aboutAppointment(appointment: AppointmentRecord) {
  const { appointment_for_self, appointment_type, id, member, physician, practice_location, visit_reason_text } = appointment
  const { date, time, zone } = whenOf(appointment)
  return {
    appointmentId: id, appointmentType: appointment_type, visitReasonText: visit_reason_text,
    providerNPI: physician?.npi, providerSpeciality: physician?.speciality, physicianId: physician?.id,
    providerName: isWithPlace(appointment) ? practice_location?.practice_name : physician?.user?.full_name,
    providerLastName: physician?.user?.last_name, profilePic: physician?.user?.profile_pic,
    practiceLocationPhone: practice_location?.phone, appointmentDate: date, slotTime: time, timezoneAbbr: zone,
    isVaccineAppointment: isVaccination(appointment), isVaccineFlow: isVelmont(),
    patientName: member, isAppointmentForSelf: appointment_for_self !== false,
  }
}
export type AboutAppointment = Partial<ReturnType<typeof aboutAppointment>>

const cancelTemplates = {
  online: templateUrls.cancelAppointmentConfirmationModal,
  urgentCare: templateUrls.cancelUrgentCareAppointmentConfirmationModal,
  call: templateUrls.callToCancelAppointmentModal,
}

/** Closes once the appointment is canceled. */
export const openCancelDialog = (
  appointment: AppointmentRecord, way: keyof typeof cancelTemplates, mixPanelParentEvent: string,
) => Orvia.services.modalService.open<void>({
  templateUrl: cancelTemplates[way], controller: 'CancelAppointmentConfirmationModalCtrl', size: 'SIZE_414',
  windowClass: 'animate-bottom',
  resolve: { options: aboutAppointment(appointment), mixPanelParentEvent: `${mixPanelParentEvent}Cancel this appointment - ` },
})

// Another time

export interface BookingLocation {
  id?: number
  name?: string
  address: Pick<NonNullable<ProviderPracticeLocation['address']>, 'address_line_1' | 'address_line_2' | 'city' | 'state' | 'zipcode' | 'latitude' | 'longitude'>
  closest: boolean
  phone?: string
  practicePhone?: string
  can_book_appointment?: boolean
}
export interface SlotsSectionContent { title: string, helperText?: string }

/** Where a provider can be had: at the places that take bookings, else at all of them. */
export function bookingLocations({ practice_locations = [] }: Pick<ProviderRecord, 'practice_locations'>): BookingLocation[] {
  const bookable = practice_locations.filter(({ can_book_appointment }) => can_book_appointment)
  return (bookable.length ? bookable : practice_locations.filter(({ address }) => !address?.is_duplicate))
    .map(({ address = {}, can_book_appointment, practice, practice_location_id: id, practice_phone }, at) => ({
      id, name: practice || address.practice_location_name, address, closest: !at, phone: address.phone,
      practicePhone: practice_phone, can_book_appointment,
    }))
}

/** Opens the free times for another one, with the record and the provider as they are now. */
export async function openReschedule(
  { id, physician }: AppointmentRecord, mixPanelParentEvent: string, updatePageCallback?: () => void,
) {
  const { appointmentsService, commonUtils, doctorsService } = Orvia.services
  const [appointmentInfo, profile] = await Promise.all([
    appointmentsService.getAppointmentDetails(id), physician ? doctorsService.doctorProfile(physician.id) : undefined,
  ])
  const place = appointmentInfo.practice_location
  const isUrgent = isUrgentCare(appointmentInfo)
  const practiceLocations: BookingLocation[] = !isUrgent ? bookingLocations(profile ?? {}) : !place ? [] : [{
    id: place.practice_location_id ?? place.id, name: place.practice_location_name, address: place, closest: true,
    phone: place.phone, practicePhone: place.practice_phone, can_book_appointment: true,
  }]
  if (!practiceLocations.length) throw new Error('There is no place where the appointment could be.')

  if (profile && appointmentInfo.physician) {
    const [speciality] = [...profile.specialities ?? []].sort((a, b) => a.id - b.id)
    Object.assign(appointmentInfo.physician, { npi: profile.npi, speciality: speciality?.name ?? '' })
  }
  const slotsSectionContent: SlotsSectionContent = isUrgent ? {
    title: 'Next Available Spots ([[timezoneAbbr]])',
    helperText: translate('Timeslots are estimates only; there may be delays due to emergencies.'),
  } : { title: 'Next Available Appointments ([[timezoneAbbr]])' }
  return commonUtils.openEditAppointmentConfirmationModal({
    practiceLocations, appointmentInfo, mixPanelParentEvent: `${mixPanelParentEvent}Reschedule Appointment - `,
    slotsSectionContent, updatePageCallback,
  })
}
