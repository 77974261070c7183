import type { MomentInput } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { recordsOf } from '@/core/rest/recordsOf'
import { isAlike } from '@/core/sending/isAlike'
import { sending } from '@/core/sending/sending'
import { searchable } from '@/core/texts/contains'
import { toDay } from '@/core/texts/days'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { Reschedule } from '@/shared/commonUtils/dialogs/appointments/openEditAppointmentConfirmationModal'
import type { AppointmentChange, AppointmentRecord } from '@/shared/records/appointmentRecords'
import { placeLines } from '@/shared/records/placeLines'
import type { ProviderPracticeLocation, ProviderRecord } from '@/shared/records/providerRecords'
import { specialitiesOf } from '../find_a_doctor/careResult'
import { inFull, isBumped, isCanceled, isUrgentCare, isVaccination, isWithPlace, slotOf, whenOf } from './shownAppointment'

const { APP_ROUTES: { APPOINTMENTS }, APPOINTMENT_STATUS, images, ISO_DATE_FORMAT, settings: { NOT_FOUND }, templateUrls, TOASTS_TYPES } = OV_CONSTANTS

/** Failure text for `sending`: a 404 means that the appointment is gone, other errors get the text of `failure`. */
export const unlessGone = (failure: () => Markup) => ({ status }: ApiError) =>
  status === NOT_FOUND ? translateMarkup('Appointment could not be found.') : failure()

/**
 * Updates the appointment, unless it `isGone`: canceled or moved in another tab. With
 * the `slot` that the member agrees to, also if the practice has changed the time.
 */
export async function tellPractice(id: number, change: AppointmentChange, slot?: string) {
  const { appointmentsService } = Orvia.services
  const newest = await appointmentsService.getAppointmentDetails(id)
  const isMoved = !!slot && (isBumped(newest) || !slotOf(newest).isSame(slotOf({ slot })))
  const isGone = isCanceled(newest) || isMoved
  if (!isGone) await appointmentsService.updateAppointment(id, change)
  return { isGone }
}

/** Checks the member in at urgent care. */
export function arrivals() {
  const arriving = sending(unlessGone(() => translateMarkup(
    'An error occurred while checking in. [[linkStart]]Please refresh[[linkEnd]]. If problem persists, please contact us at [[email]].')))
  const body = translate('You\'ve been checked-in.')
  return {
    arriving,
    arrive: (appointment: AppointmentRecord) => arriving.send(async () => {
      const appointment_status = APPOINTMENT_STATUS.ARRIVED
      const answer = await tellPractice(appointment.id, { appointment_status })
      Object.assign(appointment, answer.isGone ? { is_cancelled: true } : { appointment_status })
      return answer
    }, ({ isGone }) => isGone ? tellGone() : Orvia.rootScope.notification.next({
      id: appointment.id, type: TOASTS_TYPES.appointment_type, image: images.thumbsUp, heading: translate('Thank you!'), body, name: '',
    }), { about: appointment.id, success: ({ isGone }) => isGone ? goneText() : body }),
  }
}

interface Patient { first_name?: string, last_name?: string, dob?: MomentInput }
const birthOf = ({ dob }: Patient) => toDay(dob)?.format(ISO_DATE_FORMAT)
/** A missing value matches any other. */
const mayBeSame = (one?: string | null, other?: string | null) => !one || !other || isAlike(one, other)
const wordsOf = (name?: string | null) => searchable(name).split(/[\s,]+/).filter(Boolean)
/** Compares names and birthday, as relatives may share one of them. */
function isFor({ member, visitor_data: known }: AppointmentRecord, patient: Patient) {
  const { first_name = '', last_name } = patient
  if (!known?.first_name) {
    // Compare whole words: "Joanna" contains "Ann".
    const names = wordsOf(member)
    return !names.length || wordsOf(first_name).every((name) => names.includes(name))
  }
  return isAlike(known.first_name, first_name) && mayBeSame(known.last_name, last_name) && mayBeSame(birthOf(known), birthOf(patient))
}

/**
 * Finds the appointment of a booking whose answer was lost. Without a physician,
 * compares the code of the visit reason, which for urgent care names the location.
 */
export async function findBooked(
  slot: string, patient: Patient = {}, physician_id?: number, visit_reason_code?: string,
): Promise<AppointmentRecord | undefined> {
  const { appointmentsService } = Orvia.services
  const time = slotOf({ slot })
  for (let page = 1; ; page++) {
    const { next, results } = await appointmentsService.getPaginatedAppointmentsList({ page, asc: true, is_past: false, physician_id })
    const booked = recordsOf(results)
    const one = booked.find((visit) => !isCanceled(visit) && slotOf(visit).isSame(time) && isFor(visit, patient)
      && (!!physician_id || isAlike(visit.visit_reason_code, visit_reason_code)))
    if (one || !next || !booked.length || slotOf(booked.at(-1)!).isAfter(time)) return one
  }
}

// Canceling

export function aboutAppointment(appointment: AppointmentRecord) {
  const { appointment_for_self, appointment_type, id, member, physician, practice_location, visit_reason_text } = appointment
  const { date, time, zone } = whenOf(appointment)
  return {
    appointmentId: id, appointmentType: appointment_type, visitReasonText: visit_reason_text,
    providerNPI: physician?.npi, providerSpeciality: physician?.speciality, physicianId: physician?.id,
    providerName: isWithPlace(appointment) ? practice_location?.practice_name : physician?.user?.full_name,
    providerLastName: physician?.user?.last_name, profilePic: physician?.user?.profile_pic,
    practiceLocationPhone: practice_location?.phone || practice_location?.practice_phone,
    appointmentDate: date, slotTime: time, timezoneAbbr: zone,
    isVaccineAppointment: isVaccination(appointment), isVaccineFlow: isVelmont(),
    patientName: member, isAppointmentForSelf: appointment_for_self !== false,
  }
}
export type AboutAppointment = Partial<ReturnType<typeof aboutAppointment>>

