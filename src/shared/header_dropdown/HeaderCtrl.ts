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

/** Whose account shows, and the way to the others. */
export function HeaderCtrl({ accountsService, appStorage, kinfoldFactory, kinfoldService, mixPanelService }: Services) {
  const vm = reactive({
    profileData: accountsService.getOrUpdateProfileData(),
    members: storedMembers(),
    currentMember: undefined as KinfoldSwitchChoice | undefined,
    /** First name of the acting member. */
    name: '' as string | undefined,
    /** Then only the name is known. */
    hasNoList: false,
    statusIsOpen: false,
    loadHeaderData, selectCurrentMember, openKfSwitcherModal,
  })
  const userInfo = () => appStorage.get<UserInfo>('user_info')

  async function loadHeaderData(useCache = false) {
    const goesOn = sameSession()
    const profile = await accountsService.getProfile(useCache).catch(() => undefined)
    // An answer that comes after sign-out or a switch belongs to nobody here any more.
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
  // What couldn't be read before may be there now.
  router.transitionService.onSuccess({}, () => { if (appStorage.get('auth_token')) void loadHeaderData(true) })
  if (appStorage.get('auth_token')) start()
  return vm
}
export type HeaderCtrl = ReturnType<typeof HeaderCtrl>

let account: HeaderCtrl | undefined
/** The header and the dashboard show the same account. It is followed as long as the page lives. */
export const useAccount = () => account ??= runController(HeaderCtrl, { params: {} }).vm as HeaderCtrl

declare module '@/core/orvia' {
  interface AppEvents {
    /** The profile changed, or another member is acted for. */
    profileImageUpdate: []
  }
}
