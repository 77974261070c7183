/*
 * Leads through a booking in three steps on one reactive object: questions about eligibility, a
 * time, the patient's details. The answers to the questions yield the visit reason code; `goOn`
 * then loads the times and the member's profile, `book` sends the chosen time, and `confirm` hands
 * in the details. A second dose brings its code along and starts at the times. The client's switch
 * is asked before the times, the booking and the details. Once `booked` is set the appointment
 * exists, so closing the dialog or failing to load the form leads to it.
 */
import { computed, getCurrentScope, reactive, watch } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { backBySteps } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { Loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { recordsOf } from '@/core/rest/recordsOf'
import { refusalOf } from '@/core/rest/refusals'
import { sending } from '@/core/sending/sending'
import { sameSession } from '@/core/storage/sameSession'
import { markup, translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { whileHere } from '@/core/whileHere'
import { bookingFailure, whenRefused } from '@/modules/find_care/scheduling/bookingWizard'
import { openSuccess } from '@/modules/find_care/scheduling/openBooked'
import { openCallTheOffice } from '@/modules/find_care/scheduling/openCallTheOffice'
import { emptyPatient, patientNumber, patientOfProfile, registrationOf, visitorOf } from '@/modules/find_care/scheduling/patient'
import type { Patient } from '@/modules/find_care/scheduling/patient'
import { isTaken, openTaken } from '@/modules/my_doctors/appointments/reschedule'
import { choicesOf } from '@/modules/my_doctors/pre_visit_appointment_sched_form/preVisitChoices'
import type { Choice } from '@/modules/my_doctors/pre_visit_appointment_sched_form/preVisitChoices'
import { SEARCH_SECTION } from '@/shared/book_appointment/searchSection'
import { isExpected } from '@/shared/commonUtils/errors/expectedStatuses'
import { protocolEngineCtrl } from '@/shared/protocol_engine/protocolEngineCtrl'
import type { ProtocolEngineCtrl } from '@/shared/protocol_engine/protocolEngineCtrl'
import type { AppointmentVisitor } from '@/shared/records/appointmentRecords'
import type { FreeTime } from '@/shared/records/appointmentSlot'
import type { StateOption } from '@/shared/records/choice'
import type { BookedDoses, CareOptions, MemberRegistrationResult } from '@/shared/records/schedulingRecords'
import { vaccineTimes } from './vaccineTimes'

export interface VaccineBookingExtraData {
  /**
   * Used for the booking when the chosen time names no physician of its own.
   */
  physicianId?: number | string
  physicianProfilePic?: string
  /** `showMultipleProvidersSlot`: any free provider gives the vaccine. */
  practiceLocation: { id?: number, name?: string, showMultipleProvidersSlot?: boolean }
  isBookingVaccineDose2?: boolean
  /** For a second dose, what is known of the first: "Moderna" or "Pfizer", its time and its patient. */
  vaccineType?: string
  firstApptSlot?: string
  /**
   * Its ethnicity and its first race prefill the details in the last step.
   */
  visitorData?: AppointmentVisitor | null
  /**
   * The visit reason code of a second dose. For a first dose the code is found from the answers to
   * the questions.
   */
  secondDoseApptReason?: string
}

const {
  APP_ROUTES: { APPOINTMENTS }, appointmentTypes, DROPDOWN_MENU_MAPPING: LISTS, errorMessageCatalog: { MultiMatchError },
  GENERAL_VELMONT_PHONE, images, settings: { FORBIDDEN_CODE }, templateUrls, TOASTS_TYPES,
} = OV_CONSTANTS

/** Books a COVID-19 vaccination: who may have it, a time, then the patient's details. */
export function covidVaccineScheduleModalCtrl(
  {
    accountsService, appointmentsService, appStorage, commonUtils, covidVaccineUtils, dynamicSettingsService, modalService,
    profileService, schedulingService,
  }: Services,
  { extraData, modalInstance }: { extraData: VaccineBookingExtraData, modalInstance: ModalInstance },
) {
  // A missing `isBookingVaccineDose2` counts as a first dose.
  const { isBookingVaccineDose2: isSecond, physicianId, physicianProfilePic, practiceLocation, visitorData } = extraData
  const dose = isSecond ? 2 : 1
  const visitReason = `Covid-19 Vaccine Dose ${dose}`
  const isGuest = appStorage.get('is_guest_session', false)
  // Kept because `chooseTime` runs after an await, when Vue has no current scope. Through it, what
  // is loaded there still ends with the dialog.
  const dialog = getCurrentScope()!
  const here = whileHere()
  const goTo = (state: string, params = {}, extras = {}) =>
    openPage(state, params, { wayBack: extras })

  // `vaccineTimes` gets the code through a function, as a first dose has none until the questions
  // are answered.
  const vm = reactive({
    place: practiceLocation.name, dose, step: isSecond ? 2 : 1,
    code: isSecond ? extraData.secondDoseApptReason : undefined,
    protocol: undefined as ProtocolEngineCtrl | undefined,
    times: vaccineTimes(extraData, (): string | undefined => vm.code, (isFullyBooked) => {
      // There is no time to choose from, so the dialog closes before the message opens.
      modalInstance.close()
      if (isFullyBooked) {
        tell('We’re fully booked', 'There are no appointments available at this time. Please select another date or location and try again. Additional appointments will also be made available weekly as vaccine supply is received.')
      } else commonUtils.openIDXoverCapacityModal()
    }),
    /** The member's own details. */
    own: undefined as Loading<{ id?: number, patient: Patient }> | undefined,
    patient: emptyPatient(), ethnicity: visitorData?.ethnicity, race: visitorData?.race?.[0],
    lists: undefined as { states: StateOption[], ethnicity: Choice[], race: Choice[] } | undefined,
    /** True while the app checks whether the client has switched off the next step. */
    isChecking: false,
    booking: sending(bookingFailure(() => translate('We are experiencing an unusually high volume of requests. Please try again later.')), { outcomes: whenRefused(refuse) }),
    /** The member has returned to the times while the booking still runs. */
    isLeft: false,
    /** The appointment, with the time that was sent: the member may have picked another time since. */
    booked: undefined as { id: number, time: FreeTime } | undefined,
    /** "Please hold" shows instead of the times, from the booking until the next step has loaded. */
    isHolding: computed((): boolean => vm.step === 2 && (!!vm.booked || (vm.booking.isSending && !vm.isLeft))),
    /** After a failed try members may leave without handing in their details: the appointment is booked. */
    mayGiveUp: false,
    registering: sending(() => translate('Your appointment is booked, but your details could not be saved.'), {
      mayRepeat: true, outcomes: whenRefused((error) => {
        // If several patients match, another try can't help and the member has to call. For other
        // refusals the practice asks for the details at the visit.
        if (refusalOf(error) === MultiMatchError) void openMultiMatch()
        else {
          modalInstance.close()
          tell('Your appointment is booked.', 'Your details could not be saved. The practice will ask for them at your visit.')
        }
        // Follows both branches, since the appointment is booked whether or not the details were
        // saved.
        void openAppointment()
      }),
    }),
    // `cancel` dismisses the dialog instead of closing it. If a time is already booked, the
    // handler on `result` further down then shows the appointment.
    goOn: () => whenOn(1, chooseTime), book, confirm, cancel: () => modalInstance.dismiss(),
  })

  // The dialog's own warning only covers what is on the screen. This one also covers the answers of the first step.
  askToLeave(() => !vm.booked && !!vm.protocol?.isBegun, modalInstance)

  const tell = (heading: string, text: string) => commonUtils.genericInfoModal({
    image: images.smallAlertIcon, removeImgBg: true, heading: translate(heading), paragraphs: [translate(text)],
    buttons: [{ id: 'acceptAction', class: 'orvia-btns__primary', text: translate('Got it') }],
  })
  function closeOverCapacity() {
    modalInstance.close()
    commonUtils.openIDXoverCapacityModal()
  }

  // If the check itself fails, the step counts as switched on, so the failure alone doesn't stop a
  // booking.
  const isOn = (step: number) => covidVaccineUtils.isCovidVaccineEnabled(`schedule_step_${step}`).catch(() => true)
  /** Runs `goOn` if the step is switched on, otherwise `giveUp`; neither if the dialog closes before the answer arrives. */
  async function whenOn(step: number, goOn: () => unknown, giveUp = commonUtils.openIDXoverCapacityModal) {
    // Ignores a further tap while the first one waits for its answer, which would otherwise run
    // the step twice.
    if (vm.isChecking) return
    vm.isChecking = true
    const mayGoOn = await here(isOn(step))
    // Reset before the step runs, so that the check doesn't count as running while the step does
    // its own work.
    vm.isChecking = false
    await (mayGoOn ? goOn() : giveUp())
  }

  // Eligibility

  async function onCareOptions(options: CareOptions) {
    const { covid_visit_reason_codes } = await dynamicSettingsService.memberDynamicSettings()
    // The options are nested two levels deep, and the codes sit in the innermost records. With the
    // codes A and B here and B among the client's codes for a first dose, the result is B. If
    // several fit, the first one counts.
    const codes = recordsOf(Object.values(options)).flatMap((ways) => recordsOf(Object.values(ways))).map(({ code }) => code)
    vm.code = codes.find((code) => covid_visit_reason_codes?.vaccine_one_code?.includes(code))
    // Without a code no times could be requested for the visit, so the booking ends here. This
    // also covers a client that has set no codes.
    if (!vm.code) openUnavailable()
  }
  function openUnavailable() {
    // Confirming the message leads to the dashboard. Dismissing it leaves the booking dialog as it
    // is, hence the empty handler.
    modalService.open({ templateUrl: templateUrls.vaccineUnavailableModal })
      .result.then(() => {
        modalInstance.close()
        void goTo('dashboard')
      }, () => {})
  }

  // A time

  function chooseTime() {
    // Runs again after a step back to the questions, and then loads both the times and the profile
    // anew.
    vm.step = 2
    vm.times.load()
    vm.own = dialog.run(() => loading(async () => {
      const profile = await profileService.getProfile()
      // The email comes from the stored user and not from the profile.
      const patient = patientOfProfile(profile, appStorage.get<{ email?: string }>('user_info', {}).email)
      const { address_1, city, email, first_name, last_name, state, zip } = patient
      // One empty field, such as the zip code, is enough to fail. The error reaches the watcher on
      // `vm.own` below, before a time can be sent with incomplete details.
      if (![address_1, city, email, first_name, last_name, state, zip].every(Boolean)) throw new Error('The profile lacks what a booking needs.')
      return { id: profile.id, patient }
    }))
  }
  // Copies the details, so that edits in the form don't change the loaded profile. A new load
  // replaces them.
  watch(() => vm.own?.data, (own) => { if (own) vm.patient = { ...own.patient } })
  watch(() => vm.own?.error, (error) => { if (error && !isExpected(error)) closeOverCapacity() })

  /** The error of the booking request itself, not of looking up the patient before it. */
  let refusal: unknown

  function book() {
    // The time is read once, before the first await. The member can pick another one while this
    // runs, and the request, `booked` and the details must agree on the same time. One must be
    // chosen before the call.
    const time = vm.times.time!
    const { department, facility_code, physician, session, session_start_time, slot_type, UTCSlot: slot } = time
    // Takes `can_receive_text` out of the visitor's data, so it isn't sent with the booking.
    const { can_receive_text: _, ...visitor_data } = visitorOf(vm.patient)
    /** The doses, if any are booked, else the patient's record: empty for a new patient. */
    const look = async () => await schedulingService.getUserEmpi({ facility_code }) ?? []
    // Tells whether a dose that the platform lists can come from this try. `bookedIn` reads it at
    // the moment of each look.
    let isSent = false
    /** The booked dose, if any. Before this booking is sent, it can only be an earlier one. */
    function bookedIn(known: BookedDoses) {
      // Compares just the dose being booked: a booked first dose doesn't stand in the way of a
      // second. If dose 3 is listed before the request goes out, `isEarlier` is true; if it is
      // found afterwards, it counts as the result of this booking.
      const found = isSecond ? known.dose_two : known.dose_one
      return found ? { id: found.id, isEarlier: !isSent, isPast: !!known.dose_one?.is_past } : undefined
    }
    // A new try brings "Please hold" back, even if the member had left an earlier one for the
    // times.
    vm.isLeft = false
    // The switch is asked outside of `send`. Whoever closes the dialog before the answer has
    // booked nothing and isn't held up.
    return whenOn(2, () => vm.booking.send(async () => {
      // One request serves two purposes: it lists doses that are already booked, or it identifies
      // the patient for the booking below.
      const known = await look()
      const earlier = bookedIn(known as BookedDoses)
      // Ends the sending as a success without a request, so the same dose isn't booked twice. The
      // handler then opens the earlier appointment.
      if (earlier) return earlier
      // Set before the request and not after it: if the answer gets lost, the appointment may
      // exist already and must count as this one.
      isSent = true
      const { id } = await schedulingService.bookVelmontAppointment({
        department, facility_code, session, session_start_time, slot_type, overbook_flag: 0, physician: physician ?? physicianId!,
        practice_location: practiceLocation.id!, member: vm.own!.data!.id, slot, visit_reason_code: vm.code!,
        visit_reason_text: visitReason, appointment_type: appointmentTypes.covid19Vaccines, visitor_data,
        ...patientNumber(known as MemberRegistrationResult),
      }).catch((error: unknown) => {
        // Remembers the error, so that `refuse` can tell a forbidden booking from a forbidden look
        // for the patient, which has the same status.
        refusal = error
        throw error
      })
      return { id, isEarlier: false, isPast: false }
    }, ({ id, isEarlier, isPast }) => isEarlier ? openBooked(id, isPast) : askForDetails({ id, time }), {
      // After a lost answer `found` looks for the dose. A hit after the request went out leads on
      // to the details; without a hit the member can try again.
      success: ({ isEarlier }) => translate(isEarlier ? 'You already have an appointment for this dose.' : 'Your appointment is booked.'),
      entry: slot, found: async () => bookedIn(await look() as BookedDoses),
    }))
  }

  function refuse(error: ApiError) {
    // A time that somebody else took is the one refusal that keeps the dialog open: the member
    // returns to the times to choose another.
    if (isTaken(error)) {
      vm.times.chooseAgain()
      openTaken()
    } else if (refusalOf(error) === MultiMatchError) void openMultiMatch()
    else if (error === refusal && error.status === FORBIDDEN_CODE) {
      // Reached when the booking request itself was forbidden, which means that no place is left.
      // The same status from the look before it ends in `closeOverCapacity`.
      modalInstance.close()
      tell('Sorry, all locations in your state are fully booked', 'We\'ll email you when additional appointment slots become available. Vaccine supply is limited so we appreciate your patience.')
      void goTo('dashboard')
    } else closeOverCapacity()
  }
  function openBooked(appointmentId: number, isPast: boolean) {
    modalInstance.close()
    const open = (selectedTab: number) => goTo(APPOINTMENTS.DETAIL, { appointmentId }, { selectedTab })
    const heading = translate('You already have an appointment for this dose.')
    if (isPast) {
      // A past appointment needs no choice, so a notification is enough and its details open at
      // once, with the tab of past appointments as the way back.
      Orvia.rootScope.notification.next({ type: TOASTS_TYPES.alert, icon: 'icon-caution', heading })
      return open(1)
    }
    commonUtils.genericInfoModal({
      image: images.calendar_img, heading,
      buttons: [
        { id: 'view-appointment', class: 'orvia-btns__primary', text: translate('View appointment details'), onClick: () => open(0) },
        { id: 'close', class: 'orvia-btns__secondary', text: translate('Go to main menu'), onClick: () => goTo('dashboard') },
      ],
    })
  }

  const openAppointment = () => leaveFor(APPOINTMENTS.DETAIL, { appointmentId: vm.booked!.id })
  function finish() {
    // Needs `booked`, so it may run only once the appointment exists. It is reached after the
    // details were saved, when the lists for the form can't be loaded, and when the member
    // dismisses the dialog.
    const { id, time: { UTCSlot: slot } } = vm.booked!
    modalInstance.close()
    if (isGuest) commonUtils.updateMixpanelText('Find Care', SEARCH_SECTION)
    openSuccess({
      id, slot, appointment_type: appointmentTypes.covid19Vaccines,
      visit_reason_text: visitReason, practice_location: { practice_name: practiceLocation.name },
    }, isGuest ? 'Book an Appointment - ' : 'Providers - Book An Appointment - ')
    // Opens the appointment's page along with the success message, so that members find it there
    // afterwards.
    void openAppointment()
  }
  // Members who close the dialog without giving their details still read that their appointment is booked.
  const isSameSession = sameSession()
  // A dismissal arrives as a rejection. If another session has begun since the dialog opened,
  // nothing is shown, as the appointment belongs to the earlier one.
  modalInstance.result.catch(() => { if (vm.booked && isSameSession()) finish() })

  async function askForDetails(booked: { id: number, time: FreeTime }) {
    // Stored before the lists are requested. From here on "Please hold" shows, "Back" is blocked
    // and a dismissal leads to the appointment, even if the lists take long.
    vm.booked = booked
    try {
      const [states, options] = await here(Promise.all([accountsService.getStateOptions(), appointmentsService.getMenuOptions(LISTS.FEATURE_ID)]))
      vm.lists = { states, ethnicity: choicesOf(options, LISTS.ETHNICITY_OPTIONS), race: choicesOf(options, LISTS.RACE_OPTIONS) }
      // Set after the lists have arrived, because the form needs them for its choices.
      vm.step = 3
    } catch {
      // Without the lists the details can't be asked for, but the appointment stands, so the
      // dialog ends as a success.
      finish()
    }
  }

  async function confirm() {
    // Takes the facility from the booked time, since `vm.times` may hold another pick by now.
    const { id, time: { facility_code } } = vm.booked!
    // The platform gets the race as a list. Without a choice it is undefined and not an empty
    // list.
    const payload = { ...registrationOf(vm.patient), facility_code, ethnicity: vm.ethnicity, race: vm.race ? [vm.race] : undefined }
    await vm.registering.send(async () => {
      // Asked inside `send`, so the button counts as sending meanwhile. If the step is switched
      // off, nothing is registered, the overload message opens and this dialog stays.
      const mayGoOn = await isOn(3)
      if (mayGoOn) await schedulingService.registerAppointmentMember({ payload, appointment_id: id })
      return mayGoOn
    }, (isDone) => isDone ? finish() : commonUtils.openIDXoverCapacityModal())
    // `send` doesn't reject when the request fails, so this line is reached after a failure too,
    // and members can then leave without handing in their details.
    vm.mayGiveUp = true
  }

  /** If several patients match, the member has to call. */
  async function openMultiMatch() {
    modalInstance.close()
    // Not wrapped in `here`: the dialog is already closed at this point, and the message still has
    // to open.
    const { contact_information: phones } = await dynamicSettingsService.clientFeatures()
    // Patients from DC get the number for DC, those from other states the one for Maryland. If
    // that one is missing or empty, the general number is used.
    const phone = (vm.patient.state === 'DC' ? phones?.phone_dc : phones?.phone_md) || GENERAL_VELMONT_PHONE
    openCallTheOffice(phone, translateMarkup(
      'There was an issue identifying your patient record in our system. We apologize for the inconvenience. Please call [[supportPhoneNumber]] and we’ll assist you with scheduling your vaccination as quickly as possible.',
      { supportPhoneNumber: markup`<a id="support-phone-number" href="tel:${phone}">${commonUtils.formatPhoneNumberWithDashes(phone)}</a>` },
    ), physicianProfilePic, { id: 'get-support', text: translate('Call to book') })
  }

  // "Back" leads from the times to the questions, but not once a time is booked.
  backBySteps(() => !!isSecond || vm.step !== 2 || vm.isHolding, () => { if (!vm.isChecking && !vm.booking.isSending) vm.step = 1 }, modalInstance)
  // `immediate` also reports the step the dialog opens with, which is step 2 for a second dose.
  watch(() => vm.step, (step) => { commonUtils.updateMixpanelText('COVID-19 Vaccines', `Step ${step} of 3 of Booking`) }, { immediate: true })
  // For a second dose the dialog starts with the times. If booking is switched off, it closes.
  if (isSecond) void whenOn(1, chooseTime, closeOverCapacity)
  else {
    // Just a first dose has a protocol, so `vm.protocol` stays undefined for a second one and the
    // warning about unsaved answers doesn't apply there.
    vm.protocol = protocolEngineCtrl({
      providerId: physicianId, placeId: practiceLocation.id, mixPanelParentText: '', closeModal: modalInstance.close,
      // `onCareOptions` is asynchronous and the callback returns nothing, so its failure has to be
      // caught here. Otherwise the member would be left at the questions without a message.
      onCareOptions: (options) => { onCareOptions(options).catch(closeOverCapacity) }, onNotFit: openUnavailable, onFailure: closeOverCapacity,
    })
  }
  return vm
}
export type covidVaccineScheduleModalCtrl = ReturnType<typeof covidVaccineScheduleModalCtrl>
