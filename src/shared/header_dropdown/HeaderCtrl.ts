import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { runController } from '@/core/screens'
import { sameSession } from '@/core/storage/sameSession'
import { kinfoldMembers } from '../commonUtils/member/kinfoldMembers'
import type { KinfoldSwitchChoice } from '../records/kinfoldMember'

const storedMembers = () => kinfoldMembers.get() ?? []

/** The account that is open, and the switch to others. */
export function HeaderCtrl({ accountsService, appStorage, kinfoldFactory, kinfoldService, mixPanelService }: Services) {
  const vm = reactive({
    profileData: accountsService.getOrUpdateProfileData(),
    members: storedMembers(),
    currentMember: undefined as KinfoldSwitchChoice | undefined,
    name: '' as string | undefined,
    /** The list of accounts couldn't be loaded, so only `name` is known. */
    hasNoList: false,
    statusIsOpen: false,
    loadHeaderData, selectCurrentMember, openKfSwitcherModal,
  })
  const userInfo = () => appStorage.get<UserInfo>('user_info')

  async function loadHeaderData(useCache = false) {
    const goesOn = sameSession()
    const profile = await accountsService.getProfile(useCache).catch(() => undefined)
    // After sign-out or a switch of accounts the answer is outdated.
    if (!profile || !goesOn()) return
    vm.profileData = accountsService.getOrUpdateProfileData(profile)
  }

  function selectCurrentMember(members = storedMembers()) {
    const user = userInfo()
    vm.members = members
    vm.name = user?.first_name
    vm.currentMember = members.find(({ username }) => username === (user?.uuid ?? members[0]!.username))
    Orvia.rootScope.currentUserRelation = vm.currentMember?.relationship
  }

  function openKfSwitcherModal() {
    const { DASHBOARD_MIXPANEL_TEXT } = OV_CONSTANTS
    if (!isVelmont()) mixPanelService.trackEvent(`${DASHBOARD_MIXPANEL_TEXT} - Dashboard - Clicked My Account`)
    vm.statusIsOpen = true
    const closed = () => { vm.statusIsOpen = false }
    kinfoldFactory.openKfSwitcherModal().result.then(closed, closed)
  }

  function start() {
    selectCurrentMember()
    void loadHeaderData(true)
    vm.hasNoList = false
    if (!vm.members.length) kinfoldService.getKinfoldSwitchChoices().catch(() => { vm.hasNoList = true })
  }
  Orvia.listen('isLoggedIn', (isSignedIn) => {
    vm.profileData = {}
    if (isSignedIn) start()
    else selectCurrentMember([])
  })
  Orvia.listen('updateKinfoldSwitchData', ({ kinfoldData }) => selectCurrentMember(kinfoldData))
  Orvia.listen('profileImageUpdate', () => {
    void loadHeaderData()
    kinfoldService.refreshKinfoldSwitchChoices().catch(() => {})
  })
  // Each new page reads the profile again, in case it failed before.
  router.transitionService.onSuccess({}, () => { if (appStorage.get('auth_token')) void loadHeaderData(true) })
  if (appStorage.get('auth_token')) start()
  return vm
}
export type HeaderCtrl = ReturnType<typeof HeaderCtrl>

let account: HeaderCtrl | undefined
/** Header and dashboard share one controller, which lives as long as the page. */
export const useAccount = () => account ??= runController(HeaderCtrl, { params: {} }).vm as HeaderCtrl

declare module '@/core/orvia' {
  interface AppEvents {
    /** The profile changed, or the account was switched. */
    profileImageUpdate: []
  }
}
