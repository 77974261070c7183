import { nextTick, onScopeDispose, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import type { ScreenInputs } from '@/core/screens'
import { sameSession } from '@/core/storage/sameSession'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { goToAttestationPage, showAboveAgeOfConsentChildManageModal } from '../flow/childDialogs'
import { confirmLeaving } from '../flow/confirmLeaving'
import { endingBefore, goToAddMemberFlowFinalSuccessState, leaveFlow } from '../flow/endFlow'
import { clearKinfoldInviteData, getKinfoldInviteData, setKinfoldInviteData } from '../flow/inviteDraft'
import { removeSuggestion } from '../flow/removeSuggestion'
import type { KinfoldInviteDraft, KinfoldMember, KinfoldRelationshipChoice, KinfoldSwitchChoice } from '../kinfoldMember'
import { validatedPermissions } from '../permissions/grants'
import { sendPermissionUpdate, updatePermissionsQueue } from '../permissions/permissionQueue'
import type { PermissionTarget } from '../permissions/permissionQueue'
import { useGrants } from './useGrants'

const {
  KINFOLD_INVITE_STATUS: STATUS, KINFOLD_MEMBER_STATUS, KINFOLD_MIXPANEL_TEXT, KINFOLD_OTHER_RELATION, NO_PERMISSION_ID,
  settings: { FORBIDDEN_CODE, NOT_FOUND }, templateUrls, USER_INTERACTIONS,
} = OV_CONSTANTS
const EVENT = 'Onboarding - Grow Your Kinfold - '
const FAILED = 'An error occurred while updating member\'s permissions.[[aTag]] Please refresh [[aTagEnd]]. If problem persists, please contact us at [[email]].'

/** A relation comes as its record or as a text, and goes out as its id. */
export const relationKey = ({ relationship, relationship_raw, subscriber_relation_raw }: KinfoldInviteDraft) =>
  typeof relationship === 'object' ? relationship.id : relationship_raw || relationship || subscriber_relation_raw || ''

/** Decides what one member of the Kinfold may see, and invites those who don't belong to it yet. */
export function KinfoldProfileCtrl(services: Services, { params }: ScreenInputs) {
  const { checkUnsavedForms, commonUtils, kinfoldFactory, kinfoldService, mixPanelService, modalService } = services
  const kinfoldID = Number(params.kinfoldID) || undefined
  const inviteId = Number(params.inviteId) || undefined
  const isAdding = !!params.addingNewMember
  const draft = getKinfoldInviteData()
  const newest = latest()
  const isHere = sameSession()
  let choice: KinfoldSwitchChoice | undefined
  let isGone = false

  const vm = reactive({
    isAdding,
    isNew: !kinfoldID && !inviteId,
    ajaxLoading: true,
    apiError: undefined as string | Markup | undefined,
    /** Of a switch to the member's account. */
    kinfoldSwitchError: undefined as string | undefined,
    member: undefined as KinfoldInviteDraft | undefined,
    isFriend: false,
    showPermissions: true,
    permissionRequiredError: false,
    canViewAccount: false,
    canBeRemoved: false,
    sendButtonText: undefined as string | undefined,
    grants: useGrants(save, keep),
    goBack, cancel, inviteMember, removeKinfoldMember, viewAccount, openSensitiveDataInfoModal, handleMixPanelEvent,
  })

  function handleMixPanelEvent(action: string) { mixPanelService.trackEvent(`${EVENT}Add Family Member - ${action}`) }

  function fail(error: unknown, text = FAILED) {
    const { status } = error as ApiError
    if (status === NOT_FOUND) void commonUtils.goToState('kinfold', { tab: 'family' })
    if (status === FORBIDDEN_CODE) void commonUtils.goToState('dashboard')
    const isExpected = commonUtils.getExpectedExceptionStatusCodes().includes(status)
    vm.apiError = refusalsOf(error)[''] ?? (isExpected ? undefined : translateMarkup(text))
    vm.ajaxLoading = false
  }

  async function load() {
    const stored = localStorage.getItem(OV_CONSTANTS.APP_STORAGE_KEYS.KF_MEMBERS)
    const record = kinfoldID ? kinfoldService.getKinfoldMemberProfile(kinfoldID)
      : inviteId ? kinfoldService.kinfoldInviteProfile(inviteId) : draft
    try {
      const [sections, relations, member, accounts] = await newest(Promise.all([
        kinfoldService.getKinfoldSectionChoices(), kinfoldService.getKinfoldRelationshipChoices(), record,
        stored ? JSON.parse(stored) as KinfoldSwitchChoice[] : kinfoldService.getKinfoldSwitchChoices(),
      ]))
      choice = accounts.find(({ username }) => !!username && username === member!.username)
      vm.canViewAccount = !!choice
      show({ ...member! }, relations)
      const { invite_permissions, is_editable, permissions = invite_permissions, sensitive_data_access } = member!
      vm.grants.start(sections, permissions, sensitive_data_access, is_editable !== false)
      checkUnsavedForms.originalData.selected = { ...vm.grants.selected }
      checkUnsavedForms.updatedData.selected = { ...vm.grants.selected }
      vm.ajaxLoading = false
    } catch (error) {
      fail(error)
    }
  }

  /** Somebody else's address must never get in here, and two missing ids don't make one person. */
  const isAboutThem = () => !!draft && (kinfoldID ? draft.kinfold_id === kinfoldID : !!inviteId && draft.invite_id === inviteId)

  function show(member: KinfoldInviteDraft, relations: KinfoldRelationshipChoice[]) {
    const { first_name, is_editable, is_removable, last_name, status } = member
    if (!vm.isNew) {
      Object.assign(member, {
        invitee_first_name: first_name || member.invitee_first_name, invitee_last_name: last_name || member.invitee_last_name,
      })
    }
    if (kinfoldID) member.invitee_member_username = member.username ?? undefined
    if (isAboutThem() && draft!.invitee_email) member.invitee_email = draft!.invitee_email
    vm.member = member

    const relation = relationKey(member).toLowerCase()
    vm.isFriend = relations.some(({ category, display_text, id }) => category === KINFOLD_OTHER_RELATION
      && [id, display_text].some((text) => text.toLowerCase() === relation))
    const kind = vm.isFriend ? 'Friend' : 'Family Member'
    Orvia.rootScope.pageTitle = translate(isAdding ? `Add ${kind}` : `${kind} Permissions`)

    const isWaiting = status === STATUS.ATTESTATION_SIGNED || status === STATUS.PENDING_TRANSFER
    if (kinfoldID) {
      vm.showPermissions = !!member.permissions || String(params.showPermissions) === 'true'
      vm.canBeRemoved = !!is_editable && !!is_removable
      if (isWaiting) vm.sendButtonText = 'Send Invite'
    } else if (inviteId) {
      vm.canBeRemoved = !!is_removable
      if (status === STATUS.PENDING || status === STATUS.EXPIRED) vm.sendButtonText = 'Re-Send Invite'
    } else {
      vm.canBeRemoved = !isAdding && is_removable !== false
      vm.sendButtonText = 'Send Invite'
    }
  }

  /** Where the rights are kept; those of a draft go with the invitation. */
  function target(): PermissionTarget | undefined {
    if (kinfoldID && vm.member?.status === STATUS.ACTIVE) return { kinfoldId: kinfoldID }
    const id = vm.member?.invite_id || inviteId
    return id ? { inviteId: id } : undefined
  }

  function save() {
    const { selected } = vm.grants
    checkUnsavedForms.updatedData.selected = { ...selected }
    vm.permissionRequiredError = !Object.keys(validatedPermissions(selected)).length
    if (!vm.permissionRequiredError) keep()
  }

  function keep() {
    const { selected, sensitiveDataAccess } = vm.grants
    const permissions = validatedPermissions(selected)
    const kept = target()
    if (!kept) return
    vm.apiError = undefined
    updatePermissionsQueue(kept, { permissions, sensitive_data_access: sensitiveDataAccess ?? NO_PERMISSION_ID }, (error) => {
      if (!isGone) fail(error)
      // Access that was taken away is still there: members have to know, wherever they are.
      else if (isHere()) commonUtils.genericInfoModal({ paragraphs: [translateMarkup(FAILED)], buttons: [{ text: translate('Close') }] })
    })
  }

  const nameOfMember = () => ({ firstName: vm.member?.invitee_first_name, lastName: vm.member?.invitee_last_name })

  async function inviteMember() {
    handleMixPanelEvent('Clicked Send Invite')
    const member = vm.member!
    if (!vm.showPermissions) {
      setKinfoldInviteData({ ...member, kinfold_id: kinfoldID })
      return showAboveAgeOfConsentChildManageModal(member as KinfoldMember, endingBefore(params))
    }
    const invite_permissions = validatedPermissions(vm.grants.selected)
    vm.permissionRequiredError = !Object.keys(invite_permissions).length
    if (vm.permissionRequiredError) return void nextTick(() => window.scrollTo(0, document.body.scrollHeight))

    vm.ajaxLoading = true
    vm.apiError = undefined
    try {
      await newest(send(member, invite_permissions))
    } catch (error) {
      const { '': general, ...ofFields } = refusalsOf(error)
      if (!isAdding || general || !Object.keys(ofFields).length) return fail(error)
      return void commonUtils.goBackToState(params.params, 'kinfold', {}, { errorOccurred: commonUtils.encodeParams(ofFields) })
    }
    checkUnsavedForms.resetAllData()
    clearKinfoldInviteData()
    kinfoldService.refreshKinfoldSwitchChoices().catch(() => {})
    void tellOfInvitation(member.status === STATUS.PENDING_TRANSFER)
    goToAddMemberFlowFinalSuccessState(isAdding ? vm.isFriend ? 'friends' : 'family' : undefined)
  }

  async function send({ permissions: _, ...member }: KinfoldInviteDraft, invite_permissions: Record<string, number>) {
    const id = inviteId ?? member.invite_id
    if (id) {
      await sendPermissionUpdate({ inviteId: id })
      return kinfoldService.reInviteKinfoldMember(id, member.invitee_email ? { invitee_email: member.invitee_email } : {})
    }
    await kinfoldService.inviteKinfoldFamilyMember({
      ...member, invite_permissions, sensitive_data_access: vm.grants.sensitiveDataAccess,
      invitee_profile_photo: isAdding ? member.invitee_profile_photo : '', relationship: relationKey(member) || member.subscriber_relation,
    })
    mixPanelService.trackEvent(KINFOLD_MIXPANEL_TEXT, { type: 'add' })
  }

  /** It stays open over the next page. */
  async function tellOfInvitation(isTransfer: boolean) {
    const kinfoldTerm = await kinfoldService.getKinfoldTerm().catch(() => OV_CONSTANTS.DEFAULT_KINFOLD_TERM)
    const [title, text] = isTransfer
      ? ['Notice Sent!', '[[ firstName ]] [[ lastName ]] has been notified that you want them to take ownership of their account.']
      : ['Invite Sent!', '[[ firstName ]] [[ lastName ]] has been notified that you’d like them to join your [[ kinfoldTerm ]].']
    commonUtils.thumbsUpModal(
      translate(title!), translate(text!, { ...nameOfMember(), kinfoldTerm }), translate('Got It!'),
      isTransfer ? undefined : `${EVENT}Invite Sent - Clicked Got It!`, undefined, () => { void kinfoldService.showDidYouKnowKFModal() })
  }

  function removeKinfoldMember() {
    if (kinfoldID) return openDeleteModal()
    if (!inviteId) return void removeDraft()
    commonUtils.genericInfoModal({
      heading: translate('Are you sure you want to cancel this invitation ?'), hideClose: true,
      buttons: [
        { text: translate('Yes, I\'m Sure'), class: 'orvia-btns__primary', onClick: cancelInvitation },
        { text: translate('Cancel'), class: 'orvia-btns__secondary' },
      ],
    })
  }

  function openDeleteModal() {
    const { firstName, lastName } = nameOfMember()
    modalService.open({
      templateUrl: templateUrls.deleteKinfoldMember, controller: 'DeleteKinfoldMemberCtrl', size: 'SIZE_414',
      windowClass: 'animate-bottom', resolve: { memberDetail: { first_name: firstName, last_name: lastName, kinfoldID } },
    })
  }

  async function cancelInvitation() {
    vm.ajaxLoading = true
    try {
      await newest(kinfoldService.cancelKinfoldMemberInvite(inviteId!))
    } catch (error) {
      return fail(error, 'An error occurred while canceling invite. Please contact us at [[email]].')
    }
    kinfoldService.refreshKinfoldSwitchChoices().catch(() => {})
    const kinfoldTerm = await newest(kinfoldService.getKinfoldTerm().catch(() => OV_CONSTANTS.DEFAULT_KINFOLD_TERM))
    commonUtils.thumbsUpModal(
      translate('Update successful'),
      translate('[[ firstName ]] [[ lastName ]] has been removed from your [[ kinfoldTerm ]].', { ...nameOfMember(), kinfoldTerm }),
      translate('Close'), undefined, undefined, undefined, () => goToAddMemberFlowFinalSuccessState())
  }

  async function removeDraft() {
    try {
      if (await newest(removeSuggestion(vm.member as KinfoldMember)) !== 'removed') return
      kinfoldService.clearKinfoldPromises()
      goBack()
    } catch (error) {
      fail(error, 'An error occurred while removing member. Please contact us at [[email]].')
    }
  }

  function goBack() {
    handleMixPanelEvent('Clicked Go Back')
    if (!isAdding) clearKinfoldInviteData()
    // The same page without the form, when that was opened from there.
    const isSamePage = Number(commonUtils.decodeParams(params.params).params?.kinfoldID) === kinfoldID
    void commonUtils.goBackToState(params.params, 'kinfold', {}, isSamePage ? { showPermissions: false } : {})
  }

  async function cancel() {
    handleMixPanelEvent('Clicked Cancel')
    const event = `${EVENT}Cancel Invite? - Clicked `
    const leaves = await confirmLeaving({
      heading: translate('Cancel invite?'), leaveText: translate('Cancel'), stayEvent: `${event}Send Invite`, leaveEvent: `${event}Cancel`,
      text: translate('You can always invite this person later, but you’ll have to enter the permissions again.'),
    })
    if (!leaves) return
    clearKinfoldInviteData()
    leaveFlow()
  }

  async function viewAccount() {
    if (!choice || !(choice.status in KINFOLD_MEMBER_STATUS)) return goToAttestationPage(vm.member as KinfoldMember, endingBefore(params))
    const kept = target()
    if (kept) await sendPermissionUpdate(kept).catch(() => {})
    await kinfoldFactory.switchUser(choice, vm)
  }

  function openSensitiveDataInfoModal() {
    handleMixPanelEvent('Clicked I Icon')
    commonUtils.genericInfoModal({
      image: OV_CONSTANTS.images.privacySecurityImage, heading: translate('What Is Sensitive Data?'),
      paragraphs: [
        translate('Some health data is automatically marked as “sensitive” in the app. Sensitive health data may include procedures, diagnoses, test results, or medicines related to topics you may not feel comfortable sharing. This includes mental health, reproductive or sexual health, substance use, or infectious diseases.'),
        translate('This means even if you share your health information, you have to take an extra step of sharing this information in particular.'),
      ],
      buttons: [{ text: translate('Close'), mixPanelEvent: `${EVENT}What Is Sensitive Data? Clicked Close` }],
    })
  }

  async function introduce() {
    const kinfoldTerm = await kinfoldService.getKinfoldTerm().catch(() => OV_CONSTANTS.DEFAULT_KINFOLD_TERM)
    if (!isGone) await services.userInteractionService.openExplainerModal(USER_INTERACTIONS.SETUP_PERMISSIONS_EXPLAINER_MODAL, {
      templateUrl: templateUrls.simpleAnimateBottomTextModal, windowClass: 'animate-bottom',
      resolve: {
        titleText: translate('Set Up Permissions'), okButtonText: translate('Set Permissions'),
        bodyTextList: [
          translate('After you add basic details about your new [[ kinfoldTerm ]] member, you’ll choose what information (if any) you’d like them to be able to view or edit on your behalf.', { kinfoldTerm }),
          translate('After they accept your invitation, they will be required to set permissions for what (if anything) they choose to share with you.'),
        ],
      },
    })
  }

  onScopeDispose(() => {
    isGone = true
    const kept = target()
    if (kept) sendPermissionUpdate(kept).catch(() => {})
  })
  if (vm.isNew && !draft) void commonUtils.goToState('add_kinfold_member', {}, undefined, undefined, undefined, false, true, { location: 'replace' })
  else {
    void load()
    void introduce()
  }
  return vm
}
export type KinfoldProfileCtrl = ReturnType<typeof KinfoldProfileCtrl>
