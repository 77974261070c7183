import { computed, reactive, shallowRef } from 'vue'
import { leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import moment from '@/core/texts/moment'
import type { ClaimsAndFinancials } from '@/modules/claims_financials/claimsFinancialsService'
import type { Section } from '@/modules/kinfold/sectionPermissions'
import type { ConnectedSources } from '@/modules/my_health/connected_health/dodirUPIService'
import { connectSource } from '@/shared/commonUtils/dialogs/connections/connectSource'
import type { DashboardDetails } from '../dashboardService'
import { financialsOf, programOf } from './figures'

interface Answers { details: DashboardDetails, claims?: ClaimsAndFinancials, sources?: ConnectedSources, sourceCount: number }

/** How the member is doing, in a few cards. */
export function DashboardOldCtrl(services: Services) {
  const { appStorage, dashboardService, dodirUPIService, dynamicSettingsService, mixPanelService, myHealthService } = services
  const rightsTo = (section: Section) => Orvia.rootScope.kinfoldSectionPermissions?.[section]
  const answers = shallowRef<Answers>()

  const vm = reactive({
    ajaxLoading: false,
    apiError: false,
    hasFinancials: true,
    isDisabled: computed(() => !rightsTo('journeys')?.all),
    mayConnect: computed(() => !!rightsTo('myFitness')?.all),
    details: computed(() => answers.value?.details ?? {}),
    history: computed(() => answers.value?.details.health_timeline?.history ?? []),
    newItems: computed(() => answers.value?.details.health_timeline?.new_history_count ?? 0),
    program: computed(() => programOf(answers.value?.details)),
    financials: computed(() => financialsOf(answers.value?.details, answers.value?.claims)),
    sourceCount: computed(() => answers.value?.sourceCount ?? 0),
    wellnessTypes: computed(() =>
      answers.value?.sources?.connected_sources?.flatMap(({ source }) => source.wellness_types ?? []) ?? []),
    loadDashBoardData, moveToChallange,
    // The cards stay as they are when this fails.
    dashboardDodirUPIConnect: () => connectSource().then(() => router.stateService.reload(), () => {}),
    goToHealthTimeline: () => { void leaveFor('health_timeline') },
    goToClaims: () => { void leaveFor('claims_financials') },
    goToWellnessProgram: () => { void openPage('programs') },
  })

  // Reading

  async function readSources(): Promise<Pick<Answers, 'sources' | 'sourceCount'>> {
    const { source_count: sourceCount } = await myHealthService.getHealthDetails({ timezone_offset: moment().format('Z') })
    appStorage.set('source_count', sourceCount)
    return { sourceCount, sources: sourceCount ? await dodirUPIService.getDodirUPISources() : undefined }
  }
  async function readClaims() {
    if (!rightsTo('claims')?.read) return undefined
    const claims = await services.claimsFinancialsService.getClaimsAndFinancials(true)
    mixPanelService.trackEvent('Get Claims and Financials')
    return claims
  }
  async function readAll(): Promise<Answers> {
    const [details, claims, sources] = await Promise.all([dashboardService.getDetails(), readClaims(), readSources()])
    return { details, claims, ...sources }
  }

  let reading: Promise<Answers> | undefined
  async function loadDashBoardData() {
    if (!rightsTo('myFitness')?.read) return
    vm.ajaxLoading = true
    vm.apiError = false
    const own = reading = readAll()
    const read = await own.catch(() => undefined)
    // A later load answers for itself.
    if (own !== reading) return
    answers.value = read
    vm.apiError = !read
    vm.ajaxLoading = false
    if (read) Orvia.rootScope.hasWellnessProgram = !!vm.program
  }

  // Leading on

  function moveToChallange(challengeId: number) {
    const journeyId = appStorage.get<number>('my_health_journey_id')
    void openPage('challenge_details', { journeyId, challengeId })
  }

  dynamicSettingsService.memberDynamicSettings().then(({ client_info }) => {
    vm.hasFinancials = !client_info?.disable_claims_financials_page
  }, () => {})
  return vm
}
export type DashboardOldCtrl = ReturnType<typeof DashboardOldCtrl>

declare module '@/core/orvia' {
  interface RootScope { hasWellnessProgram?: boolean }
}
