/*
 * Drives the dialog in which a member switches to another account, opens their own pages or logs
 * out. Loading starts at once: stored members show first, then the profile, the rights and, if
 * needed, a requested list fill the shared `vm`. The links are derived from the rights each time
 * they are read. Actions that leave the page go through `leavePage`, which may ask about unsaved
 * input first, and their events are sent before that question.
 */
import { reactive } from 'vue'
import { leavePage } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import type { ModalInstance } from '@/core/modal/modalService'
import { leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import { sending, sentBeforeSignOut } from '@/core/sending/sending'
import { toDay } from '@/core/texts/days'
import moment from '@/core/texts/moment'
import type { ChildAccount } from '@/modules/kinfold/kinfoldFactory'
import { kinfoldMembers } from '@/shared/commonUtils/member/kinfoldMembers'
import type { KinfoldSwitchChoice } from '@/shared/records/kinfoldMember'

const {
  ADULT_AGE, DEFAULT_KINFOLD_TERM, KINFOLD_CHILDREN_RELATION, KINFOLD_INVITE_STATUS, KINFOLD_MEMBER_STATUS, SWITCHER_MIXPANEL_TEXT,
  templateUrls,
} = OV_CONSTANTS

/**
 * The test is whether the status is a key of the table; the value behind the key plays no part.
 */
export const canSwitchTo = ({ status }: KinfoldSwitchChoice) => status in KINFOLD_MEMBER_STATUS
/** A child that has come of age: the parent hands the account over, or signs for it. */
export const isInTransfer = ({ status }: KinfoldSwitchChoice) => status === KINFOLD_INVITE_STATUS.PENDING_TRANSFER

/** "My Account": the open account, others to switch to, and links to the member's own pages. */
export function kfSwitcherModalCtrl(services: Services, { modalInstance }: { modalInstance: ModalInstance }) {
  const { appStorage, commonUtils, kinfoldFactory, kinfoldService, mixPanelService } = services
  const vm = reactive({
    currentMember: undefined as KinfoldSwitchChoice | undefined,
    members: [] as KinfoldSwitchChoice[],
    profileData: undefined as MemberProfile['user'],
    hasKinfold: false,
    kinfoldTerm: '',
    ajaxLoading: true,
    isLoggingOut: false,
    apiError: false,
    kinfoldSwitchError: undefined as string | undefined,
    switching: sending(() => undefined),
    close,
    // The reminder is only another dialog over the page, so it needs no question about unsaved
    // input. For an adult age of 18, a child who turns 18 tomorrow gets the reminder, while one
    // whose birthday is today is opened like other members.
    remind: (member: KinfoldSwitchChoice) => isMinorChild(member) ? openReminder(member) : leavePage(() => openMember(member)),
    manageAccount: (member: KinfoldSwitchChoice) => leavePage(() => manageAccount(member)),
    selectMember(member: KinfoldSwitchChoice) {
      // Tracked before the question about leaving, so the press counts even if the member stays.
      track(`${SWITCHER_MIXPANEL_TEXT} - My Account - Clicked ${vm.kinfoldTerm} Member`)
      return leavePage(() => switchTo(member), true)
    },
    /** Whether the links to Kinfold show. Helpers may lack the right to it. */
    get managesKinfold(): boolean {
      // Permissions without a restricted section count as no right to read it.
      return vm.hasKinfold && !!kinfoldService.getKinfoldSectionPermissions().restrictedSection?.read
    },
    /** Links that the current rights allow, and "Log Out". */
    get ways() {
      // As a getter this is worked out again when `hasKinfold` or the term changes, so links
      // appear once the requests have answered.
      const { managesKinfold } = vm
      const { digitalWallet: wallet, profileSettings: profile } = kinfoldService.getKinfoldSectionPermissions()
      return [
        {
          id: 'my-profile', text: 'My Profile', icon: 'people-useroutline', event: 'My Account - My Account - Clicked My Profile',
          open: () => openOwn('my_profile'), shows: profile?.read,
        },
        { id: 'digital-wallet', text: 'Digital Wallet', icon: 'digital-wallet', open: openWallet, shows: wallet?.read },
        { id: 'open-kinfold', text: vm.kinfoldTerm, icon: 'people-kinfold', open: openKinfold, shows: managesKinfold },
        { id: 'add-member', text: 'Add Member', icon: 'add', open: () => openOwn('add_kinfold_member'), shows: managesKinfold },
        { id: 'logout', text: 'Log Out', icon: 'sign-out', event: 'My Account - Logout - Clicked Logout', open: logout, isForGood: true, shows: true },
      ].filter(({ shows }) => shows).map(({ event, isForGood, open, ...way }) => ({
        ...way,
        // The wrapper replaces the plain `open` of each link, so the event and the question about
        // leaving can't be skipped. Only "Log Out" passes `true` for leaving for good.
        open() {
          if (event) track(event)
          return leavePage(open, isForGood)
        },
      }))
    },
  })

  /** Shows that the list failed to load. Nothing else would report it. */
  function listFailed() {
    // The empty list turns the failure into a normal result, so the check of the outcomes would
    // miss it. This flag is what remains of it.
    vm.apiError = true
    return []
  }
  async function load() {
    // Stored members show first, so helpers can switch back to their own account even if the requests fail.
    show(kinfoldMembers.get() ?? [])
    // The two requests are independent, and a failure of one must not throw away what the other
    // brings.
    const outcomes = await Promise.allSettled([
      services.profileService.getProfile().then(({ user }) => { vm.profileData = user }),
      services.dynamicSettingsService.memberDynamicSettings().then(async ({ member_permissions }) => {
        vm.hasKinfold = !!member_permissions?.kinfold_permission
        // Stored members win over a request, and without the permission no request is made.
        show(kinfoldMembers.get() ?? (vm.hasKinfold ? await kinfoldService.getKinfoldSwitchChoices().catch(listFailed) : []))
      }),
    ])
    // `||=` keeps an error that `listFailed` has already set. Failures with an expected status
    // stay silent, while an error without a status counts as unexpected.
    vm.apiError ||= outcomes.some((one) => one.status === 'rejected'
      && !commonUtils.getExpectedExceptionStatusCodes().includes((one.reason as ApiError).status))
    vm.ajaxLoading = false
  }
  // This has to come after `vm` is created, because the stored members are written into it before
  // the first `await`.
  void load()
  // The term is an empty string until this settles. A failed request gives the default term and
  // does not set `apiError`.
  void kinfoldService.getKinfoldTerm().catch(() => DEFAULT_KINFOLD_TERM).then((term) => { vm.kinfoldTerm = term })

  function show(members: KinfoldSwitchChoice[]) {
    // Without stored user info the first member counts as the acting one. With "alma", "cora" and
    // "dan" and the uuid of "cora", the current member is "cora" and the list holds the other two.
    // If nobody matches, there is no current member and the list holds everyone.
    const acting = appStorage.get<UserInfo>('user_info')?.uuid ?? members[0]?.username
    vm.currentMember = members.find(({ username }) => username === acting)
    vm.members = members.filter(({ username }) => username !== acting)
  }

  function track(event: string) {
    if (!isVelmont()) mixPanelService.trackEvent(event)
  }

  function close() {
    track('My Account - My Account - Clicked x')
    modalInstance.dismiss()
  }

  async function switchTo(member: KinfoldSwitchChoice) {
    // A falsy result from `switchUser` leaves the dialog open and sends no broadcast.
    if (!canSwitchTo(member) || !await kinfoldFactory.switchUser(member, vm, modalInstance)) return
    Orvia.broadcast('profileImageUpdate')
    modalInstance.close()
  }

  function openMember({ invite_id: inviteId, kinfold_invitee_id: kinfoldID }: KinfoldSwitchChoice) {
    if (kinfoldID) void openPage('kinfold_profile', { kinfoldID }, { endsFlow: true })
    // Without `kinfold_invitee_id` there is only an invitation so far.
    else void openPage('kinfold_permission', { inviteId }, { endsFlow: true })
    modalInstance.close()
  }

  function openReminder(member: KinfoldSwitchChoice) {
    // The dialog takes the child under other field names; the member's `username` becomes its
    // `uuid`.
    const { display_text: name, gender_code: gender, username: uuid, email, age, invitee_date_of_birth } = member
    services.modalService.open({
      templateUrl: templateUrls.kinfoldAccountManagement, controller: 'AccountManagementCtrl',
      resolve: { child: { name, gender, uuid, email, age, invitee_date_of_birth } satisfies ChildAccount },
    })
    modalInstance.close()
  }

  function manageAccount({ username, invitee_date_of_birth, invite_id, relation_category }: KinfoldSwitchChoice) {
    // The draft carries the child's details over to the attestation page.
    const draft = { related_member_username: username, invitee_date_of_birth, invite_id, relation_category }
    void leaveFor('add_parent_attestation', { draft })
    modalInstance.close()
  }

  function openKinfold() {
    void openPage('kinfold', {}, { endsFlow: true })
    modalInstance.close()
  }

  function openOwn(page: 'add_kinfold_member' | 'my_profile') {
    // On the page already, there is nothing to load. On mobile only an open menu is toggled,
    // because toggling a closed one would open it.
    if (router.globals.current.name === page) {
      if (Orvia.rootScope.isMobileView && Orvia.rootScope.toggle) commonUtils.toggleMenu()
    } else void leaveFor(page, {}, { reload: true })
    modalInstance.close()
  }
  function openWallet() {
    void leaveFor('id_cards', {}, { reload: true })
    modalInstance.close()
  }

  async function logout() {
    // The `await` below leaves time for a second press, which must not start another logout.
    if (vm.isLoggingOut) return
    vm.isLoggingOut = vm.ajaxLoading = true
    await sentBeforeSignOut()
    Orvia.rootScope.toggle = false
    // Close the dialog before the logout, so that its analytics event still counts for the member.
    close()
    services.accountsService.logout()
    services.loginFactory.endChat()
  }

  return vm
}
export type kfSwitcherModalCtrl = ReturnType<typeof kfSwitcherModalCtrl>

/** Minors are invited through their parent. */
const isMinorChild = ({ invitee_date_of_birth: born, relation_category }: KinfoldSwitchChoice) =>
  relation_category === KINFOLD_CHILDREN_RELATION && !!toDay(born)?.isAfter(moment().subtract(ADULT_AGE, 'years'), 'day')
