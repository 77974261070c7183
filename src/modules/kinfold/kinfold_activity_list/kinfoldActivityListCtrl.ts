import { computed, onScopeDispose, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { clearKinfoldInviteData } from '../flow/inviteDraft'
import { kinfoldProfileRedirect } from '../flow/openMember'
import { removeSuggestion } from '../flow/removeSuggestion'
import type { KinfoldActivity, KinfoldMember, KinfoldSwitchChoice } from '../kinfoldMember'
import { memberLists } from '../members/memberLists'
import { KinfoldExplainerModalCtrl } from './KinfoldExplainerModalCtrl'
import { KinfoldFilterCtrl } from './KinfoldFilterCtrl'

const {
  APP_STORAGE_KEYS: { KF_MEMBERS }, KINFOLD_ACTIVITY_CATEGORY, KINFOLD_MIXPANEL_TEXT, KINFOLD_RELATION_TYPES, KINFOLD_TABS,
  settings: { FORBIDDEN_CODE }, templateUrls, USER_INTERACTIONS,
} = OV_CONSTANTS
const QUERIES: Record<string, object> = { family: KINFOLD_RELATION_TYPES.FAMILY, friends: KINFOLD_RELATION_TYPES.FRIENDS }
const [ACTIVITY] = KINFOLD_TABS

/** What happened in the member's Kinfold, and who belongs to it. */
export function kinfoldActivityListCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, kinfoldService, mixPanelService, modalService, userInteractionService } = services
  const { rootScope } = Orvia
  const newest = latest()
  let isGone = false
  onScopeDispose(() => { isGone = true })
  const lists = memberLists()
  const usernames = () => String(params.filter ?? '').split(',').filter(Boolean)

  const vm = reactive({
    tabs: KINFOLD_TABS.map((tab) => ({ ...tab, count: 0 })),
    tab: ACTIVITY!.name,
    isBackEnabled: !!commonUtils.decodeParams(params.params).back,
    isBusy: false,
    apiError: undefined as Markup | undefined,
    lists,
    feed: loading(loadFeed),
    /** What the filter field says. */
    filterText: computed(() => {
      const members = JSON.parse(localStorage.getItem(KF_MEMBERS) ?? '[]') as KinfoldSwitchChoice[]
      const chosen = usernames()
      const isOfAll = !chosen.length || chosen.length === members.length
      return isOfAll ? translate('Viewing All Members')
        : members.filter(({ username }) => chosen.includes(username)).map(({ display_text }) => display_text).join(', ')
    }),
    isFiltered: computed(() => usernames().length > 0),
    openTab, openActivityFilterModal, acceptInvitation, declineInvitation, acknowledgeActivity, removeActivity, redirectPage,
    openLearnMoreModal, addKinfoldMember, kinfoldProfileRedirect, removeSuggestion: remove,
    goBack: () => { void commonUtils.goBackToState(params.params, 'dashboard') },
  })

  async function loadFeed() {
    clearKinfoldInviteData()
    try {
      return await kinfoldService.getActivityList<KinfoldActivity[]>(usernames())
    } catch (error) {
      if ((error as ApiError).status === FORBIDDEN_CODE && !isGone) void commonUtils.goToState('dashboard')
      throw error
    }
  }

  /** Answers whether it worked; what went wrong stands above the page. */
  async function attempt(request: () => Promise<unknown>, failure: string) {
    vm.apiError = undefined
    vm.isBusy = true
    try {
      await newest(request())
      return true
    } catch (error) {
      const isExpected = commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)
      if (!isExpected) vm.apiError = translateMarkup(failure)
      return false
    } finally {
      vm.isBusy = false
    }
  }

  function openTab(name: string) {
    if (name === 'addMember') return addKinfoldMember()
    // Wide screens show the members beside the feed.
    const tab = (rootScope.isMobileView && vm.tabs.find((one) => one.name === name)) || vm.tabs[0]!
    vm.tab = tab.name
    rootScope.pageTitle = translate(tab.title)
    if (params.tab !== tab.name) void noteInAddress({ tab: tab.name })
    const query = QUERIES[tab.name]
    if (query) kinfoldService.resetKinfoldInviteUpdatesCount(query).catch(() => {}).finally(() => { tab.count = 0 })
  }

  async function countUpdates(name: 'family' | 'friends') {
    const { updates_count } = await kinfoldService.getKinfoldInviteUpdatesCount<{ updates_count?: number }>(QUERIES[name]!)
    if (!updates_count) return
    vm.tabs.find((tab) => tab.name === name)!.count = updates_count
    await lists.reload()
  }

  async function openActivityFilterModal() {
    mixPanelService.trackEvent('Kinfold - Activity - Clicked Viewing All Members')
    const chosen = await modalService.open<string[]>({
      templateUrl: templateUrls.kinfoldFilterModal, controller: KinfoldFilterCtrl, size: 'SIZE_414',
      windowClass: 'animate-bottom', resolve: { chosen: usernames() },
    }).result.catch(() => undefined)
    if (!chosen) return
    await noteInAddress({ filter: chosen.join(',') || undefined })
    void vm.feed.load()
  }

  async function acceptInvitation(token: string) {
    let inviter: { first_name?: string, last_name?: string } | undefined
    const isAccepted = await attempt(async () => {
      ({ inviter } = await kinfoldService.inviteAcceptUsingToken(token) as { inviter?: typeof inviter })
    }, 'An error occurred while accepting invite. Please contact us at [[email]].')
    if (!isAccepted) return
    mixPanelService.trackEvent(KINFOLD_MIXPANEL_TEXT, { type: 'accept' })
    if (params.acceptInviteToken) void noteInAddress({ acceptInviteToken: undefined })
    const fullName = [inviter?.first_name, inviter?.last_name].filter(Boolean).join(' ')
    commonUtils.showSuccessToast(
      translate('Good health takes a village. Thanks for being part of the team supporting [[ fullName ]]!', { fullName }),
      translate('Great!  You’ve accepted the invitation.'))
    await kinfoldService.refreshKinfoldSwitchChoices().catch(() => {})
    void vm.feed.load()
    void lists.reload()
  }

  function declineInvitation({ details }: KinfoldActivity) {
    commonUtils.genericInfoModal({
      heading: translate('Are you sure you want to decline this invitation ?'), hideClose: true,
      buttons: [
        { id: 'decline-action', text: translate('Yes, I\'m Sure'), class: 'orvia-btns__primary', onClick: decline },
        { id: 'close-modal', text: translate('Cancel'), class: 'orvia-btns__secondary' },
      ],
    })
    async function decline() {
      const isDeclined = await attempt(() => kinfoldService.declineAcceptUsingToken(details.token!),
        'An error occurred while declining invite. Please contact us at [[email]].')
      if (!isDeclined) return
      mixPanelService.trackEvent(KINFOLD_MIXPANEL_TEXT, { type: 'decline' })
      void vm.feed.load()
    }
  }

  async function acknowledgeActivity(activity: KinfoldActivity) {
    const isDone = await attempt(() => kinfoldService.acknowledgeActivity(activity.details.id!),
      'An error occurred while acknowledging. Please contact us at [[email]].')
    if (isDone) vm.feed.data = vm.feed.data?.filter(({ id }) => id !== activity.id)
  }

  async function removeActivity(id: number) {
    const isRemoved = await attempt(() => kinfoldService.removeActivity(id),
      'An error occurred while fetching data. Please contact us at [[email]].')
    if (isRemoved) void vm.feed.load()
  }

  function redirectPage({ category, details: { redirect_url } }: KinfoldActivity) {
    const { FAMILY_SUGGESTION, KINFOLD_INVITE } = KINFOLD_ACTIVITY_CATEGORY
    if (redirect_url && category !== FAMILY_SUGGESTION && category !== KINFOLD_INVITE) {
      commonUtils.completeTask(redirect_url, 'kinfold')
    }
  }

  function openLearnMoreModal() {
    mixPanelService.trackEvent('Kinfold - Activity - Clicked Learn More')
    kinfoldService.showLearnMoreModal()
  }

  function addKinfoldMember(relationBeingAdded?: string) {
    clearKinfoldInviteData()
    const own = { ...params }
    void commonUtils.goToState(
      'add_kinfold_member', { relationBeingAdded }, 'kinfold', own, { finalSuccessState: 'kinfold', params: own })
  }

  async function remove(member: KinfoldMember) {
    let outcome: Awaited<ReturnType<typeof removeSuggestion>>
    const isDone = await attempt(async () => { outcome = await removeSuggestion(member) },
      'An error occurred while removing member. Please contact us at [[email]].')
    if (!isDone || !outcome) return
    if (outcome === 'invite') void kinfoldProfileRedirect(member)
    void lists.reload()
  }

  openTab(String(params.tab))
  // Links from outside leave the screen as it is.
  watch(() => params.tab, (name) => { if (name !== vm.tab) openTab(String(name)) })
  for (const name of ['family', 'friends'] as const) countUpdates(name).catch(() => {})
  if (params.acceptInviteToken) void acceptInvitation(String(params.acceptInviteToken))
  else {
    void userInteractionService.openExplainerModal(USER_INTERACTIONS.SHOW_KINFOLD_EXPLAINER_MODAL, {
      templateUrl: templateUrls.simpleExplainerModal, controller: KinfoldExplainerModalCtrl, size: 'SIZE_400',
      windowClass: 'animate-bottom',
    })
  }
  return vm
}
export type kinfoldActivityListCtrl = ReturnType<typeof kinfoldActivityListCtrl>
