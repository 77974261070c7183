import { onScopeDispose, reactive } from 'vue'
import { askToLeave, leavePage } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { leadBack, leaveFor } from '@/core/openPage'
import type { Going } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalOf, refusalsOf } from '@/core/rest/refusals'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import { whenBackInFront } from '@/core/whenBackInFront'
import { whileHere } from '@/core/whileHere'
import { addKinfoldTerm, termOfKinfold } from '@/shared/behaviours/addKinfoldTerm'
import { saidHere } from '@/shared/commonUtils/errors/expectedStatuses'
import { kinfoldMembers } from '@/shared/commonUtils/member/kinfoldMembers'
import type {
  KinfoldInviteDraft, KinfoldMember, KinfoldRelationshipChoice, KinfoldSwitchChoice,
} from '@/shared/records/kinfoldMember'
import { goToAttestationPage, showAboveAgeOfConsentChildManageModal } from '../flow/childDialogs'
import { confirmLeaving } from '../flow/confirmLeaving'
import {
  endingBefore, goToAddMemberFlowFinalSuccessState, gone, leaveFlow, leaveIfGone, showRefusedPerson, unlessAdded,
} from '../flow/endFlow'
import { findAdded } from '../flow/findAdded'
import { askAboutPerson, clearKinfoldInviteData, forgetOnceAdded, getDraftOfPage, keepRefused, refusedRights } from '../flow/inviteDraft'
import { namesOf } from '../flow/namesOf'
import { findRelation, relationKey } from '../flow/relation'
import { removeSuggestion } from '../flow/removeSuggestion'
import { validatedPermissions } from '../permissions/grants'
import { rightsIn, sendPermissionUpdate, takeBackPermissionUpdate, updatePermissionsQueue } from '../permissions/permissionQueue'
import type { KinfoldPermissionUpdate, PermissionTarget, RightsBefore } from '../permissions/permissionQueue'
import { useGrants } from './useGrants'

const {
  KINFOLD_INVITE_STATUS: STATUS, KINFOLD_MEMBER_STATUS, KINFOLD_MIXPANEL_TEXT, KINFOLD_OTHER_RELATION, NO_PERMISSION_ID,
  settings: { BAD_REQUEST, NOT_FOUND }, templateUrls, TOASTS_TYPES, USER_INTERACTIONS,
} = OV_CONSTANTS
const EVENT = 'Onboarding - Grow Your Kinfold - '
const FAILED = 'An error occurred while updating member\'s permissions.[[aTag]] Please refresh [[aTagEnd]]. If problem persists, please contact us at [[email]].'
const wordedAs = (text: string) => (error: unknown) => refusalOf(error) ?? translateMarkup(text)

