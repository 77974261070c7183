/*
 * Gathers the data behind the dashboard's summary cards and the actions that lead on from them.
 * One loading call fetches details, claims and connected sources together, and the computed fields
 * derive from its answer, with empty fallbacks until it arrives. Rights come from the root scope:
 * without read access to myFitness nothing is requested, without read access to claims just the
 * claims are left out. The dynamic settings arrive separately and supply the financials switch and
 * a default journey.
 */
import { computed, reactive, watch } from 'vue'
import type { Section } from '@/core/guard/sectionPermissions'
import { loading } from '@/core/loading/loading'
import { leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import moment from '@/core/texts/moment'
import type { ClaimsAndFinancials } from '@/modules/claims_financials/claimsFinancialsService'
import type { ConnectedSources } from '@/modules/my_health/connected_health/dodirUPIService'
import { connectingSource, connectSource } from '@/shared/commonUtils/dialogs/connections/connectSource'
import type { DashboardDetails } from '../dashboardService'
import { financialsOf, programOf } from './figures'

interface Answers { details: DashboardDetails, claims?: ClaimsAndFinancials, sources?: ConnectedSources, sourceCount: number }

/** The cards that sum up how the member is doing. They reload whenever the page has loaded. */
export function DashboardOldCtrl(services: Services, isPageLoaded = () => true) {
  const { appStorage, dashboardService, dodirUPIService, dynamicSettingsService, mixPanelService, myHealthService } = services
  const rightsTo = (section: Section) => Orvia.rootScope.kinfoldSectionPermissions?.[section]

  // Resolves to undefined rather than failing when the page isn't ready or the right is missing,
  // so the computed fields keep their fallbacks.
  const answers = loading(async () => isPageLoaded() && rightsTo('myFitness')?.read ? readAll() : undefined)

  const vm = reactive({
    answers,
    hasFinancials: true,
    isDisabled: computed(() => !rightsTo('journeys')?.all),
    mayConnect: computed(() => !!rightsTo('myFitness')?.all),
    details: computed(() => answers.data?.details ?? {}),
    history: computed(() => answers.data?.details.health_timeline?.history ?? []),
    newItems: computed(() => answers.data?.details.health_timeline?.new_history_count ?? 0),
    program: computed(() => programOf(answers.data?.details)),
    financials: computed(() => financialsOf(answers.data?.details, answers.data?.claims)),
    sourceCount: computed(() => answers.data?.sourceCount ?? 0),
    wellnessTypes: computed(() =>
      answers.data?.sources?.connected_sources?.flatMap(({ source }) => source?.wellness_types ?? []) ?? []),
    loadDashBoardData: () => answers.load(), moveToChallange,
    connecting: connectingSource(),
    dashboardDodirUPIConnect: () => vm.connecting.send(connectSource, () => { void router.stateService.reload() }),
    goToHealthTimeline: () => { void leaveFor('health_timeline') },
    goToClaims: () => { void leaveFor('claims_financials') },
    goToWellnessProgram: () => { void openPage('programs') },
  })

  // The count has to come first, as the list of sources is requested just when there is at least
  // one.
  async function readSources(): Promise<Pick<Answers, 'sources' | 'sourceCount'>> {
    const { source_count: sourceCount } = await myHealthService.getHealthDetails({ timezone_offset: moment().format('Z') })
    appStorage.set('source_count', sourceCount)
    return { sourceCount, sources: sourceCount ? await dodirUPIService.getDodirUPISources() : undefined }
  }
  const readClaims = () => rightsTo('claims')?.read ? services.claimsFinancialsService.getClaimsAndFinancials(true) : undefined
  async function readAll(): Promise<Answers> {
    // A failure of one request fails the whole answer, so the cards don't get a mix of loaded and
    // missing figures.
    const [details, claims, sources] = await Promise.all([dashboardService.getDetails(), readClaims(), readSources()])
    mixPanelService.trackEvent('Get Claims and Financials')
    return { details, claims, ...sources }
  }

  // Reacts to the change from false to true. A page that was ready from the start is covered by
  // the first load.
  watch(isPageLoaded, (isLoaded) => { if (isLoaded) void answers.load() })

  // The journey id in app storage wins over the one from the settings.
  function moveToChallange(challengeId: number) {
    const journeyId = appStorage.get<number>('my_health_journey_id') ?? ownJourneyId
    // "Back" leads to the challenge's journey, not to the dashboard.
    void openPage('challenge_details', { journeyId, challengeId }, { wayBack: { back: 'journey_detail', params: { journeyId } } })
  }

  // Undefined until the settings have arrived. moveToChallange reads it at the time of the click,
  // so a late answer still counts.
  let ownJourneyId: number | undefined
  // A failure is swallowed: the financials stay switched on and the default journey stays unknown.
  dynamicSettingsService.memberDynamicSettings().then(({ client_info, member_info }) => {
    vm.hasFinancials = !client_info?.disable_claims_financials_page
    ownJourneyId = member_info?.health_journey_id
  }, () => {})
  return vm
}
export type DashboardOldCtrl = ReturnType<typeof DashboardOldCtrl>
