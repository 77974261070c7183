import { computed, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { BookAppointmentCtrl } from '@/shared/book_appointment/bookAppointmentCtrl'
import { useForm } from '@/shared/forms/useForm'
import type { ModalInstance } from '@/shared/modal/modalService'
import type { ProtocolEngineCtrl } from '@/shared/protocol_engine/protocolEngineCtrl'
import { emptyPatient, isComplete, patientOfProfile } from './patient'
import type { Patient } from './patient'

/** Who the visit is for, as the search has asked it. */
export interface BookingUserData { dateOfBirth?: string, selectedUserId?: string, selectedUserName?: string }

const { SOMEONE_ELSE } = OV_CONSTANTS

/** What both bookings share: whether it is an emergency, who it is for, questions, a time, and the patient's details. */
export function bookingWizard(
  userData: BookingUserData, mixPanelEvent: string, modalInstance: ModalInstance<void>,
  /** The member's details could not be loaded. */
  onFailure: (error: unknown) => void,
) {
  const { accountsService, appStorage, commonUtils, mixPanelService, profileService } = Orvia.services
  const isGuest = appStorage.get('is_guest_session', false)
  const { first_name, is_original_user, last_name } = appStorage.get<Partial<UserInfo>>('user_info', {})

  const vm = reactive({
    isGuest, form: useForm(),
    step: 1 as 1 | 2 | 3,
    /** The details as they were before the member began to change them. */
    unchanged: undefined as Patient | undefined,
    isEmergency: undefined as boolean | undefined,
    /** Whoever acts for somebody else reads their name, for "Myself" could be either. */
    visitors: [{ text: is_original_user === false ? `${first_name} ${last_name}` : 'Myself', value: false }, { text: 'Someone Else', value: true }],
    /** Nobody is taken for the patient before the member has said so, unless the search knows. */
    isForOther: isGuest || userData.selectedUserId === SOMEONE_ELSE ? true : userData.selectedUserId ? false : undefined,
    knownDob: userData.dateOfBirth || undefined,
    patient: emptyPatient(),
    protocol: undefined as ProtocolEngineCtrl | undefined,
    picker: undefined as BookAppointmentCtrl | undefined,
    states: loading(() => accountsService.getStateOptions()),
    apiError: undefined as Markup | undefined,
    isBooking: false,
    asksForDob: computed((): boolean => !!vm.isForOther && !vm.knownDob && !vm.protocol?.dateOfBirth),
    mayContinue: computed((): boolean => vm.isForOther !== undefined && !!vm.protocol?.isDone && !vm.apiError),
    track, chooseEmergency, choosePatient, edit, back,
    close: () => modalInstance.close(),
    cancel() {
      track('Clicked Cancel')
      modalInstance.close()
    },
  })

  function track(event: string, properties?: object) {
    mixPanelService.trackEvent(
      `${mixPanelEvent}Book An Appointment - Step ${vm.step} of 3 - ${event}`, properties as Record<string, unknown>)
  }

  function chooseEmergency(isEmergency: boolean) {
    track(`${translate('Is the patient experiencing any of the following symptoms?')} - Clicked ${isEmergency ? 'Yes' : 'No'}`)
    vm.isEmergency = isEmergency
    if (!isEmergency) return
    vm.protocol = undefined
    commonUtils.openEmergentConditionModal({ closeCallback: () => modalInstance.close() })
  }

  /** Nothing that was said of one patient holds for another. */
  function choosePatient(isForOther: boolean) {
    track(`Who is this visit for? - Clicked ${isForOther ? 'Someone Else' : 'Myself'}`)
    if (vm.isForOther === isForOther) return
    Object.assign(vm, { isForOther, knownDob: undefined, patient: emptyPatient(), apiError: undefined })
  }

  async function fillIn() {
    if (vm.isForOther !== false) return
    try {
      const profile = await profileService.getProfile()
      // Somebody else may have been chosen meanwhile.
      if (vm.isForOther === false && !vm.patient.first_name) {
        vm.patient = patientOfProfile(profile, appStorage.get<{ email?: string }>('user_info', {}).email)
      }
    } catch (error) {
      onFailure(error)
    }
  }
  watch(() => vm.isForOther, fillIn, { immediate: true })
  // Other answers may lead to other reasons, and their times.
  watch(() => vm.protocol?.careOptions, () => { vm.picker = undefined })

  function edit() {
    vm.unchanged = { ...vm.patient }
  }

  function back() {
    track('Clicked Back')
    vm.apiError = undefined
    if (vm.picker && vm.step === 2 && vm.picker.screen !== 'main') vm.picker.screen = 'main'
    else if (vm.unchanged && isComplete(vm.unchanged)) Object.assign(vm, { patient: vm.unchanged, unchanged: undefined })
    else Object.assign(vm, { step: vm.step === 3 ? 2 : 1, unchanged: undefined })
  }
  return vm
}
export type BookingWizard = ReturnType<typeof bookingWizard>
