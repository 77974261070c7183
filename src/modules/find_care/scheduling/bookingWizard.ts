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

/** Who the visit is for, as chosen in the search. */
export interface BookingUserData { dateOfBirth?: string, selectedUserId?: string, selectedUserName?: string }
interface Inputs {
  userData?: BookingUserData
  /** The search that led here, as its address has it. */
  searched?: unknown
  modalInstance: ModalInstance
  booking: Sending
  /** Reports an event. Each kind of booking has its own names for events. */
  report(event: string, step: number, properties?: Record<string, unknown>): void
}

const { settings: { BAD_REQUEST, FORBIDDEN_CODE, NOT_FOUND, SERVER_ERROR }, SOMEONE_ELSE } = OV_CONSTANTS
const CONFLICT = 409
const UNPROCESSABLE = 422

/** `outcomes` for `sending`: `go` runs on any refusal, not after an overload or a lost connection. */
export const whenRefused = (go: (error: ApiError) => Markup | string | void) =>
  Object.fromEntries([BAD_REQUEST, FORBIDDEN_CODE, NOT_FOUND, CONFLICT, UNPROCESSABLE, SERVER_ERROR].map((status) => [status, go]))

/** Returns a getter of the failure text: `text` while the dialog is open, then one that names the appointment. */
export function bookingFailure(text: () => Markup | string) {
  let isOpen = true
  onScopeDispose(() => { isOpen = false })
  return () => isOpen ? text() : translate('Your appointment may not be booked. Please check your appointments.')
}

