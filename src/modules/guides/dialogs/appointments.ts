/*
 * Names appointment dialogs and opens each one with sample data. `dialogs.ts` collects the default
 * export, shows its keys as names and runs the function of the chosen one. Some entries call the
 * `commonUtils` method that opens the dialog; others go through `openSample` with a template name,
 * the data and, where needed, a controller. Nothing opens on import, because every value is a
 * function.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { openSample } from '../openSample'

/**
 * Read once, on import. The services must therefore exist before `dialogs.ts` loads, as it imports
 * these files eagerly.
 */
const { commonUtils } = Orvia.services
const { images } = OV_CONSTANTS
/**
 * Shared by several entries. Two spread it to add a reason code or a physician, but 'Has your
 * information changed?' passes this very object, so a change made to it there would show up in
 * later openings.
 */
const appointment = { id: 402, slot: '2027-01-05T14:00:00Z', visit_reason_text: 'Follow-up' }

/**
 * Each key has two uses: it is the visible name, and `dialogs.ts` looks up the quoted source by
 * it, falling back to an empty text if there is no match. Entries with a controller also pass the
 * data for it, such as `options` for the cancellation. The empty `getAppointmentSlots` gives its
 * dialog a callback that does nothing.
 */
export default {
  'IDX Over capacity modal': () => commonUtils.openIDXoverCapacityModal(),
  'Reschedule modal': () => commonUtils.openRescheduleModal(),
  'Another time': () => commonUtils.openEditAppointmentConfirmationModal({
    practiceLocations: [], appointmentInfo: { ...appointment, visit_reason_code: 'FU' },
  }),
  'Book an appointment': () => openSample('scheduleAppointmentStepsModal', { providerData: { id: 21 } },
    { controller: 'scheduleAppointmentsStepsModalCtrl' }),
  'Reserve an urgent care spot': () => openSample('scheduleUrgentCareAppointmentModal', {
    practiceLocationData: { facilityName: 'Bayside Urgent Care, Southside', facilityCode: 'BHM38', phone: '+12055550186' },
  }, { controller: 'scheduleUrgentCareAppointmentModalCtrl' }),
  'Appointment No Longer Available': () => commonUtils.openAppointmentNoLongerAvailableModal({
    heading: translate('Appointment no longer available.'), getAppointmentSlots: () => {},
  }),
  'Call to schedule': () => commonUtils.openCallToScheduleModal(
    { name: 'Hannah Ivers' }, 'modalityPhoneCall', 'physician', '2085550142'),
  'Call to Cancel modal': () => commonUtils.genericInfoModal({
    heading: translate('Please call to cancel'), image: images.calendar_img, buttons: [{ text: translate('Got it') }],
  }),
  'Call to Rechedule or Cancel modal': () => commonUtils.genericInfoModal({
    heading: translate('We can’t proccess your request at this time.'), image: images.calendar_img,
    buttons: [{ id: 'callAction', text: translate('Call') }],
  }),
  'Appointment Confirmation': () => openSample('appointmentConfirmationModal'),
  'Appointment Additional Info': () => openSample('appointmentAdditionalInfo'),
  'Pre-visit information is there': () => openSample('previsitAndInsuranceInfoAlreadyPresentModal'),
  'Share Appointment Details Modal': () => openSample('shareAppointmentDetailsModal'),
  'Guest Access Book Appointment Success Modal': () => openSample('appointmentSuccessModal', {
    appointment: { ...appointment, physician: { id: 21, user: { full_name: 'Dr. Lena Ortiz' } } },
    isGuest: true,
  }, { controller: 'AppointmentSuccessModalCtrl' }),
  'Appointment filters': () => openSample('appointmentFilters', {
    choices: { data: { reason: [{ id: 1, reason: 'FOLLOW-UP' }], provider: [{ id: 21, user: { full_name: 'Lena Ortiz' } }] } },
  }, { controller: 'AppointmentFiltersCtrl' }),
  'Pre-visit form is complete': () => openSample('preVisitSuccessModal', {}, { controller: 'PreVisitSuccessModalCtrl' }),
  'Has your information changed?': () => openSample('preVisitDataConfirmationModal', {
    appointment, registration: { language: 'ENG', interpreter: 'N', relation_to_guarantor: 'SE' },
  }, { controller: 'PreVisitFormDataConfirmationModalCtrl' }),
  'Appointment Cancel Confirmation': () => openSample('cancelAppointmentConfirmationModal', {
    options: {
      isVaccineFlow: true, providerName: 'Hannah Ivers', visitReasonText: 'COVID-19 Vaccine Dose 1',
      appointmentDate: 'Monday Dec 28, 2026', slotTime: '@ 9:30 a.m.',
    },
    mixPanelParentEvent: 'Appointment - Will You be there - Cancel this appointment - ',
  }, { controller: 'CancelAppointmentConfirmationModalCtrl' }),
}