/** Decides what a Kinfold member may see, and invites people who don't belong to it yet. */
export function KinfoldProfileCtrl(services: Services, { params }: ScreenInputs) {
  const { checkUnsavedForms, commonUtils, kinfoldFactory, kinfoldService, mixPanelService, modalService } = services
  const kinfoldID = Number(params.kinfoldID) || undefined
  const inviteId = Number(params.inviteId) || undefined
  const isAdding = !!params.addingNewMember
  const isNew = !kinfoldID && !inviteId
  const draft = getDraftOfPage(params)
  const term = addKinfoldTerm()
  const here = whileHere()
  /** The newest record. `vm.page` may still be loading when rights have to be saved. */
  let known = isNew ? undefined : draft

  const vm = reactive({
    isAdding, isNew,
    /** Whether the person's card shows: not while they are being added, unless they are invited. */
    hasCard: !isAdding || !!inviteId,
    page: loading(async () => open(await ask())),
    loadFailure: () => wordedAs(FAILED)(vm.page.error),
    grants: useGrants(save, keep),
    permissionRequiredError: false,
    /** The rights on the platform, which the switches show again after a refusal. */
    saved: { permissions: {}, sensitive_data_access: NO_PERMISSION_ID } as KinfoldPermissionUpdate,
    sharesStill: () => Object.keys(vm.saved.permissions).length > 0,
    saving: sending(wordedAs(FAILED), { mayRepeat: true, outcomes: saidHere(wordedAs(FAILED)) }),
    inviting: sending(wordedAs(FAILED), { outcomes: { [BAD_REQUEST]: refused } }),
    removing: sending(wordedAs(inviteId ? 'An error occurred while canceling invite. Please contact us at [[email]].'
      : 'An error occurred while removing member. Please contact us at [[email]].'), {
      mayRepeat: true, outcomes: { ...gone, [NOT_FOUND]: tellEnded },
    }),
    ajaxLoading: false,
    kinfoldSwitchError: undefined as string | undefined,
    viewAccount: () => leavePage(viewAccount),
    goBack, cancel, inviteMember, removeKinfoldMember, openSensitiveDataInfoModal, handleMixPanelEvent,
  })

  function handleMixPanelEvent(action: string) { mixPanelService.trackEvent(`${EVENT}Add Family Member - ${action}`) }

  async function ask() {
    if (isNew) await unlessAdded()
    // Save waiting rights first. Otherwise the record would lack them, and the next change would undo them.
    await sendKept()
    const record = kinfoldID ? kinfoldService.getKinfoldMemberProfile(kinfoldID)
      : inviteId ? kinfoldService.kinfoldInviteProfile(inviteId) : draft ?? new Promise<never>(() => {})
    return here(Promise.all([
      kinfoldService.getKinfoldSectionChoices(), kinfoldService.getKinfoldRelationshipChoices(), record,
      // Only "View Account" needs the accounts, so the page opens without them, too.
      kinfoldMembers.get() ?? kinfoldService.getKinfoldSwitchChoices().catch(() => []),
    ])).catch(leaveIfGone)
  }
  function open([sections, relations, member, accounts]: Awaited<ReturnType<typeof ask>>) {
    const { is_editable, sensitive_data_access } = member
    vm.saved = rightsIn(member, !!inviteId)
    vm.permissionRequiredError = false
    known = member
    vm.grants.start(sections, vm.saved.permissions, sensitive_data_access, is_editable !== false)
    startFrom(vm.saved)
    checkUnsavedForms.originalData.selected = { ...vm.grants.selected }
    const refusedBefore = isNew ? refusedRights.get() : undefined
    if (refusedBefore?.of === fullName(member)) {
      refusedRights.remove()
      vm.grants.start(sections, refusedBefore.permissions, refusedBefore.sensitive_data_access, false)
    }
    checkUnsavedForms.updatedData.selected = { ...vm.grants.selected }
    const account = accounts.find(({ username }) => !!username && username === member.username)
    return { ...describe({ ...withNames(member), ...account && asAccount(account) }, relations), account }
  }

  /** Fields of the account that are sent with an invitation. */
  const asAccount = ({ age, invitee_switched, status }: KinfoldSwitchChoice) => ({ age, invitee_switched, inviter_status: status })

  const withNames = (member: KinfoldInviteDraft): KinfoldInviteDraft => isNew ? member : {
    ...member, ...namesOf(member),
    ...kinfoldID && { invitee_member_username: member.username ?? undefined },
    ...draft?.invitee_email && { invitee_email: draft.invitee_email },
  }

  function describe(member: KinfoldInviteDraft, relations: KinfoldRelationshipChoice[]) {
    const { is_editable, is_removable, relationship, status, subscriber_relation } = member
    const isFriend = !!findRelation(member, relations.filter(({ category }) => category === KINFOLD_OTHER_RELATION))
    const kind = isFriend ? 'Friend' : 'Family Member'
    Orvia.rootScope.pageTitle = translate(isAdding ? `Add ${kind}` : `${kind} Permissions`)

    const isWaiting = status === STATUS.ATTESTATION_SIGNED || status === STATUS.PENDING_TRANSFER
    const isInvited = status === STATUS.PENDING || status === STATUS.EXPIRED
    const showPermissions = !kinfoldID || !!member.permissions || String(params.showPermissions) === 'true'
    return {
      member, isFriend,
      // An invitation may hold no more than the relation's id.
      relation: findRelation(member, relations)?.display_text ?? (typeof relationship === 'string' && relationship || subscriber_relation),
      showPermissions,
      canBeRemoved: kinfoldID ? !!is_editable && !!is_removable : inviteId ? !!is_removable : !isAdding && is_removable !== false,
      // Worded like the button of the dialog that leads here.
      sendButtonText: isNew || isWaiting ? 'Send Invite' : isInvited && showPermissions ? 'Re-Send Invite' : undefined,
    }
  }

  const invitation = () => inviteId ?? known?.invite_id
  /** Where rights are saved. Those of a new person are sent with the invitation. */
  function target(): PermissionTarget | undefined {
    if (kinfoldID && known?.status === STATUS.ACTIVE) return { kinfoldId: kinfoldID }
    const id = invitation()
    return id ? { inviteId: id, kinfoldId: kinfoldID } : undefined
  }
  /** Sends the rights that still wait in the queue. Returns whether it worked. */
  async function sendKept(): Promise<boolean> {
    const id = invitation()
    const targets = [...kinfoldID ? [{ kinfoldId: kinfoldID }] : [], ...id ? [{ inviteId: id }] : []]
    return Promise.all(targets.map((one) => sendPermissionUpdate(one))).then(() => true, () => false)
  }

  function save() {
    const { selected } = vm.grants
    checkUnsavedForms.updatedData.selected = { ...selected }
    vm.permissionRequiredError = !Object.keys(validatedPermissions(selected)).length
    if (!vm.permissionRequiredError) return keep()
    // If all rights are off, they aren't saved. Take back the waiting update,
    // which would still share something. Still save a change to sensitive data.
    const kept = target()
    const isTakenBack = !!kept && takeBackPermissionUpdate(kept)
    if (isTakenBack && isSensitiveChanged()) keep()
  }
  const isSensitiveChanged = () => (vm.grants.sensitiveDataAccess ?? NO_PERMISSION_ID) !== vm.saved.sensitive_data_access

  /** The rights as last changed here. Changes in quick succession are sent together. */
  let wanted = vm.saved
  let before: RightsBefore = { sections: [], rights: [] }
  let isRefused = false

  function keep() {
    const kept = target()
    if (!kept) return
    wanted = rightsNow()
    isRefused = false
    // A change needn't wait for the one before: the queue merges them.
    void vm.saving.send(() => store(kept), showSaved, { about: wanted })
  }
  /** Shows the saved rights, with changes made elsewhere. If all switches are off, they stay so, with the error that this isn't saved. */
  async function showSaved() {
    await vm.grants.asking
    if (vm.saving.isSending || vm.permissionRequiredError) return
    if (JSON.stringify(vm.saved) !== JSON.stringify(wanted)) show(vm.saved)
    startFrom(vm.saved)
  }

  async function store(kept: PermissionTarget) {
    // The link in the failure message sends the refused rights again, so the switches have to show them.
    if (isRefused) show(wanted)
    try {
      vm.saved = await updatePermissionsQueue(kept, wanted, before) ?? vm.saved
    } catch (error) {
      isRefused = true
      show(vm.saved)
      throw error
    }
  }
  function show({ permissions, sensitive_data_access }: KinfoldPermissionUpdate) {
    vm.permissionRequiredError = false
    vm.grants.start(vm.grants.sections, permissions, sensitive_data_access, false)
  }
  function startFrom(rights: KinfoldPermissionUpdate) { before = { sections: vm.grants.sections, rights: [rights] } }

  const nameOf = ({ invitee_first_name: firstName, invitee_last_name: lastName }: KinfoldInviteDraft) => ({ firstName, lastName })

  const fullName = (member: KinfoldInviteDraft) => Object.values(nameOf(member)).join(' ')

  function refused(error: ApiError) {
    if (isAdding && showRefusedPerson(error)) return keepRights()
    // A suggestion is invited without the form, so its refusals show here.
    return Object.values(refusalsOf(error)).join(' ') || wordedAs(FAILED)(error)
  }
  function keepRights() { refusedRights.set({ of: fullName(vm.page.data!.member), ...rightsNow() }) }
  const rightsNow = () => ({
    permissions: validatedPermissions(vm.grants.selected), sensitive_data_access: vm.grants.sensitiveDataAccess ?? NO_PERMISSION_ID,
  })

  function inviteMember() {
    handleMixPanelEvent('Clicked Send Invite')
    const { isFriend, member, showPermissions } = vm.page.data!
    if (!showPermissions) return showAboveAgeOfConsentChildManageModal(member as KinfoldMember, member, { params: endingBefore() })
    const rights = rightsNow()
    const invite_permissions = rights.permissions
    vm.permissionRequiredError = !Object.keys(invite_permissions).length
    if (vm.permissionRequiredError) return void (vm.grants.pressed = undefined)

    const id = inviteId ?? member.invite_id
    const isTransfer = member.status === STATUS.PENDING_TRANSFER
    const success = translate(isTransfer
      ? '[[ firstName ]] [[ lastName ]] has been notified that you want them to take ownership of their account.'
      : '[[ firstName ]] [[ lastName ]] has been notified that you’d like them to join your [[ kinfoldTerm ]].', { ...nameOf(member), ...term })
    const forget = forgetOnceAdded(!!draft)
    const { find, isRead } = findAdded(member)
    const added = <T>(answer: T) => {
      mixPanelService.trackEvent(KINFOLD_MIXPANEL_TEXT, { type: 'add' })
      return forget(answer)
    }
    return vm.inviting.send(() => id ? inviteAgain(id, member).then(forget) : isRead().then(() => invite(member, invite_permissions)).then(added), () => {
      checkUnsavedForms.resetAllData()
      // The dialog stays open over the next page.
      commonUtils.thumbsUpModal(
        translate(isTransfer ? 'Notice Sent!' : 'Invite Sent!'), success, translate('Got It!'),
        isTransfer ? undefined : `${EVENT}Invite Sent - Clicked Got It!`, undefined, () => { void kinfoldService.showDidYouKnowKFModal() })
      goToAddMemberFlowFinalSuccessState(isAdding ? isFriend ? 'friends' : 'family' : undefined)
    }, {
      success, ...!id && {
        entry: rights, found: () => find().then((them) => them && added(them)),
        correct: ({ invite_id }: KinfoldMember) => invite_id ? kinfoldService.updateKinfoldInvite(rights, invite_id) : undefined,
        keep() {
          if (isNew && draft) keepRefused(draft)
          keepRights()
        },
      },
    })
  }

  async function inviteAgain(id: number, { invitee_email }: KinfoldInviteDraft) {
    await sendPermissionUpdate({ inviteId: id })
    return kinfoldService.reInviteKinfoldMember(id, invitee_email ? { invitee_email } : {})
  }

  const invite = ({ permissions: _, ...member }: KinfoldInviteDraft, invite_permissions: Record<string, number>) =>
    kinfoldService.inviteKinfoldFamilyMember({
      ...member, invite_permissions, sensitive_data_access: vm.grants.sensitiveDataAccess,
      invitee_profile_photo: isAdding ? member.invitee_profile_photo : '', relationship: relationKey(member) || member.subscriber_relation,
    })

  function removeKinfoldMember() {
    const { member } = vm.page.data!
    if (isNew) {
      return void removeSuggestion(member as KinfoldMember, vm.removing, () => {
        handleMixPanelEvent('Clicked Go Back')
        leave({ replace: true })
      })
    }
    // Send waiting rights now: once the person has left, they can't be sent any more.
    void sendKept()
    if (kinfoldID) {
      const { firstName, lastName } = nameOf(member)
      return modalService.open({
        templateUrl: templateUrls.deleteKinfoldMember, controller: 'DeleteKinfoldMemberCtrl',
        resolve: { memberDetail: { first_name: firstName, last_name: lastName, kinfoldID } },
      })
    }
    commonUtils.genericInfoModal({
      heading: translate('Are you sure you want to cancel this invitation ?'), hideClose: true,
      buttons: [
        { text: translate('Yes, I\'m Sure'), class: 'orvia-btns__primary', onClick: () => cancelInvitation(member) },
        { text: translate('Cancel'), class: 'orvia-btns__secondary' },
      ],
    })
  }

  function cancelInvitation(member: KinfoldInviteDraft) {
    const success = translate('[[ firstName ]] [[ lastName ]] has been removed from your [[ kinfoldTerm ]].', { ...nameOf(member), ...term })
    return vm.removing.send(() => kinfoldService.cancelKinfoldMemberInvite(inviteId!), () => commonUtils.thumbsUpModal(
      translate('Update successful'), success, translate('Close'), undefined, undefined, undefined,
      () => goToAddMemberFlowFinalSuccessState(),
    ), { success })
  }

  /** The invitation is gone. If it was accepted, the person sees what was shared, so ask the member to check. */
  function tellEnded() {
    gone[NOT_FOUND]!()
    if (!inviteId) return
    Orvia.rootScope.notification.next({
      type: TOASTS_TYPES.alert, icon: 'icon-caution', heading: translate('This invitation isn’t open any more'),
      body: translate('The person may have accepted it, and may now see what you shared. Please check your list.'),
    })
  }

  function goBack() {
    handleMixPanelEvent('Clicked Go Back')
    backToPerson(() => leavePage(leave))
  }
  function leave(change: Going = {}) {
    if (!isAdding) clearKinfoldInviteData()
    // If "Back" leads to this same member's page, it opens without the permissions.
    const isSamePage = Number(readWayBack().params?.kinfoldID) === kinfoldID
    void leadBack('kinfold', {}, { with: isSamePage ? { showPermissions: false } : {}, ...change })
  }

  async function cancel() {
    handleMixPanelEvent('Clicked Cancel')
    const event = `${EVENT}Cancel Invite? - Clicked `
    const leaves = await confirmLeaving({
      heading: translate('Cancel invite?'), leaveText: translate('Cancel'), stayEvent: `${event}Send Invite`, leaveEvent: `${event}Cancel`,
      text: translate('You can always invite this person later, but you’ll have to enter the permissions again.'), hasCross: true,
    })
    if (!leaves) return
    clearKinfoldInviteData()
    leaveFlow()
  }

  async function viewAccount() {
    const { account, member } = vm.page.data!
    if (!account || !(account.status in KINFOLD_MEMBER_STATUS)) return goToAttestationPage(member as KinfoldMember, { params: endingBefore() })
    vm.ajaxLoading = true
    const isKept = await here(sendKept())
    // If rights weren't saved, the member stays to read the failure.
    if (isKept) await kinfoldFactory.switchUser(account, vm)
    else vm.ajaxLoading = false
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
    const kinfoldTerm = await here(termOfKinfold())
    await services.userInteractionService.openExplainerModal(USER_INTERACTIONS.SETUP_PERMISSIONS_EXPLAINER_MODAL, {
      templateUrl: templateUrls.simpleAnimateBottomTextModal,
      resolve: {
        titleText: translate('Set Up Permissions'), okButtonText: translate('Set Permissions'),
        bodyTextList: [
          translate('After you add basic details about your new [[ kinfoldTerm ]] member, you’ll choose what information (if any) you’d like them to be able to view or edit on your behalf.', { kinfoldTerm }),
          translate('After they accept your invitation, they will be required to set permissions for what (if anything) they choose to share with you.'),
        ],
      },
    })
  }

  if (isNew && !draft) void leaveFor('add_kinfold_member', {}, { replace: true })
  else void introduce()
  /** Rights of a new person are only on this page until the invitation is sent. */
  const hasUnsentRights = () => !target() && !!vm.page.data && (checkUnsavedForms.checkKinfoldPageData() || isSensitiveChanged())
  askToLeave(() => hasUnsentRights() && !vm.inviting.isSending)
  const backToPerson = askAboutPerson(params)
  // Forget this page's changes. Otherwise leaving another form would ask about them.
  onScopeDispose(() => checkUnsavedForms.resetAllData())
  if (!isNew) whenBackInFront(async () => ({ before: vm.saved, record: await ask() }), ({ before, record }) => {
    // Skip the answer if rights were changed here meanwhile.
    const isChanged = vm.saved !== before || vm.saving.isSending || hasUnsentRights()
    if (vm.page.data && !isChanged && !Orvia.rootScope.modalAlreadyOpen) vm.page.data = open(record)
  })
  return vm
}
export type KinfoldProfileCtrl = ReturnType<typeof KinfoldProfileCtrl>
