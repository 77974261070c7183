import { computed, reactive, shallowRef, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { Loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack, openPage, openPath } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import type { ScreenInputs } from '@/core/screens'
import { allSent, isLost, sending, sendQuietly, whenSent } from '@/core/sending/sending'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { inBrowser, inTab } from '@/core/storage/stored'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import { whenBackInFront } from '@/core/whenBackInFront'
import { whileHere } from '@/core/whileHere'
import { kinfoldMembers } from '@/shared/commonUtils/member/kinfoldMembers'
import type { KinfoldActivity, KinfoldMember } from '@/shared/records/kinfoldMember'
import { clearKinfoldInviteData } from '../flow/inviteDraft'
import { kinfoldProfileRedirect } from '../flow/openMember'
import { removeSuggestion } from '../flow/removeSuggestion'
import { leaveIfClosed, memberLists } from '../members/memberLists'
import { KinfoldExplainerModalCtrl } from './KinfoldExplainerModalCtrl'
import { KinfoldFilterCtrl } from './KinfoldFilterCtrl'

const {
  KINFOLD_ACTIVITY_CATEGORY, KINFOLD_MIXPANEL_TEXT, KINFOLD_RELATION_TYPES, KINFOLD_TABS, settings: { BAD_REQUEST }, templateUrls,
  USER_INTERACTIONS,
} = OV_CONSTANTS
const QUERIES: Record<string, object> = { family: KINFOLD_RELATION_TYPES.FAMILY, friends: KINFOLD_RELATION_TYPES.FRIENDS }
const [ACTIVITY] = KINFOLD_TABS
/** Plain notices may come without `details`. */
type GivenActivity = Omit<KinfoldActivity, 'details'> & Partial<Pick<KinfoldActivity, 'details'>>
/** For changes that can safely be sent twice. */
const changing = (failure: string, refused?: (error: ApiError) => string | undefined) => sending(() => translateMarkup(failure), {
  mayRepeat: true, outcomes: refused && { [BAD_REQUEST]: (error) => refused(error) ?? translateMarkup(failure) },
})
/** Tokens accepted or being accepted. "Back" may open an e-mail's link again, but a token works once. */
const accepted = new Set<string>()
forgetWithMember({ forget: () => accepted.clear() })
/** Tokens that were sent, also before a reload. If one is refused the second time, the first try has worked. */
const sent = inTab<string[]>('sentInvitations')
/** Tokens accepted in any tab: each click on an e-mail's link opens a new tab. */
const taken = inBrowser<string[]>('acceptedInvitations')

export function kinfoldActivityListCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, kinfoldService, mixPanelService, modalService, userInteractionService } = services
  const { rootScope } = Orvia
  const here = whileHere()
  const lists = memberLists(leaveIfClosed)
  /** The accounts to filter by. After sign-in they may arrive later than the screen. */
  const accounts = shallowRef(kinfoldMembers.get() ?? [])
  Orvia.listen('updateKinfoldSwitchData', ({ kinfoldData }) => { accounts.value = kinfoldData })
  /** Usernames whose activity shows; none means all. Members who have left the family are dropped. */
  const usernames = () => String(params.filter ?? '').split(',').filter((chosen) =>
    chosen && (!accounts.value.length || accounts.value.some(({ username }) => username === chosen)))

  const changes = {
    accepting: changing('An error occurred while accepting invite. Please contact us at [[email]].', lookAgain),
    declining: changing('An error occurred while declining invite. Please contact us at [[email]].', lookAgain),
    acknowledging: changing('An error occurred while acknowledging. Please contact us at [[email]].'),
    removing: changing('An error occurred while fetching data. Please contact us at [[email]].'),
    dropping: changing('An error occurred while removing member. Please contact us at [[email]].'),
  }

  const vm = reactive({
    tabs: KINFOLD_TABS.map((tab) => ({ ...tab, count: 0, isCounted: false })),
    tab: ACTIVITY!.name,
    isBackEnabled: !!readWayBack().back,
    lists,
    feed: loading(loadFeed),
    /** The numbers of new members on the tabs. */
    updates: loading(() => Promise.all([countUpdates('family'), countUpdates('friends')])),
    /** The members to switch to, loaded again once an invitation was accepted. */
    choices: undefined as Loading<unknown> | undefined,
    filterText: computed(() => {
      const chosen = usernames()
      const isOfAll = !chosen.length || chosen.length === accounts.value.length
      return isOfAll ? translate('Viewing All Members')
        : accounts.value.filter(({ username }) => chosen.includes(username)).map(({ display_text }) => display_text).join(', ')
    }),
    /** An empty feed needs no filter. While the next feed loads, the field stays as it was. */
    canFilter: computed((could?: boolean): boolean =>
      usernames().length > 0 || (vm.feed.data ? vm.feed.data.length > 0 : vm.feed.isLoading && !!could)),
    ...changes,
    openTab, openActivityFilterModal, acceptInvitation, declineInvitation, acknowledgeActivity, removeActivity, redirectPage,
    openLearnMoreModal, addKinfoldMember, kinfoldProfileRedirect, removeSuggestion: remove,
    goBack: () => { void leadBack('dashboard') },
  })

  /** The feed reports who joins or leaves, so the lists reload with it. */
  function reload() {
    void vm.feed.load()
    void lists.reload()
  }

  /** A refused invitation was answered in another tab or taken back, so reload the lists. Returns the platform's reason. */
  function lookAgain(error: ApiError) {
    reload()
    return Object.values(refusalsOf(error))[0]
  }

  async function readFeed(chosen: string[]): Promise<KinfoldActivity[]> {
    const activities = await kinfoldService.getActivityList<GivenActivity>(chosen)
    return activities.map((activity) => ({ ...activity, details: activity.details ?? {} }))
  }
  function loadFeed() {
    clearKinfoldInviteData()
    return here(readFeed(usernames())).catch(leaveIfClosed)
  }

  /** Removes answered cards before the new feed arrives, so that a second press can't answer them again. */
  function takeAway(isAnswered: (activity: KinfoldActivity) => boolean) {
    vm.feed.data = vm.feed.data?.filter((activity) => !isAnswered(activity))
  }

  function openTab(name: string) {
    if (name === 'addMember' && rootScope.isMobileView) return addKinfoldMember()
    for (const change of Object.values(changes)) change.failure = undefined
    // Wide screens have no tabs: the members show beside the feed.
    const tab = (rootScope.isMobileView && vm.tabs.find((one) => one.name === name)) || vm.tabs[0]!
    if (vm.tab !== tab.name && tab.name === ACTIVITY!.name) void vm.feed.load()
    vm.tab = tab.name
    rootScope.pageTitle = translate(tab.title)
    if (params.tab !== tab.name) void noteInAddress({ tab: tab.name })
    if (tab.isCounted) markSeen(tab)
  }

  function markSeen(tab: typeof vm.tabs[number]) {
    const query = QUERIES[tab.name]
    if (query) sendQuietly(kinfoldService.resetKinfoldInviteUpdatesCount(query).finally(() => { tab.count = 0 }))
  }

  async function countUpdates(name: 'family' | 'friends') {
    const tab = vm.tabs.find((one) => one.name === name)!
    const { updates_count } = await kinfoldService.getKinfoldInviteUpdatesCount<{ updates_count?: number }>(QUERIES[name]!)
      .finally(() => {
        // Only mark new members as seen once they are counted. Otherwise they count as 0, and the list doesn't reload.
        tab.isCounted = true
        if (name === vm.tab) markSeen(tab)
      })
    if (!updates_count) return
    if (name !== vm.tab) tab.count = updates_count
    await lists.reload()
  }

  async function openActivityFilterModal() {
    mixPanelService.trackEvent('Kinfold - Activity - Clicked Viewing All Members')
    const chosen = await modalService.open({
      templateUrl: templateUrls.kinfoldFilterModal, controller: KinfoldFilterCtrl, resolve: { chosen: usernames() },
    }).result.catch(() => undefined)
    if (!chosen) return
    if (chosen.join() === usernames().join()) void vm.feed.load()
    else void noteInAddress({ filter: chosen.join() || undefined })
  }

  async function accept(token: string) {
    const before = sent.get() ?? []
    const isSecondTime = before.includes(token)
    if (!isSecondTime) sent.set([...before, token])
    accepted.add(token)
    const answer = await kinfoldService.inviteAcceptUsingToken(token).catch((error: ApiError) => {
      if (error.status === BAD_REQUEST && (isSecondTime || taken.get()?.includes(token))) return undefined
      accepted.delete(token)
      if (!isSecondTime && !isLost(error)) sent.set((sent.get() ?? []).filter((one) => one !== token))
      throw error
    })
    if (!answer) return ''
    taken.set([...taken.get() ?? [], token])
    mixPanelService.trackEvent(KINFOLD_MIXPANEL_TEXT, { type: 'accept' })
    return [answer.inviter?.first_name, answer.inviter?.last_name].filter(Boolean).join(' ')
  }
  /** After a lost answer: whether the invitation is still in the feed, where it stays until it is answered. */
  async function isWaiting(token: string) {
    return (await readFeed([])).some(({ details }) => details.token === token)
  }
  /** Invitations sent only by e-mail are never in the feed, so accept them again: a refusal then means that the first try worked. */
  const findAccepted = async (token: string) => await isWaiting(token) ? undefined : accept(token)

  const thank = (fullName: string) =>
    fullName && translate('Good health takes a village. Thanks for being part of the team supporting [[ fullName ]]!', { fullName })

  async function acceptInvitation(token: string) {
    // If an earlier try is still being sent, wait for it: this one is only sent if that fails.
    if (accepted.has(token)) await here(allSent())
    if (accepted.has(token)) return void noteInAddress({ acceptInviteToken: undefined })
    return vm.accepting.send(() => accept(token), (fullName) => {
      if (params.acceptInviteToken) void noteInAddress({ acceptInviteToken: undefined })
      commonUtils.showSuccessToast(thank(fullName), translate('Great!  You’ve accepted the invitation.'))
      takeAway(({ details }) => details.token === token)
      reload()
      vm.choices = loading(() => here(kinfoldService.getKinfoldSwitchChoices()).catch(leaveIfClosed))
    }, { about: token, found: () => findAccepted(token), success: thank })
  }

  function declineInvitation({ details: { token } }: KinfoldActivity) {
    function decline() {
      return vm.declining.send(async () => {
        await kinfoldService.declineAcceptUsingToken(token!)
        mixPanelService.trackEvent(KINFOLD_MIXPANEL_TEXT, { type: 'decline' })
      }, () => {
        takeAway(({ details }) => details.token === token)
        void vm.feed.load()
      }, { about: token, found: async () => await isWaiting(token!) ? undefined : true })
    }
    commonUtils.genericInfoModal({
      heading: translate('Are you sure you want to decline this invitation ?'), hideClose: true,
      buttons: [
        { id: 'decline-action', text: translate('Yes, I\'m Sure'), class: 'orvia-btns__primary', onClick: decline },
        { id: 'close-modal', text: translate('Cancel'), class: 'orvia-btns__secondary' },
      ],
    })
  }

  function acknowledgeActivity({ details, id }: KinfoldActivity) {
    return vm.acknowledging.send(() => kinfoldService.acknowledgeActivity(details.id!), () => {
      takeAway((one) => one.id === id)
      // A feed that was requested before the answer still has the card, so request it again.
      if (vm.feed.isLoading) void vm.feed.load()
    }, { about: id })
  }

  function removeActivity(id: number) {
    return vm.removing.send(() => kinfoldService.removeActivity(id), () => {
      takeAway((one) => one.id === id)
      void vm.feed.load()
    }, { about: id })
  }

  function redirectPage({ category, details: { redirect_url } }: KinfoldActivity) {
    const { FAMILY_SUGGESTION, KINFOLD_INVITE } = KINFOLD_ACTIVITY_CATEGORY
    if (redirect_url && category !== FAMILY_SUGGESTION && category !== KINFOLD_INVITE) {
      openPath(redirect_url)
    }
  }

  function openLearnMoreModal() {
    mixPanelService.trackEvent('Kinfold - Activity - Clicked Learn More')
    kinfoldService.showLearnMoreModal()
  }

  async function addKinfoldMember(relationBeingAdded?: string) {
    clearKinfoldInviteData()
    // The address may have `tab=addMember`, which "Back" would open again.
    if (params.tab !== vm.tab) await noteInAddress({ tab: vm.tab })
    void openPage('add_kinfold_member', { relationBeingAdded }, { waits: true })
  }

  async function remove(member: KinfoldMember) {
    if (await removeSuggestion(member, vm.dropping, reload)) void kinfoldProfileRedirect(member)
  }

  openTab(String(params.tab))
  // The feed still has an invitation whose answer is being sent, so it reloads afterwards.
  whenSent(() => vm.feed.load())
  // Outside links may change `tab` without opening the screen anew.
  watch(() => params.tab, (name) => { if (name !== vm.tab) openTab(String(name)) })
  whenBackInFront(async () => ({ before: vm.feed.data, data: await readFeed(usernames()) }), ({ before, data }) => {
    // Skip this answer if the member has answered or filtered something meanwhile.
    if (vm.feed.isLoading || vm.feed.data !== before) return
    Object.assign(vm.feed, { data, error: undefined })
    void lists.reload()
  })
  watch(() => usernames().join(), () => {
    // Clear the old feed, which would show under the newly chosen names.
    vm.feed.data = undefined
    void vm.feed.load()
  })
  // Turning a tablet may hide the tabs, so open the feed then.
  watch(() => rootScope.isMobileView, () => openTab(vm.tab))
  watch(() => params.acceptInviteToken, (token) => { if (token) void acceptInvitation(String(token)) })
  const answered = params.acceptInviteToken ? here(acceptInvitation(String(params.acceptInviteToken))) : undefined
  // The introduction explains the feed, so it waits until that tab is open.
  watch(() => vm.tab, async () => {
    await answered
    if (vm.tab !== ACTIVITY!.name) return
    void userInteractionService.openExplainerModal(USER_INTERACTIONS.SHOW_KINFOLD_EXPLAINER_MODAL, {
      templateUrl: templateUrls.simpleExplainerModal, controller: KinfoldExplainerModalCtrl, size: 'SIZE_400',
    })
  }, { immediate: true })
  return vm
}
export type kinfoldActivityListCtrl = ReturnType<typeof kinfoldActivityListCtrl>
