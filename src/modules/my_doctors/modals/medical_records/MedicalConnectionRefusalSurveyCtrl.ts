import { reactive } from 'vue'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { translate } from '@/core/texts/texts'
import { refusalSurveyOf } from '@/shared/commonUtils/dialogs/connections/isMedicalConnectionRefusalSurvey'
import type { RefusedConnection } from '@/shared/commonUtils/dialogs/connections/medicalConnectionRefusalSurvey'
import { useForm } from '@/shared/forms/useForm'
import type { ModalInstance } from '@/shared/modal/modalService'
import { providerIdOf } from '../../recordConnections'
import type { RefusalOption, RefusalQuestion } from '../../portals'

interface Answer extends RefusalOption { ticked: boolean, extraInfo: string }
interface Question extends RefusalQuestion { options: Answer[] }

const isAnswered = ({ options }: Question) => options.some(({ ticked }) => ticked)

/** Why the member doesn't want the records of a provider. */
export function MedicalConnectionRefusalSurveyCtrl(
  { commonUtils, doctorsService, mixPanelService }: Services,
  { providerId, isFacility, surveyResponse, backState, backStateParams, modalInstance }:
  RefusedConnection & { modalInstance: ModalInstance },
) {
  const questions: Question[] = surveyResponse.refusal_survey.map((question) => ({
    ...question, options: question.options.map((option) => ({ ...option, ticked: false, extraInfo: '' })),
  }))
  const track = (action: string) =>
    mixPanelService.trackEvent(`Providers - Add a Doctor - ${questions[0]?.text ?? ''} - ${action}`)

  const vm = reactive({
    form: useForm(),
    questions,
    failed: false,
    isUnanswered: (question: Question) => vm.form.submitted && !isAnswered(question),
    optionChanged: ({ options }: Question) => { if (options[0]?.ticked) track('Selected Option A') },
    submit,
    cancel,
  })

  function cancel() {
    track('Clicked Cancel')
    modalInstance.dismiss()
  }

  async function submit() {
    if (!vm.questions.every(isAnswered)) return
    vm.failed = false
    const survey_answers = vm.questions.flatMap(({ options }) => options.filter(({ ticked }) => ticked)).map(
      ({ id, extra_info_required, extraInfo }) => ({ answer: id, ...extra_info_required && { extra_info: extraInfo } }))
    try {
      await doctorsService.submitConnectionRefusalSurvey(
        refusalSurveyOf(isFacility), { survey_answers, ...providerIdOf(providerId, isFacility) })
    } catch (error) {
      vm.failed = !commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)
      return
    }
    track('Clicked Submit')
    commonUtils.showSuccessToast(translate('Thanks for your feedback!'))
    cancel()
    goOn()
  }

  function goOn() {
    if (backState) void commonUtils.goToState(backState, backStateParams)
    else if (isFacility) void commonUtils.goToState('facility_profile', { facilityId: providerId }, 'doctors_list')
    else void commonUtils.goToState('doctor_profile', { doctorId: providerId }, 'doctors_list')
  }
  return vm
}
export type MedicalConnectionRefusalSurveyCtrl = ReturnType<typeof MedicalConnectionRefusalSurveyCtrl>
