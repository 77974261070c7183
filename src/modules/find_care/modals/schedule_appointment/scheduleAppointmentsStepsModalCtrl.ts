/*
 * Runs a booking with one provider in three steps: patient, place and questions first, then a
 * time, then the confirmation. The shared wizard holds the step, the patient and the answers,
 * while this controller loads the provider, feeds the wizard and handles its results. A watcher
 * asks the questions anew when patient, place or provider changes, goOn moves forward, and book
 * registers the patient before booking the visit. Where booking online isn't possible, the member
 * is led to a call or to other providers. Most helpers assume that the provider has loaded.
 */
import { reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { noteInAddress } from '@/core/noteInAddress'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { refusalOf } from '@/core/rest/refusals'
import { router } from '@/core/router'
import { sending } from '@/core/sending/sending'
import { toDay } from '@/core/texts/days'
import { isCalled } from '@/core/texts/isCalled'
import { markup, translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { decodeParams, encodeParams, readWayBack } from '@/core/wayBack'
import { bookingFailure, bookingWizard, whenRefused } from '@/modules/find_care/scheduling/bookingWizard'
import type { BookingUserData } from '@/modules/find_care/scheduling/bookingWizard'
import { openSuccess } from '@/modules/find_care/scheduling/openBooked'
import { openCallTheOffice } from '@/modules/find_care/scheduling/openCallTheOffice'
import { patientNumber, registrationOf, visitorOf } from '@/modules/find_care/scheduling/patient'
import { isTaken, openTaken } from '@/modules/my_doctors/appointments/reschedule'
import { providerName } from '@/modules/my_doctors/doctor_profile/profileRecords'
import { specialitiesOf } from '@/modules/my_doctors/find_a_doctor/careResult'
import type { BookingPlace } from '@/shared/book_appointment/bookAppointmentCtrl'
import { practicePhone, shownPracticePhone } from '@/shared/book_appointment/practicePhone'
import { SEARCH_SECTION } from '@/shared/book_appointment/searchSection'
import type { ProviderSearchQuery } from '@/shared/commonUtils/care/providerSearchQuery'
import { placeLines } from '@/shared/records/placeLines'
import type { CareOptions } from '@/shared/records/schedulingRecords'

/**
 * The profile is looked up by npi if useNpi is set and by id otherwise, so the matching one of the
 * two has to be there.
 */
export interface BookingProviderData {
  id?: number | string
  npi?: string
  /** The provider-search service knows providers by `npi` alone. */
  useNpi?: boolean
  isAdultVaccine?: boolean
  /** A timestamp. */
  nextAvailableAppointment?: string | null
}
interface Inputs {
  providerData: BookingProviderData
  /**
   * Has the same shape as the answer that is written back to the address at the end of the
   * controller.
   */
  userData?: BookingUserData
  /**
   * Put in front of event names without a separator, so it has to bring its own, as in "Find Care
   * - ".
   */
  mixPanelEvent?: string
  modalInstance: ModalInstance
}
/**
 * A missing can_book_appointment counts like false: choosing such a place leads to a call.
 */
interface Place extends BookingPlace { can_book_appointment?: boolean, lines: string[] }

const {
  APP_ROUTES: { APPOINTMENTS }, APPOINTMENT_MODALITY, appointmentTypes, errorMessageCatalog: { MultiMatchError }, ISO_DATE_FORMAT,
  mainMenuKeys, SOMEONE_ELSE,
} = OV_CONSTANTS
/** Misspelled on purpose: the reports know it like this. */
const SECTION_OF_STEPS = 'Search Results or Care Povider Profile'

/** Books a visit with one provider. */
export function scheduleAppointmentsStepsModalCtrl(
  { appStorage, commonUtils, doctorsService, mixPanelService, profileService, schedulingService }: Services,
  { mixPanelEvent = '', modalInstance, providerData, userData = {} }: Inputs,
) {
  const failure = bookingFailure(() => translateMarkup('An error occurred while loading data. Please contact us at [[email]].'))
  // The outcomes refer to the wizard, which is created further down and itself needs this object.
  // That works because they run after a booking was sent, when both exist.
  const booking = sending(failure, {
    outcomes: whenRefused((error) => {
      if (isTaken(error)) {
        // A result from takenByOwnTry becomes the outcome at once. The chosen time is then kept
        // and the dialog about a taken time doesn't open.
        const doubt = wizard.takenByOwnTry()
        if (doubt) return doubt
        wizard.chooseAgain()
        openTaken(() => {
          // goOn depends on the step: left at 2 it would move on to the confirmation, while from 1
          // it calls wizard.choose again.
          wizard.step = 1
          goOn()
        })
      } else if (refusalOf(error) === MultiMatchError) {
        // This booking can't be finished online, so the wizard closes before the message with the
        // office's number opens.
        wizard.close()
        openMultiMatch()
      } else return failure()
    }),
  })
  // The search that led here is taken from the current address, or else from the way back.
  const wizard = bookingWizard({
    booking, modalInstance, userData, searched: router.globals.params.providerData ?? readWayBack().params?.providerData,
    report(event, step, properties) {
      const { mixpanelPageName: page, mixpanelSectionName: section = '' } = Orvia.rootScope
      const name = `Book An Appointment - Step ${step} of 3 - ${event}`
      // Bookings from the search pages of Find Care are reported under one fixed section and
      // without the caller's prefix. Elsewhere the prefix comes first: "Providers - " in step 2
      // gives "Providers - Book An Appointment - Step 2 of 3 - Clicked Continue".
      if (page === 'Find Care' && ['Search Results', SEARCH_SECTION].includes(section)) {
        mixPanelService.trackEvent(name, properties, false, undefined, SECTION_OF_STEPS)
      } else mixPanelService.trackEvent(mixPanelEvent + name, properties)
    },
  })
  // Serves twice: as a choice in the dialog about who the visit is for, and as the visitor in a
  // search for other providers.
  const other = { id: SOMEONE_ELSE, display_text: translate('Someone else') }
  const vm = reactive({
    wizard, choosePlace, goOn, book,
    place: undefined as Place | undefined,
    provider: loading(async () => {
      const { npi, useNpi } = providerData
      // The is_npi flag has to agree with the key that is passed, so both follow from useNpi.
      const profile = await doctorsService.doctorProfile((useNpi ? npi : providerData.id)!, { is_npi: !!useNpi, ignore_error: true })
      const places = recordsOf(profile.practice_locations).map(({ address, can_book_appointment, practice, practice_location_id: id, practice_phone }): Place => ({
        id, name: practice || address?.practice_location_name, lines: placeLines(address ?? {}), phone: address?.phone,
        practicePhone: practice_phone, can_book_appointment,
      }))
      // A sole place needs no choice. With several, the questions wait until the member has picked
      // one.
      if (places.length === 1) vm.place = places[0]
      return { ...profile, places, name: providerName(profile.user) }
    }),
  })

  // Reads the loaded profile afresh at each call and throws if there is none yet.
  const person = () => {
    const { id, name, npi, specialities, user } = vm.provider.data!
    return { id, npi, speciality: specialitiesOf({ specialities }).speciality, name, profileImage: user.profile_pic, phone: user.phone }
  }
  const phoneOf = (place?: Place) => practicePhone(place, vm.provider.data!.places, person().phone)
  const shownPhone = (phone: string, place?: Place) => shownPracticePhone(phone, { place, places: vm.provider.data!.places, provider: person() })
  // The phone number falls back to phoneOf(place) when it is left out or undefined, but not when
  // it is empty text.
  const callInstead = (variant: 'practice' | 'physician', place?: Place, phone = phoneOf(place), step = '') => {
    const { name, npi, profileImage, speciality } = person()
    return commonUtils.openCallToScheduleModal(
      { name, npi, speciality, profileImage: profileImage ?? undefined }, 'modalityPhoneCall', variant, phone,
      `${mixPanelEvent}Book An Appointment - ${step}`, (number) => shownPhone(number, place))
  }

  /** Chooses a place. If it can only be booked by phone, asks the member to call instead. */
  function choosePlace(id: number) {
    // The id has to belong to one of the loaded places, as the result is used without a check.
    const place = vm.provider.data!.places.find((one) => one.id === id)!
    wizard.track('Selected Practice Location', { value: place.name })
    if (!place.can_book_appointment) {
      vm.place = undefined
      // Empty text becomes undefined here, so that the default number of callInstead takes over.
      callInstead('practice', place, place.practicePhone || undefined, `Step ${wizard.step} - `)
    } else vm.place = place
  }

  // Brings the date into one format for the questions and the address, and gives undefined if no
  // date can be read.
  const knownDob = () => toDay(wizard.knownDob)?.format(ISO_DATE_FORMAT)
  // Another patient or place starts the questions anew.
  watch(() => [wizard.isForOther, wizard.isEmergency, vm.place?.id, !!vm.provider.data], ([isForOther], [before]) => {
    // The date of birth stays while the patient is the same.
    if (isForOther === before) wizard.knownDob = wizard.protocol?.dateOfBirth ?? wizard.knownDob
    // An emergency clears the chosen place. A sole place stays, as it was filled in when the
    // profile loaded and not by a choice.
    if (wizard.isEmergency && vm.provider.data?.places.length !== 1) vm.place = undefined
    // Passes undefined, so no questions, until four things are settled: the emergency is
    // explicitly denied, the patient is known, a place is chosen and the provider has loaded. An
    // emergency question without an answer isn't enough, hence the comparison with false.
    wizard.ask(wizard.isEmergency !== false || wizard.isForOther === undefined || !vm.place || !vm.provider.data ? undefined : {
      providerId: person().id, placeId: vm.place.id, isAdultVaccine: providerData.isAdultVaccine, dateOfBirth: knownDob(),
      mixPanelParentText: `Book An Appointment - Step ${wizard.step} of 3 - `, closeModal: wizard.close,
      trackChoice: (choice) => wizard.track(`${choice as string} Selected`), onCareOptions, onNotFit: openNotBestFit,
      onFailure() {
        wizard.close()
        commonUtils.openIDXoverCapacityModal()
      },
    })
  })

  function onCareOptions(options: CareOptions) {
    // The ways of visiting are the inner keys. Options such as { a: { "Phone Call": 1 }, b: {
    // "Video": 1 } } give "Phone Call" and "Video", so the booking simply goes on.
    const ways = Object.values(options).flatMap((one) => Object.keys(one))
    // Has to come before the next check, because every() is true for an empty list and would
    // suggest a call.
    if (!ways.length) return openNotBestFit()
    if (ways.every((way) => isCalled(way, 'Phone Call'))) {
      wizard.close()
      callInstead('physician', vm.place)
    }
  }

  function openNotBestFit() {
    // Cancelling the dialog leaves the booking open, so the care options are removed to keep them
    // from being used for it.
    if (wizard.protocol) wizard.protocol.careOptions = undefined
    const { name, profileImage } = person()
    commonUtils.genericInfoModal({
      image: profileImage ?? undefined, icon: 'icon-people-useroutline',
      heading: translate('Your selected provider might not be the best fit for you.'),
      paragraphs: [translate('We’re sorry, but based on your information, it looks like [[ name ]] is not the best fit for you. Here’s a list of providers who might be a better fit.', { name })],
      buttons: [{
        id: 'other-providers', class: 'orvia-btns__primary', text: translate('View other providers'),
        onClick() {
          wizard.close()
          // The date given in the questions wins over the one known before, and that over the
          // patient's record. Without a date the search gets no age.
          const birth = wizard.protocol?.dateOfBirth ?? wizard.knownDob ?? wizard.patient.dob
          // The order of the spreads matters: the wizard's values replace those of the earlier
          // search, and the fields after them replace both.
          void commonUtils.goToSpecialCare(mainMenuKeys.primaryCare, {
            // Leave out the searched name: it would only find this provider again.
            ...decodeParams(router.globals.params.providerData), ...wizard.toSearchFor(), search: undefined,
            patientAge: birth ? commonUtils.getAgeFromDob(birth) : undefined,
            visit_for: wizard.isForOther ? { userData: other, dateOfBirth: birth } : undefined,
          } as ProviderSearchQuery)
        },
      }, { id: 'cancel', class: 'orvia-btns__secondary', text: translate('Cancel') }],
    })
  }

  // Moves from step 2 to the confirmation, and otherwise hands the answers to wizard.choose. That
  // path needs a finished protocol and a loaded provider.
  function goOn() {
    wizard.trackButton('Clicked Continue', wizard.step === 2 ? wizard.picker?.offered : undefined)
    if (wizard.step === 2) {
      wizard.step = 3
      return
    }
    const { id: providerId, ...provider } = person()
    // Spreading a false or missing isAdultVaccine adds nothing, so noTimes and followNoTimes exist
    // for vaccine bookings alone. Other bookings leave the case without times to the wizard.
    wizard.choose({
      providerId, provider, place: vm.place, places: vm.provider.data!.places, reasons: wizard.protocol!.careOptions,
      nextAvailableAppointment: providerData.nextAvailableAppointment, mixPanelParentEvent: 'Book An Appointment - Step 2 of 3 - ',
      title: 'Next Available Appointments ([[timezoneAbbr]])',
      asksForContext: true, ...providerData.isAdultVaccine && {
        noTimes: translateMarkup('All COVID-19 testing appointments at this location are currently booked. Please try another [[aTag]]COVID-19 testing location[[aTagEnd]] or check back tomorrow for additional availability.', { aTag: markup`<a href="" data-action="other-places">` }),
        // Leaves this booking before the search for other places opens, and passes on what the
        // wizard gives for a search.
        followNoTimes() {
          wizard.close()
          void commonUtils.goToSpecialCare(mainMenuKeys.adultVaccine, wizard.toSearchFor())
        },
      },
    })
  }

  // Sends the booking. Time, reason, patient and provider are read once at the start, so the
  // requests and the success dialog agree on them even if the view changes meanwhile. A picker
  // with a selection is required.
  function book() {
    const { appointmentContext, isInPerson, time, visitReasonCode, visitReasonText } = wizard.picker!.selection()
    const { isForOther, patient } = wizard.visitor()
    // The time's UTCSlot is what goes out as the slot of the visit.
    const { department, facility_code, session, session_start_time, slot_type, UTCSlot: slot } = time
    const { id: physician, name: full_name, npi: physician_npi, profileImage: profile_pic } = person()
    const visitor_data = visitorOf(patient)
    wizard.track('Clicked Confirm', { physician_npi, is_booking_for_others: isForOther })

    return booking.send(async () => {
      // Registration has to come first, as its answer supplies the patient number for the booking
      // below. If it fails, no visit is booked.
      const registered = await schedulingService.registerAppointmentMember({
        payload: {
          ...registrationOf(patient), facility_code, appointment_type: appointmentTypes.primaryCare, is_booking_for_self: !isForOther,
        },
        bookingForOthers: isForOther,
      })
      // A visit for somebody else is sent without a member and flagged as unregistered. The
      // profile is therefore requested just for the member's own visits.
      return wizard.bookVisit({
        department, facility_code, session, session_start_time, slot_type, overbook_flag: 0,
        physician, practice_location: vm.place!.id!, appointment_context: appointmentContext,
        member: isForOther ? undefined : (await profileService.getProfile()).id,
        appointment_modality: isInPerson ? APPOINTMENT_MODALITY.IN_PERSON : APPOINTMENT_MODALITY.VIRTUAL,
        slot, visit_reason_code: visitReasonCode, visit_reason_text: visitReasonText,
        appointment_type: appointmentTypes.primaryCare, visitor_data, ...patientNumber(registered),
        is_booking_for_unregistered_member: isForOther,
      })
    }, ({ id, ...booked }) => {
      const { first_name, last_name, middle_name } = patient
      if (wizard.isGuest) commonUtils.updateMixpanelText('Find Care', 'Search Results or Care Provider Profile')
      // The slot and reason from the server's answer win, and the chosen ones fill in where it has
      // none. Missing parts of the name are filtered out, so that no double spaces appear.
      openSuccess({
        id, slot: booked.slot || slot, visit_reason_text: booked.visit_reason_text || visitReasonText,
        appointment_type: appointmentTypes.primaryCare, appointment_for_self: !isForOther,
        member: [first_name, middle_name, last_name].filter(Boolean).join(' '), visitor_data,
        physician: { id: physician, user: { full_name, profile_pic } },
      }, wizard.isGuest ? 'Book an Appointment - ' : 'Providers - Book An Appointment - ')
      wizard.close()
      // Guests stay where they are, while members go on to the new appointment.
      if (!wizard.isGuest) void openPage(APPOINTMENTS.DETAIL, { appointmentId: id })
    }, { success: translate('Your appointment is booked.'), ...wizard.found(slot, patient, physician) })
  }

  function openMultiMatch() {
    const phone = phoneOf(vm.place)
    const { name = '', profileImage } = person()
    // The text already says "Dr.".
    const providerName = name.replace(/^Dr\.? /, '')
    // The link dials the plain number, while the text shows it as shownPhone presents it. Without
    // a number the text just names the office.
    openCallTheOffice(phone, phone ? translateMarkup('We’re sorry! There was an issue identifying your patient record in our system. We apologize for the inconvenience. Please contact Dr. [[providerName]]’s office at [[aTag]][[phoneNumber]][[aTagEnd]] and we\'ll assist you with scheduling your appointment as quickly as possible.', {
      providerName, phoneNumber: shownPhone(phone, vm.place), aTag: markup`<a href="tel:${phone}">`,
    }) : translateMarkup('We’re sorry! There was an issue identifying your patient record in our system. We apologize for the inconvenience. Please contact Dr. [[providerName]]’s office to schedule your appointment.', { providerName }), profileImage)
  }

  // The questions depend on the patient's age, so ask for the date of birth before they show.
  if (wizard.isForOther && !wizard.knownDob) {
    // The empty default lets the names be missing, in which case the choice reads "Myself".
    const { first_name, last_name, uuid = '' } = appStorage.get<Record<string, string>>('user_info', {})
    const self = { id: uuid, display_text: [first_name, last_name].filter(Boolean).join(' ') || translate('Myself') }
    // Preselect the likely answer: guests mostly book for themselves, members have already chosen "Someone else".
    commonUtils.openVisitForModal(
      [self, other], { userData: wizard.isGuest ? self : other }, `${mixPanelEvent}Book An Appointment - `, 'static',
    ).result.then(({ dateOfBirth, userData: chosen }) => {
      // A member who picks themselves turns this into a booking of their own, which the watcher
      // notices. For a guest who does the same, the booking stays one for another person and the
      // date of birth is kept.
      if (chosen?.id === uuid && !wizard.isGuest) wizard.isForOther = false
      else wizard.knownDob = dateOfBirth
      // Keep the answer in the address, so that another booking from here doesn't ask again.
      const known: BookingUserData = { selectedUserId: chosen?.id, selectedUserName: chosen?.display_text, dateOfBirth: knownDob() }
      void noteInAddress({ userData: encodeParams(known) })
    }, () => {})
  }
  return vm
}
export type scheduleAppointmentsStepsModalCtrl = ReturnType<typeof scheduleAppointmentsStepsModalCtrl>
