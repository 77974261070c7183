import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { toDay } from '@/core/texts/days'
import type { Markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { toTitleCase } from '@/shared/filters/toTitleCase'
import { useForm } from '@/shared/forms/useForm'
import type { ModalInstance } from '@/shared/modal/modalService'
import { failureOf } from '../appointments/changeAppointment'
import type { MenuOptions, PreVisitOpening, PreVisitRegistration } from './preVisitRecords'

const {
  DROPDOWN_MENU_MAPPING: LISTS, MAXIMUM_AGE_TO_BE_STUDENT: OLDEST, MINIMUM_AGE_TO_BE_STUDENT: YOUNGEST, UNITED_STATES_CODE,
} = OV_CONSTANTS
const ENGLISH = 'ENG'
const SPANISH = 'SPA'
export const SELF = 'SE'

/** The codes that most members choose come first. */
export function choicesOf({ mapping }: MenuOptions, list: string, first: string[] = []) {
  const all = Object.entries(mapping[list] ?? {}).map(([id, text]) => ({ id, text: toTitleCase(text) }))
  const isFirst = ({ id }: { id: string }) => first.includes(id)
  return [...all.filter(isFirst), ...all.filter((one) => !isFirst(one))]
}

/** What is known of the patient. Somebody else's answers are never taken for a new form. */
export function prefill(known: PreVisitRegistration, { appointmentForSelf, isUpdate }: PreVisitOpening, mayBeStudent: boolean): PreVisitRegistration {
  const source = isUpdate || appointmentForSelf ? known : {}
  return {
    ...source, language: source.language || ENGLISH, is_student: mayBeStudent ? source.is_student : false,
    relation_to_guarantor: source.relation_to_guarantor || (appointmentForSelf ? SELF : undefined),
  }
}

/** Closes once the answers are saved. */
export function PreVisitScheduleAppointModalCtrl(
  { appointmentsService, appStorage, mixPanelService }: Services,
  { modalInstance, opening }: { opening: PreVisitOpening, modalInstance: ModalInstance<void> },
) {
  const { appointmentId, mixPanelParentEvent, visitorDob } = opening
  const age = visitorDob ? moment().diff(toDay(visitorDob), 'years') : appStorage.get<{ age?: number }>('user_info', {}).age ?? 0
  const asksForStudent = age >= YOUNGEST && age <= OLDEST

  const vm = reactive({
    opening, asksForStudent, form: useForm(), answers: {} as PreVisitRegistration, apiError: undefined as Markup | undefined,
    lists: loading(async () => {
      const [options, { registration_data }] = await Promise.all([
        appointmentsService.getMenuOptions(LISTS.FEATURE_ID), appointmentsService.getRegistrationData(appointmentId)])
      vm.answers = prefill(registration_data, opening, asksForStudent)
      return {
        language: choicesOf(options, LISTS.LANGUAGE, [ENGLISH, SPANISH]), country: choicesOf(options, LISTS.COUNTRY, [UNITED_STATES_CODE]),
        marital: choicesOf(options, LISTS.MARITAL_STATUS), employment: choicesOf(options, LISTS.EMPLOYMENT_STATUS),
        relation: choicesOf(options, LISTS.RELATION_TO_GURANTOR), student: choicesOf(options, LISTS.STUDENT_STATUS),
      }
    }),
    needsGuarantor: computed((): boolean => vm.answers.relation_to_guarantor !== SELF),
    isUnanswered: computed((): boolean => !vm.answers.interpreter || (asksForStudent && vm.answers.is_student === undefined)),
    track: (event: string) => mixPanelService.trackEvent(mixPanelParentEvent + event),
    save, cancel: () => modalInstance.dismiss(),
  })

  async function save() {
    if (vm.isUnanswered) return
    vm.track('Clicked Save responses')
    vm.apiError = undefined
    const { guarantor_first_name, guarantor_last_name, student, ...answers } = vm.answers
    try {
      await appointmentsService.completeRegistration({
        ...answers, appointment_id: appointmentId, ...answers.is_student && { student },
        ...vm.needsGuarantor && { guarantor_first_name, guarantor_last_name },
      })
      Orvia.broadcast('appointmentRegistered', true)
      modalInstance.close()
    } catch (error) {
      vm.apiError = failureOf(error, 'An error occurred while completing the registration process. Please try again later.')
    }
  }
  return vm
}
export type PreVisitScheduleAppointModalCtrl = ReturnType<typeof PreVisitScheduleAppointModalCtrl>

declare module '@/core/orvia' {
  /** The pre-visit form of the appointment that is shown has been filled in. */
  interface AppEvents { appointmentRegistered: [isRegistered: boolean] }
}
