/*
 * Backs the list of health assessments: it loads them through a filter, hides those the user may
 * not see, and opens the page that belongs to a chosen one. The filter lives outside the reactive
 * state, so a change takes effect when `openFilter` loads the list again. The list is also loaded
 * again through `whenSent`. Once a first list has arrived, the general introduction is offered.
 */
import { computed, reactive, watch } from 'vue'
import type { MomentInput } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { isSameId } from '@/core/isSameId'
import { loading } from '@/core/loading/loading'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { whenSent } from '@/core/sending/sending'
import { toDay } from '@/core/texts/days'
import { readWayBack } from '@/core/wayBack'
import type { HealthAssessmentItem } from '@/modules/health_journey/quizService'

const { IFRAMEKEYS, ISO_DATE_FORMAT, MYCHART_DATATILE_STATE, SURVEY_TITLE, templateUrls } = OV_CONSTANTS
const TELADOC = 1
export const ALL = '-1'
export interface AssessmentFilter { status: string, endDate?: MomentInput }

export function HealthAssessmentsCtrl(services: Services) {
  const { modalService, myHealthService, quizService } = services
  const { rootScope } = Orvia
  const { back } = readWayBack()
  let filter: AssessmentFilter = { status: ALL }

  const vm = reactive({
    isBackEnabled: !!back && back !== 'login',
    assessments: loading(loadAssessments),
    filterCount: 0,
    hasPortalQuestionnaires: computed(() => !!rootScope.showMyChartTiles && !!rootScope.mychartAllowedDataTiles?.questionnaire),
    openFilter, goToQuiz, hasPage,
    // An assessment without a page can't be answered, whatever the rights say. Teladoc is checked
    // against a right of its own, so a member may answer the others and still be refused this one.
    mayAnswer: (one: HealthAssessmentItem) => hasPage(one) && mayChange(isSameId(one.survey_id, TELADOC) ? 'teladoc' : 'healthSurvey'),
    openPortalQuestionnaires: () =>
      void openPage(MYCHART_DATATILE_STATE, { iframeKey: IFRAMEKEYS.questionnaire, tileState: 'questionnaire' }),
  })

  async function loadAssessments() {
    const all = await quizService.getHealthAssessmentList({
      status: filter.status === ALL ? undefined : filter.status,
      completed_at: toDay(filter.endDate)?.format(ISO_DATE_FORMAT),
    })
    // Clients have an assessment of their own, so the first one called `SURVEY_TITLE` is hidden.
    const hidden = rootScope.isClient ? all.find(({ survey_title }) => survey_title === SURVEY_TITLE) : undefined
    // `hidden` is compared by identity, so a second assessment with the same title stays in the
    // list. Teladoc also drops out while the permissions are missing, because `undefined` counts
    // as no right to read.
    return all.filter((one) => one !== hidden && (!isSameId(one.survey_id, TELADOC) || rootScope.kinfoldSectionPermissions?.teladoc.read))
  }

  /** Whether the app has a page for this assessment. The platform may list newer ones. */
  function hasPage({ survey_id }: HealthAssessmentItem) {
    return isSameId(survey_id, quizService.MEDICAL_SURVEY_ID_QUIZ) || !!quizService.getQuizURL(survey_id, 'assessment')
  }
  function goToQuiz({ survey_id }: HealthAssessmentItem, isEdit: boolean) {
    if (isSameId(survey_id, quizService.MEDICAL_SURVEY_ID_QUIZ)) void openPage('medical_history_quiz', { isEdit })
    else void openPage('quiz_base', { quiz: quizService.getQuizURL(survey_id, 'assessment'), isEdit })
  }

  async function openFilter() {
    // Dismissing the dialog rejects `result`. The catch turns that into `undefined`, so the
    // current filter and list stay.
    const chosen = await modalService.open({
      templateUrl: templateUrls.assesmentFilterModal, controller: 'HealthInsuranceFilterModalCtrl',
      resolve: { filterPayload: { params: filter } },
    }).result.catch(() => undefined)
    // The same filter needs no new request.
    if (!chosen || JSON.stringify(chosen) === JSON.stringify(filter)) return
    // `loadAssessments` reads `filter` when it runs, so the new value must be in place before
    // `load` is called.
    filter = chosen
    // Counts the filters that narrow the list: a status other than `ALL` without a date gives 1,
    // and with an end date 2. `ALL` alone gives 0.
    vm.filterCount = Number(chosen.status !== ALL) + Number(!!chosen.endDate)
    void vm.assessments.load()
  }

  whenSent(() => vm.assessments.load())
  // An empty list is truthy too, so the introduction doesn't depend on having assessments. Its
  // failure is swallowed, as the list works without it.
  watch(() => !!vm.assessments.data, () => { myHealthService.provideGeneralIntro().catch(() => {}) }, { once: true })
  return vm
}
export type HealthAssessmentsCtrl = ReturnType<typeof HealthAssessmentsCtrl>
