/*
 * Drives the dialog in which a spot at an urgent care place is booked, in three steps. The answers
 * live in `wizard`: once they rule out an emergency and tell whom the visit is for, the watcher
 * here asks for the care options, and `goOn` turns those into a choice of times and then leads to
 * the details. `book` registers the patient first and books second, because the booking carries
 * the number that registration gives. A failure while options or times load closes the dialog,
 * whereas a failed booking leaves it open with what was typed.
 */
import { computed, onScopeDispose, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import type { ModalInstance } from '@/core/modal/modalService'
import { openAddress } from '@/core/native/openAddress'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { refusalOf } from '@/core/rest/refusals'
import { sending } from '@/core/sending/sending'
import { markup, translateMarkup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { decodeParams } from '@/core/wayBack'
import { bookingFailure, bookingWizard, whenRefused } from '@/modules/find_care/scheduling/bookingWizard'
import type { BookingUserData } from '@/modules/find_care/scheduling/bookingWizard'
import { openReserved } from '@/modules/find_care/scheduling/openBooked'
import { isComplete, patientNumber, registrationOf, visitorOf } from '@/modules/find_care/scheduling/patient'
import { isTaken } from '@/modules/my_doctors/appointments/reschedule'
import type { ProviderSearchQuery } from '@/shared/commonUtils/care/providerSearchQuery'
import { isExpected } from '@/shared/commonUtils/errors/expectedStatuses'
import { updatePhoneNumberFormat } from '@/shared/commonUtils/text/updatePhoneNumberFormat'
import type { MemberRegistrationPayload } from '@/shared/records/schedulingRecords'

/**
 * `facilityCode` identifies the place both when the care options are asked for and in the booking
 * itself, and `facilityName` fills the name of the practice as well as that of the location.
 */
export interface UrgentCareLocationData { facilityName: string, facilityCode: string, phone?: string, isTelehealth?: boolean }
interface Inputs {
  practiceLocationData: UrgentCareLocationData
  /** Parameters of the search that led here. */
  listPageStateParams?: { providerData?: unknown }
  userData?: BookingUserData
  /**
   * Put in front of event names as it stands, without a separator. It has to bring its own: 'Home
   * - ' gives 'Home - Book An Appointment - Step 2 - Entered Email'.
   */
  mixPanelEvent?: string
  modalInstance: ModalInstance
}

const {
  APIUrls: { externalEndPoints }, APP_ROUTES: { APPOINTMENTS }, appointmentTypes, errorMessageCatalog: { MultiMatchError }, images, mainMenuKeys,
  MULTI_MATCH_CANDIDATE,
} = OV_CONSTANTS
/**
 * Part of event names, so it isn't translated: the names stay the same in whatever language the
 * dialog is shown.
 */
const CANT_PROCESS = 'We can\'t process your request right now'

/** Events that bookings with a provider report, but urgent care doesn't. */
const UNREPORTED = /^Clicked (Back|X|Continue|State|Sex assigned at birth)$/

/** The name under which an event is reported, with page and step where analytics don't add them. Empty: not reported. */
export function urgentCareEvent(event: string, step: number, page: string): string {
  // Cancel is left out at step 1 alone. From step 2 on, 'Clicked Cancel' passes through all the
  // checks below and is reported unchanged.
  if (UNREPORTED.test(event) || (step === 1 && event === 'Clicked Cancel')) return ''
  const ofPage = `${page}Book An Appointment - `
  if (event === 'Who is this visit for?') return ofPage + event
  // 'Selected Sex assigned at birth' at step 3 becomes '… - Step 3 - Selected Sex assigned at
  // Birth'. UNREPORTED is anchored at both ends, so it stops 'Clicked Sex assigned at birth' but
  // not this one.
  if (/^(Entered|Selected) /.test(event)) return `${ofPage}Step ${step} - ${event.replace('at birth', 'at Birth')}`
  // 'Can this number receive text messages? - Clicked Yes' splits into the question and 'Yes',
  // which are put together in another order below. An event without ' - Clicked ' in it stays
  // whole in `question` and is returned as it came.
  const [question, answer] = event.split(' - Clicked ')
  return question === 'Can this number receive text messages?'
    ? `Search Results or Care Provider Profile - Step 3 of 3 booking - Clicked ${question} - ${answer}` : event
}

/**
 * Call it inside an active effect scope, such as a component's setup: the watchers and the
 * clean-up on disposal attach to that scope.
 */
export function scheduleUrgentCareAppointmentModalCtrl(
  { commonUtils, mixPanelService, schedulingService }: Services,
  { listPageStateParams = {}, mixPanelEvent = '', modalInstance, practiceLocationData: place, userData = {} }: Inputs,
) {
  const failure = translate('We’re sorry, we’re having technical difficulties at this time. Please check back again later to reserve your spot.')
  // The callback names `wizard`, which is declared further down and itself needs `booking`. That
  // works because it isn't run before a booking has been refused.
  const booking = sending(bookingFailure(() => failure), {
    outcomes: whenRefused((error) => {
      // After any failure but a taken time the dialog stays open, so that the member can try again.
      if (!isTaken(error)) return explainFailure()
      // The time may be taken by an earlier try of the same person whose answer got lost. Then the
      // doubt becomes the outcome, and they are neither sent to another time nor told that
      // somebody else was faster.
      const doubt = wizard.takenByOwnTry()
      if (doubt) return doubt
      wizard.chooseAgain()
      commonUtils.openAppointmentNoLongerAvailableModal({
        heading: translate('Spot no longer available.'), mixPanelParentEvent: 'Spot no longer available',
        paragraphs: [translate('We’re sorry, it seems this spot has already been booked. Please choose another time.')],
        crossMixpanelEvent: 'Spot no longer available - Clicked X', getAppointmentSlots() {},
      })
    }),
  })
  const wizard = bookingWizard({
    booking, modalInstance, userData, searched: listPageStateParams.providerData,
    report: (event, step, properties) => mixPanelService.trackEvent(urgentCareEvent(event, step, mixPanelEvent), properties),
  })
  // `reactive` unwraps the computed `summary`, so readers of `vm` use it without `.value`. The
  // latest date of birth on offer is yesterday.
  const vm = reactive({
    wizard, place, goOn, book, datesOfBirth: commonUtils.getDateConfig({ maxDate: moment().subtract(1, 'day') }),
    /** The member's own details, to check before booking. */
    summary: computed(() => {
      const { address_1, address_2, can_receive_text, city, email, first_name, last_name, middle_name, phone_number, sex_at_birth, state, zip } = wizard.patient
      // Empty parts drop out before joining, so no double spaces appear. '1 Bay St', no second
      // line, 'Birmingham', 'AL' and '35203' give '1 Bay St Birmingham, AL 35203'; the comma hangs
      // on the city and goes with it.
      return [
        {
          title: translate('Patient identification'), subItems: [
            { label: translate('Name'), value: [first_name, middle_name, last_name].filter(Boolean).join(' ') },
            { label: translate('Sex assigned at birth'), value: translate(sex_at_birth === 'F' ? 'Female' : 'Male') },
          ],
        },
        {
          title: translate('Contact information'), subItems: [
            { label: translate('Primary contact number'), value: updatePhoneNumberFormat(phone_number) },
            { label: translate('Can this number receive text messages?'), value: translate(can_receive_text ? 'Yes' : 'No') },
            { label: translate('Email'), value: email },
            { label: translate('Home address'), value: [address_1, address_2, city && `${city},`, state, zip].filter(Boolean).join(' ') },
          ],
        },
      ]
    }),
  })

  // Names the page and step for Velmont's analytics.
  watch(() => wizard.step, (step) => {
    commonUtils.updateMixpanelText('Find Care', `Search Results or Location Profile - Step ${step} of 3`)
  }, { immediate: true })
  // Takes the step out of the analytics text again once the dialog's scope ends; otherwise later
  // events would still be filed under the last step.
  onScopeDispose(() => commonUtils.updateMixpanelText('Find Care', 'Urgent Care - Search Results or Location Profile'))

  watch(() => [wizard.isEmergency, wizard.isForOther], () => {
    // Emergency has to be exactly `false`, since `undefined` means not answered yet. If either
    // answer is later withdrawn, this passes `undefined` in place of a question about the old
    // answers.
    wizard.ask(wizard.isEmergency !== false || wizard.isForOther === undefined ? undefined : {
      providerId: place.facilityCode, isUrgentCare: true, mixPanelParentText: '',
      closeModal: wizard.close, onNotFit: () => openNotBestFit(),
      // No options at all means that the place can't serve this patient. For a Velmont telehealth
      // place, that is explained by where the patient is. If `isTelehealth` is missing, the
      // argument is `undefined` and the default `false` applies.
      onCareOptions: (options) => { if (!Object.keys(options).length) openNotBestFit(isVelmont() && place.isTelehealth) }, onFailure: tellFailure,
    })
  })
  // The member's details are only needed if the visit is for them.
  watch(() => wizard.isForOther === false && wizard.own?.error, (error) => { if (error && !isExpected(error)) tellFailure() })

  // For failures that leave nothing to go on with, such as options or times that didn't load. A
  // failed booking calls `explainFailure` directly, to keep the dialog and its details.
  function tellFailure() {
    wizard.close()
    explainFailure()
  }
  function explainFailure() {
    commonUtils.genericInfoModal({
      heading: translate('We can’t process your request right now.'), image: images.smallAlertIcon, removeImgBg: true,
      paragraphs: [failure],
      crossMixpanelEvent: `${CANT_PROCESS} - Clicked X`,
      buttons: [{ id: 'acceptAction', class: 'orvia-btns__primary', text: translate('Got it'), mixPanelEvent: `${CANT_PROCESS} - Clicked Got it` }],
    })
  }

  /** `isOutside`: the patient isn't in one of the states that Velmont's video visits serve. */
  function openNotBestFit(isOutside = false) {
    // Kept in a variable because a button's handler reads the recommendations later, after it has
    // closed the wizard.
    const { protocol } = wizard
    // `goOn` offers these options as reasons for the visit, so they are withdrawn before the
    // message shows. After Cancel, which has no handler of its own, the dialog is back without
    // them.
    if (protocol) protocol.careOptions = undefined
    const cancel = { id: 'cancel', class: 'orvia-btns__secondary', text: translate('Cancel'), mixpanel: 'Clicked Cancel' }
    commonUtils.genericInfoModal(isOutside ? {
      icon: 'icon-location-building', hideClose: true, heading: translate('It looks like you are outside of DC, VA or MD.'),
      paragraphs: [translate('You may contact your insurance provider for other free or low cost virtual options or visit Amwell to start a visit with a virtual provider licensed in your current location.')],
      buttons: [{
        id: 'go-to-amwell', class: 'orvia-btns__primary', text: translate('Go to Amwell'), onClick() {
          openAddress(externalEndPoints.velmontAmwell, '_system')
          wizard.close()
        },
      }, cancel],
    } : {
      icon: 'icon-location-building', hideClose: true,
      heading: translate('Your selected urgent care might not be the best fit for you.'),
      paragraphs: [translate('We’re sorry, but based on your information, it looks like [[ name ]] is not the best fit for you. Here’s a list of Urgent Care location who might be a better fit.', { name: place.facilityName })],
      buttons: [{
        id: 'other-locations', class: 'orvia-btns__primary', text: translate('View other locations'),
        // Tracked before `onClick` closes the booking, so the event can name its step.
        mixpanel: 'Clicked View other providers', onClick() {
          wizard.close()
          // Later entries win. The filters of the old search come first, then what the wizard
          // knows about the patient: a search made for the member turns into one for someone else
          // if the visit is for someone else.
          void commonUtils.goToSpecialCare(mainMenuKeys.urgentCare, {
            // Leave out the searched name: it would only find this place again.
            ...decodeParams(listPageStateParams.providerData), search: undefined, ...wizard.toSearchFor(),
            // Without recommendations, all places show.
            recommendedFacilityIds: protocol?.recommended.length ? protocol.recommended : undefined,
          } as ProviderSearchQuery)
        },
      }, cancel],
    })
  }

  function goOn() {
    // Tracked before the step changes, so that the event belongs to the step whose button was
    // pressed. What the picker offered is added at step 2, where times are chosen.
    wizard.trackButton('Clicked Continue', wizard.step === 2 ? wizard.picker?.offered : undefined)
    if (wizard.step === 2) {
      // Incomplete details open for editing at once.
      if (!isComplete(wizard.patient)) wizard.edit()
      wizard.step = 3
      return
    }
    // Relies on a loaded protocol: `goOn` must not be called at step 1 before the care options are
    // there.
    wizard.choose({
      provider: { name: place.facilityName, phone: place.phone }, reasons: wizard.protocol!.careOptions, isUrgentCare: true,
      mixPanelParentEvent: '', helperText: translate('Timeslots are estimates only; there may be delays due to emergencies.'),
      title: 'Next Available Spots ([[timezoneAbbr]])',
      noTimes: translateMarkup('We\'re sorry, no spots are currently available online for this type of visit. To receive care,[[aTag]] please check another nearby [[company]] Urgent Care location.[[aTagEnd]]', { aTag: markup`<a href="" data-action="other-places">` }),
      // Unlike 'View other locations', this starts a fresh search: filters of the old one and
      // recommended places aren't carried over.
      followNoTimes() {
        wizard.track('Clicked Visit another nearby Velmont Health Urgent Care location')
        wizard.close()
        void commonUtils.goToSpecialCare(mainMenuKeys.urgentCare, wizard.toSearchFor())
      },
      onFailure: tellFailure,
    })
  }

  // Gives the patient's number, or `undefined` if registration returns none. The booking then goes
  // ahead without it.
  async function numberOf(payload: MemberRegistrationPayload, bookingForOthers: boolean) {
    const registered = await schedulingService.registerAppointmentMember({ payload, bookingForOthers }).catch((error: unknown) => {
      // If several patients match, urgent care finds the right one itself.
      if (refusalOf(error) === MultiMatchError) return { mrn: MULTI_MATCH_CANDIDATE, local_ids: [] }
      // Other refusals must go on to `booking`, whose outcomes explain them. Swallowed here, they
      // would let a booking start for a patient who isn't registered.
      throw error
    })
    return patientNumber(registered).mrn
  }

  // Needs a picker with a chosen time. Slot, patient and reason are read before sending, so the
  // request and the confirmation use the same values.
  function book() {
    const { appointmentContext, time: { UTCSlot: slot }, visitReasonCode, visitReasonText } = wizard.picker!.selection()
    const { isForOther, patient } = wizard.visitor()
    // The phone number is taken out because the booking sends it as `phone`. `visitor` therefore
    // reaches the confirmation without it.
    const { phone_number: phone = '', ...visitor } = visitorOf(patient)
    // What the patient wrote goes before the name of the chosen reason; an empty text counts as
    // nothing written.
    const visit_reason_text = appointmentContext || visitReasonText
    const practice_location = { name: place.facilityName, practice_name: place.facilityName, phone: place.phone }
    // The property is added in one case: the visit is for the member, and they changed their
    // details.
    wizard.track('Clicked Confirm', isForOther || wizard.unchanged ? undefined : { is_booking_for_others: false })

    return booking.send(async () => {
      const mrn = await numberOf({
        ...registrationOf(patient), facility_code: Orvia.rootScope.solv_registration_mrn, is_booking_for_self: !isForOther,
      }, isForOther)
      // `mrn` is spread in conditionally, so without a number the key is absent rather than
      // `undefined`. The explicit fields come after `visitor` and win over fields of the same
      // name.
      return wizard.bookVisit({
        ...visitor, phone, visit_reason_code: visitReasonCode, slot, appointment_type: appointmentTypes.urgentCare, visit_reason_text,
        facility_id: place.facilityCode, ...mrn && { mrn }, is_booking_for_someone_else: isForOther,
      })
    }, async ({ id, ...booked }) => {
      wizard.close()
      // Open the page first. Otherwise its section would replace the dialog's in analytics.
      if (!wizard.isGuest) await openPage(APPOINTMENTS.DETAIL, { appointmentId: id }).catch(() => {})
      // Prefers the slot and reason that the platform confirmed, and falls back on those that were
      // sent. It opens even if the appointment's page failed to, as that error is swallowed above.
      void openReserved({
        id, slot: booked.slot || slot, visit_reason_text: booked.visit_reason_text || visit_reason_text,
        appointment_type: appointmentTypes.urgentCare, appointment_for_self: !isForOther,
        member: `${visitor.first_name} ${visitor.last_name}`, visitor_data: visitor, practice_location,
      })
    }, { success: translate('Your appointment is booked.'), ...wizard.found(slot, patient) })
  }
  return vm
}
/**
 * Shares the function's name, so that one import serves as both the value and the type of what it
 * returns.
 */
export type scheduleUrgentCareAppointmentModalCtrl = ReturnType<typeof scheduleUrgentCareAppointmentModalCtrl>
