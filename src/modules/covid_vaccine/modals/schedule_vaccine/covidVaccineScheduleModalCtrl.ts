import { computed, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import { router } from '@/core/router'
import { markup, translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { openSuccess } from '@/modules/find_care/scheduling/openBooked'
import { openCallTheOffice } from '@/modules/find_care/scheduling/openCallTheOffice'
import { emptyPatient, patientNumber, patientOfProfile, registrationOf, visitorOf } from '@/modules/find_care/scheduling/patient'
import type { BookedDoses, CareOptions, MemberRegistrationResult } from '@/modules/find_care/schedulingRecords'
import type { StateOption } from '@/modules/login/accountsService'
import type { AppointmentVisitor } from '@/modules/my_doctors/appointments/appointmentRecords'
import { failureOf } from '@/modules/my_doctors/appointments/changeAppointment'
import { isTaken } from '@/modules/my_doctors/appointments/reschedule'
import { choicesOf } from '@/modules/my_doctors/pre_visit_appointment_sched_form/preVisitChoices'
import type { Choice } from '@/modules/my_doctors/pre_visit_appointment_sched_form/preVisitChoices'
import { fullTime } from '@/shared/book_appointment/slots'
import { useForm } from '@/shared/forms/useForm'
import type { ModalInstance } from '@/shared/modal/modalService'
import { protocolEngineCtrl } from '@/shared/protocol_engine/protocolEngineCtrl'
import type { ProtocolEngineCtrl } from '@/shared/protocol_engine/protocolEngineCtrl'
import { vaccineTimes } from './vaccineTimes'

export interface VaccineBookingExtraData {
  physicianId?: number | string
  physicianProfilePic?: string
  /** With several providers, whoever is free gives the vaccine. */
  practiceLocation: { id?: number, name?: string, showMultipleProvidersSlot?: boolean }
  isBookingVaccineDose2?: boolean
  /** Of the first dose: "Moderna" or "Pfizer", its time and its patient. */
  vaccineType?: string
  firstApptSlot?: string
  visitorData?: AppointmentVisitor
  secondDoseApptReason?: string
}

const {
  APP_ROUTES: { APPOINTMENTS }, appointmentTypes, DROPDOWN_MENU_MAPPING: LISTS, errorMessageCatalog: { MultiMatchError }, images,
  settings: { FORBIDDEN_CODE }, templateUrls,
} = OV_CONSTANTS

/** Books a vaccination against COVID-19: who may have it, a time, and then the patient's details. */
export function covidVaccineScheduleModalCtrl(
  {
    accountsService, appointmentsService, appStorage, commonUtils, covidVaccineUtils, dynamicSettingsService, modalService,
    profileService, schedulingService,
  }: Services,
  { extraData, modalInstance }: { extraData: VaccineBookingExtraData, modalInstance: ModalInstance<void> },
) {
  const { isBookingVaccineDose2: isSecond, physicianId, physicianProfilePic, practiceLocation, visitorData } = extraData
  const dose = isSecond ? 2 : 1
  const visitReason = `Covid-19 Vaccine Dose ${dose}`
  const goTo = (state: string, params = {}, extras = {}) =>
    commonUtils.goToState(state, params, router.globals.current.name, router.globals.params, extras)

  const vm = reactive({
    form: useForm(), place: practiceLocation.name, dose, step: isSecond ? 2 : 1,
    code: isSecond ? extraData.secondDoseApptReason : undefined,
    protocol: undefined as ProtocolEngineCtrl | undefined,
    times: vaccineTimes(extraData, (): string | undefined => vm.code, (isFullyBooked) => {
      modalInstance.close()
      if (isFullyBooked) {
        tell('We’re fully booked', 'There are no appointments available at this time. Please select another date or location and try again. Additional appointments will also be made available weekly as vaccine supply is received.')
      } else commonUtils.openIDXoverCapacityModal()
    }),
    patient: emptyPatient(), ethnicity: visitorData?.ethnicity, race: visitorData?.race?.[0],
    lists: undefined as { states: StateOption[], ethnicity: Choice[], race: Choice[] } | undefined,
    isBooking: false,
    /** The member looks at the times again while the booking runs. */
    isLeft: false,
    heading: computed((): string => vm.times.time ? fullTime(vm.times.time) : ''),
    goOn, book, confirm, cancel: () => modalInstance.dismiss(),
  })

  const tell = (heading: string, text: string) => commonUtils.genericInfoModal({
    image: images.smallAlertIcon, removeImgBg: true, heading: translate(heading), paragraphs: [translate(text)],
    buttons: [{ id: 'acceptAction', class: 'orvia-btns__primary', text: translate('Got it') }],
  })
  function closeOverCapacity() {
    modalInstance.close()
    commonUtils.openIDXoverCapacityModal()
  }

  /** The client can switch off each step. */
  async function isOn(step: number) {
    const isEnabled = await covidVaccineUtils.isCovidVaccineEnabled(`schedule_step_${step}`).catch(() => true)
    if (!isEnabled) commonUtils.openIDXoverCapacityModal()
    return isEnabled
  }

  // Who may have it

  async function onCareOptions(options: CareOptions) {
    const { covid_visit_reason_codes } = await dynamicSettingsService.memberDynamicSettings()
    const codes = Object.values(options).flatMap((ways) => Object.values(ways)).map(({ code }) => code)
    vm.code = codes.find((code) => covid_visit_reason_codes?.vaccine_one_code?.includes(code))
    if (!vm.code) openUnavailable()
  }
  function openUnavailable() {
    modalService.open({ templateUrl: templateUrls.vaccineUnavailableModal, size: 'SIZE_414', windowClass: 'animate-bottom' })
      .result.then(() => {
        modalInstance.close()
        void goTo('dashboard')
      }, () => {})
  }
  async function goOn() {
    if (await isOn(1)) chooseTime()
  }

  // A time

  let member: Promise<number | undefined>
  function chooseTime() {
    vm.step = 2
    void vm.times.load()
    member = loadPatient().catch(() => {
      closeOverCapacity()
      // No booking goes on from here.
      return new Promise<never>(() => {})
    })
  }
  async function loadPatient() {
    const profile = await profileService.getProfile()
    vm.patient = patientOfProfile(profile, appStorage.get<{ email?: string }>('user_info', {}).email)
    const { address_1, city, email, first_name, last_name, state, zip } = vm.patient
    if (![address_1, city, email, first_name, last_name, state, zip].every(Boolean)) throw new Error('The profile lacks what a booking needs.')
    return profile.id
  }

  async function book() {
    vm.isBooking = true
    vm.isLeft = false
    try {
      if (await isOn(2)) await bookTime()
    } finally {
      vm.isBooking = false
    }
  }
  async function bookTime() {
    const { department, facility_code, physician, session, session_start_time, slot_type, UTCSlot } = vm.times.time!
    let known: MemberRegistrationResult | BookedDoses
    const memberId = await member
    try {
      known = await schedulingService.getUserEmpi({ facility_code })
    } catch (error) {
      return refuse(error)
    }
    const { dose_one, dose_two } = known as BookedDoses
    const booked = isSecond ? dose_two : dose_one
    if (booked) return openBooked(booked.id, !!dose_one?.is_past)

    try {
      const { can_receive_text: _, ...visitor_data } = visitorOf(vm.patient)
      const { id } = await schedulingService.bookVelmontAppointment({
        department, facility_code, session, session_start_time, slot_type, overbook_flag: 0, physician: physician ?? physicianId!,
        practice_location: practiceLocation.id!, member: memberId, slot: UTCSlot, visit_reason_code: vm.code!,
        visit_reason_text: visitReason, appointment_type: appointmentTypes.covid19Vaccines, visitor_data,
        ...patientNumber(known as MemberRegistrationResult),
      })
      await askForDetails(id)
    } catch (error) {
      if (isTaken(error)) openTaken()
      else if ((error as ApiError).status === FORBIDDEN_CODE) {
        modalInstance.close()
        tell('Sorry, all locations in your state are fully booked', 'We\'ll email you when additional appointment slots become available. Vaccine supply is limited so we appreciate your patience.')
        void goTo('dashboard')
      } else closeOverCapacity()
    }
  }

  function openTaken() {
    commonUtils.openAppointmentNoLongerAvailableModal({
      heading: translate('Appointment no longer available.'), mixPanelParentEvent: 'Appointment no longer available',
      paragraphs: [translate('We’re sorry, it seems this appointment time has already been booked. Please choose another time.')],
      crossMixpanelEvent: 'Appointment no longer available - Clicked x', getAppointmentSlots: vm.times.reload,
    })
  }
  function openBooked(appointmentId: number, isPast: boolean) {
    modalInstance.close()
    const open = (selectedTab: number) => goTo(APPOINTMENTS.DETAIL, { appointmentId }, { selectedTab })
    if (isPast) return open(1)
    commonUtils.genericInfoModal({
      image: images.calendar_img, heading: translate('You already have an appointment for this dose.'),
      buttons: [
        { id: 'view-appointment', class: 'orvia-btns__primary', text: translate('View appointment details'), onClick: () => open(0) },
        { id: 'close', class: 'orvia-btns__secondary', text: translate('Go to main menu'), onClick: () => goTo('dashboard') },
      ],
    })
  }

  // The patient. From here on the appointment exists, whatever happens.

  let appointmentId: number
  const openAppointment = () => commonUtils.goToState(APPOINTMENTS.DETAIL, { appointmentId })

  async function askForDetails(id: number) {
    appointmentId = id
    try {
      const [states, options] = await Promise.all([accountsService.getStateOptions(), appointmentsService.getMenuOptions(LISTS.FEATURE_ID)])
      vm.lists = { states, ethnicity: choicesOf(options, LISTS.ETHNICITY_OPTIONS), race: choicesOf(options, LISTS.RACE_OPTIONS) }
      vm.step = 3
    } catch {
      modalInstance.close()
      void openAppointment()
    }
  }

  async function confirm() {
    if (!await isOn(3)) return
    try {
      await schedulingService.registerAppointmentMember({
        payload: { ...registrationOf(vm.patient), facility_code: vm.times.time!.facility_code, ethnicity: vm.ethnicity, race: [vm.race!] },
        appointment_id: appointmentId,
      })
    } catch (error) {
      return refuse(error)
    }
    modalInstance.close()
    openSuccess({
      id: appointmentId, slot: vm.times.time!.UTCSlot, appointment_type: appointmentTypes.covid19Vaccines,
      visit_reason_text: visitReason, practice_location: { practice_name: practiceLocation.name },
    }, 'Providers - Book An Appointment - ')
    void openAppointment()
  }

  /** Several patients who fit are sorted out by telephone. */
  async function refuse(error: unknown) {
    if (refusalsOf(error)[''] !== MultiMatchError) return closeOverCapacity()
    modalInstance.close()
    const { contact_information: { phone_dc = '', phone_md = '' } = {} } = await dynamicSettingsService.clientFeatures()
    const phone = vm.patient.state === 'DC' ? phone_dc : phone_md
    openCallTheOffice(phone, translateMarkup(
      'There was an issue identifying your patient record in our system. We apologize for the inconvenience. Please call [[supportPhoneNumber]] and we’ll assist you with scheduling your vaccination as quickly as possible.',
      { supportPhoneNumber: markup`<a id="support-phone-number" href="tel:${phone}">${commonUtils.formatPhoneNumberWithDashes(phone)}</a>` },
    ), physicianProfilePic)
  }

  watch(() => vm.step, (step) => { commonUtils.updateMixpanelText('COVID-19 Vaccines', `Step ${step} of 3 of Booking`) }, { immediate: true })
  if (isSecond) chooseTime()
  else {
    vm.protocol = protocolEngineCtrl({
      providerId: physicianId, placeId: practiceLocation.id, mixPanelParentText: '', closeModal: modalInstance.close,
      onCareOptions: (options) => { onCareOptions(options).catch(closeOverCapacity) }, onNotFit: openUnavailable,
      onFailure: (error) => failureOf(error, '') ? closeOverCapacity() : modalInstance.close(),
    })
  }
  return vm
}
export type covidVaccineScheduleModalCtrl = ReturnType<typeof covidVaccineScheduleModalCtrl>
