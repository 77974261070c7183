import { computed, getCurrentScope, reactive, watch } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { backBySteps } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { pageOpens } from '@/core/guard/pathOpens'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { sending } from '@/core/sending/sending'
import { toDay } from '@/core/texts/days'
import { translateMarkup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import { unlessGone } from '../appointments/changeAppointment'
import { preVisitCards } from './preVisitCards'
import type { PreVisitCards } from './preVisitCards'
import { ENGLISH, NO_GUARANTOR, preVisitChoices, SELF } from './preVisitChoices'
import type { PreVisitOpening, PreVisitRegistration } from './preVisitRecords'

const {
  DROPDOWN_MENU_MAPPING: { FEATURE_ID }, MAXIMUM_AGE_TO_BE_STUDENT: OLDEST, MINIMUM_AGE_TO_BE_STUDENT: YOUNGEST, templateUrls,
} = OV_CONSTANTS

/** Turns numbers into strings, like the ids of the choices, and drops `null`, which means no answer. */
const answersIn = (known: PreVisitRegistration): PreVisitRegistration => Object.fromEntries(Object.entries(known)
  .flatMap(([name, answer]) => answer === null ? [] : [[name, typeof answer === 'number' ? String(answer) : answer]]))

/** The form's first answers. A new form for somebody else starts without the member's. */
export function prefill(known: PreVisitRegistration, { isForSelf, isUpdate, mayBeStudent }: Record<'isForSelf' | 'isUpdate' | 'mayBeStudent', boolean>): PreVisitRegistration {
  const source = isUpdate || isForSelf ? answersIn(known) : {}
  const is_student = mayBeStudent ? source.is_student : false
  const relation_to_guarantor = source.relation_to_guarantor || (isForSelf ? SELF : undefined)
  return {
    ...source, ...relation_to_guarantor === SELF && NO_GUARANTOR, relation_to_guarantor, language: source.language || ENGLISH, is_student, student: is_student ? source.student : undefined,
    interpreter: source.interpreter && (source.interpreter === 'Y' ? 'Y' : 'N'),
  }
}

/** Closes once the answers are saved. */
export function PreVisitScheduleAppointModalCtrl(
  services: Services, { modalInstance, opening }: { opening: PreVisitOpening, modalInstance: ModalInstance },
) {
  const { appointmentsService, appStorage, dynamicSettingsService, mixPanelService, modalService } = services
  const { appointment: { appointment_for_self, id: appointment_id, visitor_data }, isUpdate, mixPanelParentEvent } = opening
  const isGuest = appStorage.get('is_guest_session', false)
  const age = visitor_data?.dob ? moment().diff(toDay(visitor_data.dob), 'years') : appStorage.get<{ age?: number }>('user_info', {}).age ?? 0
  const mayBeStudent = age >= YOUNGEST && age <= OLDEST
  let eventPrefix = mixPanelParentEvent
  const track = (event: string) => mixPanelService.trackEvent(eventPrefix + event)
  function comeBack() {
    eventPrefix = 'Pre-visit Form - '
    vm.saving.failure = undefined
  }
  function leavePage() {
    comeBack()
    // Clear the messages of the page that was left.
    form.reset()
  }

  const scope = getCurrentScope()!
  /** Whether the client wants cards with this form. Guests, and helpers without the right to the wallet, can't choose any. */
  let takesCards = false
  /** Cards from an earlier form, for members who can't choose any. */
  let handedIn: PreVisitRegistration['documents'] | null
  /** Answers and cards at the start, to notice changes. The form misses some, as its fields come and go with the pages. */
  let before: string | undefined
  const content = () => JSON.stringify([vm.answers, vm.cards?.documents.map(({ member_card_id }) => member_card_id)])
  askToLeave(() => !!before && content() !== before, modalInstance)

  const form = useForm()
  const vm = reactive({
    opening, mayBeStudent, isGuest, form, answers: {} as PreVisitRegistration, isReviewing: false,
    saving: sending(unlessGone(() =>
      translateMarkup('An error occurred while completing the registration process. Please try again later.')), { form }),
    cards: undefined as PreVisitCards | undefined,
    choices: loading(async () => {
      const [options, { registration_data: known }, { appointments }] = await Promise.all([
        appointmentsService.getMenuOptions(FEATURE_ID), appointmentsService.getRegistrationData(appointment_id),
        dynamicSettingsService.clientFeatures()])
      const { documents, ...answers } = prefill(known, { isForSelf: appointment_for_self !== false, isUpdate, mayBeStudent })
      vm.answers = answers
      takesCards = !!appointments?.enable_insurance_upload_on_pre_visit_form
      handedIn = documents
      if (takesCards && !isGuest && pageOpens('id_cards')) {
        vm.cards = scope.run(() => preVisitCards(services, track, modalInstance))!
        vm.cards.fill(documents)
      }
      before = content()
      return preVisitChoices(options)
    }),
    needsGuarantor: computed((): boolean => vm.answers.relation_to_guarantor !== SELF),
    track, trackPress, submit, back, cancel,
    /** Tracks a choice from a long list. In analytics the list is a page of its own, which the choice closes. */
    trackChoice(event: string) {
      track(event)
      comeBack()
    },
    close() {
      track('Clicked x')
      modalInstance.dismiss()
    },
  })
  watch(() => vm.cards?.screen, (screen) => { if (!screen) leavePage() })

  /** Also tracks clicks while the form is incomplete. */
  function trackPress() {
    track(vm.isReviewing ? 'Clicked Looks good' : isGuest ? 'Clicked Confirm' : 'Clicked Save responses')
  }
  function submit() {
    if (vm.cards?.screen) return vm.cards.save()
    if (!vm.cards || vm.isReviewing) return save()
    vm.isReviewing = true
  }

  async function save() {
    const registration = {
      ...vm.answers, appointment_id,
      ...takesCards && {
        documents: recordsOf(vm.cards ? vm.cards.documents : handedIn)
          .map(({ document_type, member_card_id }) => ({ document_type, member_card_id })),
      },
    }
    await vm.saving.send(async () => {
      await appointmentsService.completeRegistration(registration)
      Orvia.broadcast('appointmentRegistered', appointment_id)
    }, () => {
      modalInstance.close()
      if (isGuest) {
        modalService.open({ templateUrl: templateUrls.preVisitSuccessModal, controller: 'PreVisitSuccessModalCtrl' })
      }
    }, { success: translate('Your pre-visit form is complete') })
    // Refusals show under their fields, so go back to these.
    if (Object.values(form.fields).some((field) => field?.refusal)) vm.isReviewing = false
  }

  function back() {
    if (vm.saving.isSending) return
    if (vm.cards?.screen) vm.cards.back()
    else {
      track('Clicked Edit form')
      leavePage()
      vm.isReviewing = false
    }
  }
  backBySteps(() => !vm.isReviewing, back, modalInstance)
  function cancel() {
    track('Clicked Cancel')
    modalInstance.dismiss()
  }
  return vm
}
export type PreVisitScheduleAppointModalCtrl = ReturnType<typeof PreVisitScheduleAppointModalCtrl>

declare module '@/core/orvia' {
  /** The pre-visit form was saved. */
  interface AppEvents { appointmentRegistered: [appointmentId: number] }
}