/** What bookings with a provider and at urgent care share: emergency, patient, questions, time, and details. */
export function bookingWizard({ booking, modalInstance, report, searched, userData = {} }: Inputs) {
  const { accountsService, appStorage, commonUtils, profileService, schedulingService } = Orvia.services
  const isGuest = appStorage.get('is_guest_session', false)
  const { email, first_name, is_original_user, last_name } = appStorage.get<Partial<UserInfo>>('user_info', {})
  const dialog = getCurrentScope()!
  let questions: EffectScope | undefined
  let times: EffectScope | undefined
  /** Times for which a guest's booking got no answer. */
  const unanswered = new Set<string>()

  const vm = reactive({
    isGuest, booking, form: useForm(),
    step: 1 as 1 | 2 | 3,
    /** The details as they were before the member began to change them. */
    unchanged: undefined as Patient | undefined,
    isEmergency: undefined as boolean | undefined,
    /** Helpers see their own name without "Myself", which could also mean the member they act for. */
    visitors: [
      {
        value: false, text: [first_name, last_name].filter(Boolean).join(' ') || translate('Myself'),
        relation: is_original_user === false ? undefined : translate('Myself'), picture: profileService.memberProfile?.user?.profile_pic,
      },
      { value: true, text: translate('Someone Else') },
    ] as { value: boolean, text: string, relation?: string, picture?: string | null }[],
    /** Undefined until the member chooses, unless the search has asked. */
    isForOther: isGuest || userData.selectedUserId === SOMEONE_ELSE ? true : userData.selectedUserId ? false : undefined,
    knownDob: (userData.dateOfBirth || undefined) as MomentInput,
    patient: emptyPatient(),
    /** The member's own details, once the visit is for them. */
    own: undefined as Loading<Patient> | undefined,
    protocol: undefined as ProtocolEngineCtrl | undefined,
    picker: undefined as BookAppointmentCtrl | undefined,
    states: loading(() => accountsService.getStateOptions()),
    /**
     * Whether to ask for the date of birth: also if `knownDob` is set, which may
     * be another child's, but not if the practice's questions have asked already.
     */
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
  // The form only knows the fields of the current step, so compare the patient's details, too.
  const isFilledIn = () => vm.step > 2 || !!vm.picker?.context || (vm.step > 1 && vm.isForOther !== isForOtherBefore)
    || JSON.stringify(vm.patient) !== JSON.stringify((vm.isForOther === false && vm.own?.data) || emptyPatient())
  askToLeave(() => isFilledIn() || !!vm.protocol?.isBegun, modalInstance)

  function track(event: string, properties?: object) {
    report(event, vm.step, properties as Record<string, unknown>)
  }
  /** Reports a button's event. In step 2 the time picker does that, under names of its own. */
  function trackButton(event: string, properties?: object) {
    if (vm.step === 2) vm.picker!.track(event, properties)
    else track(event, properties)
  }

  function chooseEmergency(isEmergency: boolean) {
    track(`Is the patient experiencing any of the following symptoms? - Clicked ${isEmergency ? 'Yes' : 'No'}`)
    vm.isEmergency = isEmergency
    if (isEmergency) commonUtils.openEmergentConditionModal({ closeCallback: () => modalInstance.close() })
  }

  /** Clears what was filled in for the other patient. */
  function choosePatient(isForOther: boolean) {
    track('Who is this visit for?')
    track(`Who is this visit for? - Clicked ${isForOther ? 'Someone Else' : 'Myself'}`)
    if (vm.isForOther !== isForOther) Object.assign(vm, { isForOther, knownDob: undefined, patient: emptyPatient() })
  }
  watch(() => vm.isForOther === false, (isForMember) => {
    if (isForMember) vm.own ??= dialog.run(() => loading(async () => patientOfProfile(await profileService.getProfile(), email)))
  }, { immediate: true })
  watch(() => vm.isForOther === false && vm.own?.data, (known) => { if (known) vm.patient = { ...known } })
  watch(() => [vm.patient, vm.knownDob], () => { vm.booking.failure = undefined }, { deep: true })

  /** Starts the practice's questions anew, or removes them without a `protocol`. Ignores late answers to the old ones. */
  function ask(protocol?: Protocol) {
    questions?.stop()
    questions = dialog.run(() => effectScope())
    vm.protocol = protocol && questions!.run(() => protocolEngineCtrl({ ...protocol, toSearchFor }))
  }
  // Other answers may lead to other reasons and times, so remove the time picker and stop its requests.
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
  /** After somebody else took the time: returns to the choice of a time. Changed details stay. */
  function chooseAgain() {
    Object.assign(vm, { step: 2, unchanged: undefined })
    void vm.picker!.chooseAgain()
  }

  function visitor() {
    const isForOther = !!vm.isForOther
    const { knownDob, patient, protocol } = vm
    return { isForOther, patient: { ...patient, dob: isForOther ? protocol?.dateOfBirth ?? knownDob : patient.dob } }
  }
  /** Search form with the last search's place and this booking's patient. */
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
  /**
   * What to do after a lost answer: look for the visit in the member's appointments.
   * Guests have no such list, so they are asked to check their e-mail.
   */
  function found(slot: string, patient: Patient, physician?: number) {
    const { time: _, ...choice } = vm.picker!.selection()
    return isGuest ? {
      inDoubt: () => unanswered.has(slot) ? mayBeBooked() : undefined,
      failure: translate('Your appointment may not be booked. Please look for a confirmation in your email.'),
    } : { entry: [slot, choice, patient], found: () => findBooked(slot, patient, physician, choice.visitReasonCode) }
  }
  const mayBeBooked = () =>
    translate('The connection was lost, so your appointment may already be booked. Please look for a confirmation in your email before you try again.')
  async function bookVisit(visit: BookAppointmentPayload): Promise<BookedVisit> {
    try {
      return await schedulingService.bookVelmontAppointment(visit)
    } catch (error) {
      if (isGuest && isLost(error as ApiError)) unanswered.add(visit.slot)
      throw error
    }
  }
  /**
   * If a guest's earlier try to book this time got no answer, returns a text that
   * says it may have succeeded. Only once, as somebody else may have taken the time.
   */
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
    else Object.assign(vm, { step: Math.max(1, vm.step - 1), unchanged: undefined })
  }
  return vm
}
export type BookingWizard = ReturnType<typeof bookingWizard>
