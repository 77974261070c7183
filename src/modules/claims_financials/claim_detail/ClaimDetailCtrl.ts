import { computed, getCurrentScope, nextTick, reactive, shallowReactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { isSameId } from '@/core/isSameId'
import { leadOn } from '@/core/leadOn'
import { endlessList } from '@/core/loading/endlessList'
import type { EndlessList } from '@/core/loading/endlessList'
import { loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { plainParams, router } from '@/core/router'
import type { RouteParams } from '@/core/routes'
import type { ScreenInputs } from '@/core/screens'
import { sending, whenSent } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { titlePage } from '@/core/titlePage'
import { readWayBack } from '@/core/wayBack'
import { filterPanel } from '@/shared/filter_button/filterPanel'
import type { Claim, ClaimListQuery } from '../claimsFinancialsService'
import { countOf, noAmounts, periodUntil, problemOf, queryOf } from './claimFilter'
import type { ClaimFilter } from './claimFilter'

const { FAMILY_TEXT, templateUrls } = OV_CONSTANTS
const LIST = 'claims_list'
const BELOW_HEADER = 150

/** The list of claims, with a panel of filters. */
export function ClaimDetailCtrl(services: Services, { params }: ScreenInputs) {
  const {
    $featureFlags, claimsFinancialsService, clientConfigService, commonUtils, dynamicSettingsService, loginFactory,
    mixPanelService, modalService, profileService,
  } = services
  const here = router.globals.current.name!
  const scope = getCurrentScope()!
  const { back, params: before } = readWayBack()
  const { newInsuranceFlow, useEOBMfe } = $featureFlags.fetchedFeatureFlags
  const leadsOn = here !== LIST && !!useEOBMfe

  const filter: ClaimFilter = shallowReactive({ claimType: [], familyMember: [], ...noAmounts() })
  const isPendra = THEME_CONSTANTS.APP_PORTAL === OV_CONSTANTS.CLIENT_SLUGS.PENDRA
  const vm = reactive({
    isPendra,
    hasWayBack: !!back,
    mayChange: mayChange('claims'),
    filter,
    problem: computed(() => problemOf(filter)),
    filterCount: computed((): number => vm.choices?.data ? countOf(filter, vm.choices.data.types, vm.choices.data.people) : 0),
    panel: filterPanel(isPendra ? 'Medical Need Details' : 'Claim Detail', 'Claim Detail Filters'),
    choices: leadsOn ? undefined : loading(loadChoices),
    claims: undefined as EndlessList<Claim> | undefined,
    opened: new Set<number>(),
    mayShareClaims: false,
    /** The claim whose sharing with the employer was changed last. */
    toggled: undefined as number | undefined,
    sharing: sending(() =>
      translateMarkup('An error occurred while updating your data sharing preferences. Please contact us at [[email]].')),
    isNotConnected: computed((): boolean => !!newInsuranceFlow && !!vm.choices?.data && !vm.choices.data.isConnected),
    reset, toggle, goBack, openTimeline, openBenefits, shareWithEmployer, toggleSharing,
    openChat: () => loginFactory.liveChat(),
    connectInsurance: () => open('add_insurance_plan'),
  })
  const open = (state: string, toParams: RouteParams = {}) => { void openPage(state, toParams) }
  /** Notes the claim in the address, so that "Back" opens it again. */
  async function openFrom({ id }: Claim, state: string, toParams: RouteParams) {
    if (!isRun()) await noteInAddress({ claimIds: [id] })
    open(state, toParams)
  }

  async function loadChoices() {
    const [names, family, types, profile] = await Promise.all([
      claimsFinancialsService.relatedPatientNameChoices(), claimsFinancialsService.downwardFamilyMemberChoices(),
      claimsFinancialsService.getClaimTypeChoices(), profileService.getProfile(),
    ]).catch((error: unknown) => {
      mixPanelService.trackEvent('Error getting Family Member Choices')
      throw error
    })
    const member = { id: profile.id!, display_text: profile.user?.full_name ?? '' }
    return {
      types, people: [member, ...family, ...names.map((display_text, index) => ({ id: -1 - index, display_text }))],
      isConnected: !!profileService.getPayor(),
    }
  }

  const claimIds = () => [params.claimIds ?? []].flat().map(Number).filter(Boolean)
  const onlyClaim = () => claimIds().length === 1 ? claimIds()[0] : undefined
  const isRun = () => claimIds().length > 1 || !!params.fromId || !!params.toId
  /** Whether the filter starts without dates, as the wanted claims may lie outside the usual period. */
  const isWithoutPeriod = () => here === LIST || String(params.showHistoricClaim) === 'true' || !!onlyClaim() || (isRun() && !params.date)

  function reset() {
    const { people, types } = vm.choices!.data!
    Object.assign(filter, {
      claimType: types, familyMember: (params.selectedMember ?? FAMILY_TEXT) === FAMILY_TEXT ? people : people.slice(0, 1),
      startDate: undefined, endDate: undefined, ...noAmounts(), ...!isWithoutPeriod() && periodUntil(params.date as string),
    })
  }

  async function ask(page: number) {
    const { people, types } = vm.choices!.data!
    const query: ClaimListQuery = { ...queryOf(filter, types, people), page }
    if (isRun()) {
      Object.assign(query, { claim_ids: claimIds(), from_id: Number(params.fromId) || undefined, to_id: Number(params.toId) || undefined })
    }
    if (await clientConfigService.isEnabled('formulary')) query.from_date = query.to_date = undefined
    try {
      const answer = await claimsFinancialsService.getClaimsDetail(query)
      mixPanelService.trackEvent('Get Claims', { ...query })
      return answer
    } catch (error) {
      mixPanelService.trackEvent('Error getting Claims')
      throw error
    }
  }

  function begin() {
    reset()
    scope.run(() => {
      vm.claims = endlessList(ask)
      watch(filter, () => { if (!vm.problem) void vm.claims!.restart() })
      let wanted = onlyClaim()
      watch(() => vm.claims!.rows, (rows) => {
        if (!wanted) return
        const claim = rows.find(({ id }) => isSameId(id, wanted))
        if (!claim) return void nextTick(() => vm.claims!.more())
        vm.opened.add(claim.id)
        scrollTo(claim.id)
        wanted = undefined
      })
      // A link to other claims only changes the parameters of this open screen, so watch them.
      watch(() => [String(params.claimIds), params.date, params.fromId, params.toId], () => {
        if ([...vm.opened].some((id) => isSameId(id, onlyClaim()))) return
        vm.opened.clear()
        wanted = onlyClaim()
        reset()
        void vm.claims!.restart()
      })
    })
  }

  const scrollTo = (id: number) => commonUtils.scrollToId(
    `claim-${id}`, BELOW_HEADER, () => mixPanelService.trackEvent(`Scroll to Claim Id: ${id}`))
  function toggle({ id }: Claim) {
    if (vm.opened.delete(id)) return
    vm.opened.add(id)
    scrollTo(id)
  }

  function goBack() {
    if (vm.panel.isOpen) void vm.panel.show(false)
    else {
      void leadBack('claims_financials', {}, { with: back === 'health_timeline'
        ? { claimId: params.claimIds, medicalHistoryIndex: params.medicalHistoryIndex } : {} })
    }
  }
  function openTimeline(claim: Claim) {
    // The index in the timeline is only known for the claim that was opened from there.
    const medicalHistoryIndex = isSameId(before?.claimId, claim.id) ? params.medicalHistoryIndex : undefined
    void openFrom(claim, 'health_timeline', { claimId: claim.id, medicalHistoryIndex })
  }
  function openBenefits(claim: Claim) {
    void openFrom(claim, 'claim_eob_doc', { claimID: claim.id, pdfUrl: claim.eob_doc, isClaimOwner: claim.is_self_claim })
  }

  /** The request only toggles, so look first whether another tab has done it. */
  async function toggleSharing(claim: Claim) {
    if (vm.sharing.isSending) return
    vm.toggled = claim.id
    const wanted = !claim.sharing_with_company
    async function isDone() {
      const { results } = await claimsFinancialsService.getClaimsDetail({ claim_ids: [claim.id] })
      return results.some(({ id, sharing_with_company }) => id === claim.id && !!sharing_with_company === wanted) || undefined
    }
    await vm.sharing.send(
      async () => { if (!await isDone()) await claimsFinancialsService.toggleClaimSharingWithCompany(claim.id) },
      () => {
        // If a new filter has loaded the claim again meanwhile, change the row that shows now.
        const shown = vm.claims?.rows.find(({ id }) => id === claim.id) ?? claim
        shown.sharing_with_company = wanted
      }, { found: isDone, success: translate('Changes saved') })
  }
  function shareWithEmployer(claim: Claim) {
    modalService.open({
      templateUrl: templateUrls.claimSharingPermissionModal, windowClass: 'modal-center-vertical',
    }).result.then(() => toggleSharing(claim), () => {})
  }

  titlePage(() => vm.panel.heading)
  if (leadsOn) void leadOn(LIST, plainParams(params))
  else {
    watch(() => vm.choices?.data, (choices) => { if (choices) begin() }, { once: true })
    whenSent(() => vm.claims?.restart())
    void dynamicSettingsService.memberDynamicSettings()
      .then(({ client_info }) => { vm.mayShareClaims = !!client_info?.sharing_claim_enabled }, () => {})
  }
  return vm
}
export type ClaimDetailCtrl = ReturnType<typeof ClaimDetailCtrl>
