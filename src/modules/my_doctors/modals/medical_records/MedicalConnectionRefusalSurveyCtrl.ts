/*
 * Asks why a member declines to connect medical records, sends the answers and leads on to a page.
 * Each option of the survey is extended with a tick and a text field, which the form writes to and
 * `submit` reads. A survey with an unanswered question isn't sent; after a successful one the
 * dialog is dismissed before the next page opens.
 */
import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import { leaveFor, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { refusalSurveyOf } from '@/shared/commonUtils/dialogs/connections/isMedicalConnectionRefusalSurvey'
import type { RefusedConnection } from '@/shared/commonUtils/dialogs/connections/medicalConnectionRefusalSurvey'
import { useForm } from '@/shared/forms/useForm'
import type { RefusalOption, RefusalQuestion } from '@/shared/records/portals'
import { providerIdOf } from '../../recordConnections'

interface Answer extends RefusalOption { ticked: boolean, extraInfo: string }
interface Question extends RefusalQuestion { options: Answer[] }

const isAnswered = ({ options }: Question) => options.some(({ ticked }) => ticked)

export function MedicalConnectionRefusalSurveyCtrl(
  { commonUtils, doctorsService, mixPanelService }: Services,
  { providerId, isFacility, surveyResponse, backState, backStateParams, modalInstance }:
  RefusedConnection & { modalInstance: ModalInstance },
) {
  // Questions and options are copied, so ticks and texts stay in this dialog and don't alter the
  // survey response.
  const questions: Question[] = surveyResponse.refusal_survey.map((question) => ({
    ...question, options: question.options.map((option) => ({ ...option, ticked: false, extraInfo: '' })),
  }))
  // The first question's text is part of each event name; without questions that part is empty.
  const track = (action: string) =>
    mixPanelService.trackEvent(`Providers - Add a Doctor - ${questions[0]?.text ?? ''} - ${action}`)

  const vm = reactive({
    form: useForm(),
    questions,
    sending: sending(() => translate('An error occurred while submitting survey answers.')),
    // Nothing is marked as unanswered before the first attempt to submit.
    isUnanswered: (question: Question) => vm.form.submitted && !isAnswered(question),
    optionChanged: ({ options }: Question) => { if (options[0]?.ticked) track('Selected Option A') },
    submit,
    cancel,
  })

  function cancel() {
    track('Clicked Cancel')
    modalInstance.dismiss()
  }

  function submit() {
    // Each question needs at least one tick. A survey without questions passes and sends an empty
    // list.
    if (!vm.questions.every(isAnswered)) return
    // Ticked options of all questions go into one flat list. Option 5 becomes `{ answer: 5 }`, and
    // gets `extra_info` only if it requires it; text typed for other options is left out.
    const survey_answers = vm.questions.flatMap(({ options }) => options.filter(({ ticked }) => ticked)).map(
      ({ id, extra_info_required, extraInfo }) => ({ answer: id, ...extra_info_required && { extra_info: extraInfo } }))
    return vm.sending.send(() => doctorsService.submitConnectionRefusalSurvey(
      refusalSurveyOf(isFacility), { survey_answers, ...providerIdOf(providerId, isFacility) }), () => {
      track('Clicked Submit')
      commonUtils.showSuccessToast(translate('Thanks for your feedback!'))
      cancel()
      goOn()
    })
  }

  // A given `backState` wins. Otherwise the provider's own profile opens, with the doctors list as
  // its way back.
  function goOn() {
    if (backState) void leaveFor(backState, backStateParams)
    else if (isFacility) void openPage('facility_profile', { facilityId: providerId }, { wayBack: { back: 'doctors_list' } })
    else void openPage('doctor_profile', { doctorId: providerId }, { wayBack: { back: 'doctors_list' } })
  }
  return vm
}
export type MedicalConnectionRefusalSurveyCtrl = ReturnType<typeof MedicalConnectionRefusalSurveyCtrl>