/** Appointment details for the pre-visit form, with one visit reason for all urgent care and one for all vaccine doses. */
export const aboutVisit = (appointment: AppointmentRecord) => ({
  ...aboutAppointment(appointment), ...isUrgentCare(appointment) && {
    visitReasonText: translate('Urgent Care Visit'),
    providerName: appointment.practice_location?.name || appointment.practice_location?.practice_name,
  },
  ...isVaccination(appointment) && { visitReasonText: translate('COVID-19 Vaccine'), slotTime: inFull(appointment).slotTime },
})

const cancelTemplates = {
  online: templateUrls.cancelAppointmentConfirmationModal,
  urgentCare: templateUrls.cancelUrgentCareAppointmentConfirmationModal,
  call: templateUrls.callToCancelAppointmentModal,
}

/** Closes once the appointment is canceled. */
export const openCancelDialog = (
  appointment: AppointmentRecord, way: keyof typeof cancelTemplates, mixPanelParentEvent: string, more: AboutAppointment = {},
) => Orvia.services.modalService.open({
  templateUrl: cancelTemplates[way], controller: 'CancelAppointmentConfirmationModalCtrl',
  resolve: { options: { ...aboutAppointment(appointment), ...more }, mixPanelParentEvent: `${mixPanelParentEvent}Cancel this appointment - ` },
})

// Rescheduling

export interface BookingLocation {
  id?: number
  name?: string
  lines?: string[]
  address: Pick<NonNullable<ProviderPracticeLocation['address']>, 'address_line_1' | 'address_line_2' | 'city' | 'state' | 'zipcode' | 'latitude' | 'longitude'>
  closest: boolean
  phone?: string
  practicePhone?: string
  can_book_appointment?: boolean
}
export interface SlotsSectionContent { title: string, helperText?: string }

/** The provider's bookable locations, or all of them if none is bookable. */
export function bookingLocations({ practice_locations }: Pick<ProviderRecord, 'practice_locations'>): BookingLocation[] {
  const places = recordsOf(practice_locations)
  const bookable = places.filter(({ can_book_appointment }) => can_book_appointment)
  return (bookable.length ? bookable : places.filter(({ address }) => !address?.is_duplicate))
    .map(({ address, can_book_appointment, practice, practice_location_id: id, practice_phone }, at) => ({
      id, name: practice || address?.practice_location_name, lines: placeLines(address ?? {}), address: address ?? {}, closest: !at,
      phone: address?.phone, practicePhone: practice_phone, can_book_appointment,
    }))
}

export async function loadReschedule(
  appointment: AppointmentRecord, mixPanelParentEvent: string, updatePageCallback?: () => void,
): Promise<Reschedule> {
  const { id, physician } = appointment
  const isUrgent = isUrgentCare(appointment)
  const { appointmentsService, doctorsService } = Orvia.services
  const [appointmentInfo, profile] = await Promise.all([
    appointmentsService.getAppointmentDetails(id), physician?.id && !isUrgent ? doctorsService.doctorProfile(physician.id) : undefined,
  ])
  const place = appointmentInfo.practice_location
  const visitor = appointmentInfo.visitor_data
  // Urgent care has the phone number in `phone`.
  if (isUrgent && visitor?.phone) visitor.phone_number = visitor.phone
  const practiceLocations: BookingLocation[] = !isUrgent ? bookingLocations(profile ?? {}) : !place ? [] : [{
    id: place.practice_location_id ?? place.id, name: place.practice_location_name, address: place, closest: true,
    phone: place.phone, practicePhone: place.practice_phone, can_book_appointment: true,
  }]

  if (profile && appointmentInfo.physician) {
    Object.assign(appointmentInfo.physician, { npi: profile.npi, speciality: specialitiesOf(profile).speciality })
  }
  const slotsSectionContent: SlotsSectionContent = isUrgent ? {
    title: 'Next Available Spots ([[timezoneAbbr]])',
    helperText: translate('Timeslots are estimates only; there may be delays due to emergencies.'),
  } : { title: 'Next Available Appointments ([[timezoneAbbr]])' }
  return { practiceLocations, appointmentInfo, mixPanelParentEvent, slotsSectionContent, updatePageCallback }
}

/** Opens the reschedule dialog. If the appointment is gone, says so instead. */
export function openReschedule(reschedule: Reschedule) {
  if (!isCanceled(reschedule.appointmentInfo)) return void Orvia.services.commonUtils.openEditAppointmentConfirmationModal(reschedule)
  reschedule.updatePageCallback?.()
  tellGone()
}
export const goneText = () => translate('This appointment has already been canceled or rescheduled.')
/** Says that the appointment is gone, and leads to the list. */
export const tellGone = () => Orvia.services.commonUtils.genericInfoModal({
  image: images.calendar_img, heading: goneText(), buttons: [{
    id: 'acceptAction', class: 'orvia-btns__primary', text: translate('View my appointments'),
    onClick: () => openPage(APPOINTMENTS.UPCOMING_LIST),
  }],
})
