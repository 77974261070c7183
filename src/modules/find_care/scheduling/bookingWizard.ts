import type { MomentInput } from 'moment'
import { computed, effectScope, getCurrentScope, onScopeDispose, reactive, watch } from 'vue'
import type { EffectScope } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { Loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { isLost } from '@/core/sending/sending'
import type { Sending } from '@/core/sending/sending'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { findBooked } from '@/modules/my_doctors/appointments/changeAppointment'
import type { SearchForm } from '@/modules/my_doctors/find_a_doctor/searchForm'
import { isForOther, patientOf, placeOf } from '@/modules/my_doctors/find_a_doctor/searchVisitor'
import { bookAppointmentCtrl } from '@/shared/book_appointment/bookAppointmentCtrl'
import type { BookAppointmentCtrl, Booking } from '@/shared/book_appointment/bookAppointmentCtrl'
import { useForm } from '@/shared/forms/useForm'
import { protocolEngineCtrl } from '@/shared/protocol_engine/protocolEngineCtrl'
import type { Protocol, ProtocolEngineCtrl } from '@/shared/protocol_engine/protocolEngineCtrl'
import type { BookAppointmentPayload } from '@/shared/records/schedulingRecords'
import type { BookedVisit } from './openBooked'
import { emptyPatient, isComplete, patientOfProfile } from './patient'
import type { Patient } from './patient'

/** Who the visit is for, as the search has asked it. */
export interface BookingUserData { dateOfBirth?: string, selectedUserId?: string, selectedUserName?: string }
interface Inputs {
  userData?: BookingUserData
  /** The search that led here, as its address has it. */
  searched?: unknown
  modalInstance: ModalInstance
  booking: Sending
  /** Each booking has its own names for events. */
  report(event: string, step: number, properties?: Record<string, unknown>): void
}

const { settings: { BAD_REQUEST, FORBIDDEN_CODE, NOT_FOUND, SERVER_ERROR }, SOMEONE_ELSE } = OV_CONSTANTS
const CONFLICT = 409
const UNPROCESSABLE = 422

/** For `sending`: what follows when the practices refuse, whatever their reason. An overload or a cut line changes nothing. */
export const whenRefused = (go: (error: ApiError) => Markup | string | void) =>
  Object.fromEntries([BAD_REQUEST, FORBIDDEN_CODE, NOT_FOUND, CONFLICT, UNPROCESSABLE, SERVER_ERROR].map((status) => [status, go]))

/** Whoever has left the dialog doesn't see any more what has failed. */
export function bookingFailure(text: () => Markup | string) {
  let isOpen = true
  onScopeDispose(() => { isOpen = false })
  return () => isOpen ? text() : translate('Your appointment may not be booked. Please check your appointments.')
}

/** What both bookings share: whether it is an emergency, who it is for, questions, a time, and the patient's details. */
export function bookingWizard({ booking, modalInstance, report, searched, userData = {} }: Inputs) {
  const { accountsService, appStorage, commonUtils, profileService, schedulingService } = Orvia.services
  const isGuest = appStorage.get('is_guest_session', false)
  const { email, first_name, is_original_user, last_name } = appStorage.get<Partial<UserInfo>>('user_info', {})
  const dialog = getCurrentScope()!
  let questions: EffectScope | undefined
  let times: EffectScope | undefined
  /** Times whose booking by a visitor got no answer. */
  const unanswered = new Set<string>()

  const vm = reactive({
    isGuest, booking, form: useForm(),
    step: 1 as 1 | 2 | 3,
    /** The details as they were before the member began to change them. */
    unchanged: undefined as Patient | undefined,
    isEmergency: undefined as boolean | undefined,
    /** For whoever acts for somebody else, "Myself" could be either. */
    visitors: [
      {
        value: false, text: [first_name, last_name].filter(Boolean).join(' ') || translate('Myself'),
        relation: is_original_user === false ? undefined : translate('Myself'), picture: profileService.memberProfile?.user?.profile_pic,
      },
      { value: true, text: translate('Someone Else') },
    ] as { value: boolean, text: string, relation?: string, picture?: string | null }[],
    /** Nobody is taken for the patient before the member has said so, unless the search knows. */
    isForOther: isGuest || userData.selectedUserId === SOMEONE_ELSE ? true : userData.selectedUserId ? false : undefined,
    knownDob: (userData.dateOfBirth || undefined) as MomentInput,
    patient: emptyPatient(),
    /** The member's own details, once the visit is for them. */
    own: undefined as Loading<Patient> | undefined,
    protocol: undefined as ProtocolEngineCtrl | undefined,
    picker: undefined as BookAppointmentCtrl | undefined,
    states: loading(() => accountsService.getStateOptions()),
    /** A known one shows, too: it may be that of the child who was booked before. The practice's own questions ask for the patient's. */
    asksForDob: computed((): boolean => !!vm.isForOther && !vm.protocol?.dateOfBirth),
    mayContinue: computed((): boolean => !!vm.protocol?.isDone && (!!vm.isForOther || !!vm.own?.data)),
    track, trackButton, chooseEmergency, choosePatient, ask, choose, chooseAgain, visitor, toSearchFor, bookVisit, found, takenByOwnTry, edit, back,
    close: () => modalInstance.close(),
    cancel() {
      trackButton('Clicked Cancel')
      modalInstance.close()
    },
    leave() {
      track('Clicked X')
      modalInstance.dismiss()
    },
  })
  const isForOtherBefore = vm.isForOther
  // The fields on the screen know nothing of the step before.
  const isFilledIn = () => vm.step === 3 || !!vm.picker?.context || (vm.step > 1 && vm.isForOther !== isForOtherBefore)
    || JSON.stringify(vm.patient) !== JSON.stringify((vm.isForOther === false && vm.own?.data) || emptyPatient())
  askToLeave(() => isFilledIn() || !!vm.protocol?.isBegun, modalInstance)

  function track(event: string, properties?: object) {
    report(event, vm.step, properties as Record<string, unknown>)
  }
  /** The buttons below the free times belong to them. */
  function trackButton(event: string, properties?: object) {
    if (vm.step === 2) vm.picker!.track(event, properties)
    else track(event, properties)
  }

  function chooseEmergency(isEmergency: boolean) {
    track(`Is the patient experiencing any of the following symptoms? - Clicked ${isEmergency ? 'Yes' : 'No'}`)
    vm.isEmergency = isEmergency
    if (isEmergency) commonUtils.openEmergentConditionModal({ closeCallback: () => modalInstance.close() })
  }

  /** Nothing that was said of one patient holds for another. */
  function choosePatient(isForOther: boolean) {
    track('Who is this visit for?')
    track(`Who is this visit for? - Clicked ${isForOther ? 'Someone Else' : 'Myself'}`)
    if (vm.isForOther !== isForOther) Object.assign(vm, { isForOther, knownDob: undefined, patient: emptyPatient() })
  }
  watch(() => vm.isForOther === false, (isForMember) => {
    if (isForMember) vm.own ??= dialog.run(() => loading(async () => patientOfProfile(await profileService.getProfile(), email)))
  }, { immediate: true })
  watch(() => vm.isForOther === false && vm.own?.data, (known) => { if (known) vm.patient = { ...known } })
  // What was wrong may be right now.
  watch(() => [vm.patient, vm.knownDob], () => { vm.booking.failure = undefined }, { deep: true })

  /** Begins the questions anew, or takes them away. Answers to the last ones no longer count. */
  function ask(protocol?: Protocol) {
    questions?.stop()
    questions = dialog.run(() => effectScope())
    vm.protocol = protocol && questions!.run(() => protocolEngineCtrl({ ...protocol, toSearchFor }))
  }
  // Other answers may lead to other reasons, and their times. Those that are still on their way don't end the booking any more.
  watch(() => vm.protocol?.careOptions, () => {
    times?.stop()
    vm.picker = undefined
  })

  function choose(booking: Booking) {
    if (!vm.picker) {
      times = dialog.run(() => effectScope())!
      vm.picker = times.run(() => bookAppointmentCtrl(booking))
    }
    vm.step = 2
  }
  /** Somebody else was faster. What the member has changed of their details stays. */
  function chooseAgain() {
    Object.assign(vm, { step: 2, unchanged: undefined })
    void vm.picker!.chooseAgain()
  }

  function visitor() {
    const isForOther = !!vm.isForOther
    const { knownDob, patient, protocol } = vm
    return { isForOther, patient: { ...patient, dob: isForOther ? protocol?.dateOfBirth ?? knownDob : patient.dob } }
  }
  /** The next search is where the last one was, and for whom the booking was, whomever that one was for. */
  function toSearchFor(): SearchForm {
    const last = patientOf(searched)
    const place = placeOf(searched)
    const dateOfBirth = vm.protocol?.dateOfBirth ?? vm.knownDob
    if (isGuest || (!dateOfBirth && vm.isForOther === isForOther(last))) return { ...place, ...last }
    return {
      ...place,
      visit_for: vm.isForOther ? { userData: { id: SOMEONE_ELSE, display_text: translate('Someone else') }, dateOfBirth } : undefined,
      patientAge: dateOfBirth ? commonUtils.getAgeFromDob(dateOfBirth) : undefined,
    }
  }
  /** Visitors have no list of appointments in which to look. */
  function found(slot: string, patient: Patient, physician?: number) {
    const { time: _, ...choice } = vm.picker!.selection()
    return isGuest ? {
      inDoubt: () => unanswered.has(slot) ? mayBeBooked() : undefined,
      failure: translate('Your appointment may not be booked. Please look for a confirmation in your email.'),
    } : { entry: [slot, choice, patient], found: () => findBooked(slot, patient, physician, choice.visitReasonCode) }
  }
  const mayBeBooked = () =>
    translate('We got no answer, so your appointment may be booked. Please look for a confirmation in your email before you try again.')
  async function bookVisit(visit: BookAppointmentPayload): Promise<BookedVisit> {
    try {
      return await schedulingService.bookVelmontAppointment(visit)
    } catch (error) {
      if (isGuest && isLost(error as ApiError)) unanswered.add(visit.slot)
      throw error
    }
  }
  /** A time may be taken by the visitor's own first try. They read so once, for it may have been somebody else after all. */
  function takenByOwnTry() { return unanswered.delete(vm.picker!.selection().time.UTCSlot) ? mayBeBooked() : undefined }

  function edit() {
    vm.booking.failure = undefined
    vm.unchanged = { ...vm.patient }
  }

  function back() {
    if (vm.booking.isSending) return
    vm.booking.failure = undefined
    if (vm.picker && vm.step === 2 && vm.picker.screen !== 'main') return vm.picker.back()
    track('Clicked Back')
    if (vm.unchanged && isComplete(vm.unchanged)) Object.assign(vm, { patient: vm.unchanged, unchanged: undefined })
    else Object.assign(vm, { step: vm.step === 3 ? 2 : 1, unchanged: undefined })
  }
  return vm
}
export type BookingWizard = ReturnType<typeof bookingWizard>
