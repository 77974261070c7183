import { ref } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { PageParams, RouteParams } from '@/core/routes'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { encodeWayBack } from '@/core/wayBack'
import { isMinor } from '@/modules/kinfold/flow/birth'
import { goToAttestationPage, showAboveAgeOfConsentChildManageModal, showNewChildManageModal } from '@/modules/kinfold/flow/childDialogs'
import { goToAddMemberFlowFinalSuccessState } from '@/modules/kinfold/flow/endFlow'
import { clearKinfoldInviteData, getKinfoldInviteData } from '@/modules/kinfold/flow/inviteDraft'
import { draftOf, kinfoldProfileRedirect } from '@/modules/kinfold/flow/openMember'
import { removeSuggestion } from '@/modules/kinfold/flow/removeSuggestion'
import { KinfoldFactory } from '@/modules/kinfold/kinfoldFactory'
import { checkAttestationRequired, isChildrenTypeRelation, memberFlag } from '@/modules/kinfold/members/memberFlag'
import { validatedPermissions } from '@/modules/kinfold/permissions/grants'
import type { Grants } from '@/modules/kinfold/permissions/grants'
import { showExtraWarningModal, showPermissionDependencyModal } from '@/modules/kinfold/permissions/linkedAccess'
import { sendPermissionUpdate } from '@/modules/kinfold/permissions/permissionQueue'
import type { KinfoldInviteDraft, KinfoldMember } from '@/shared/records/kinfoldMember'

const { KINFOLD_CHILDREN_RELATION, KINFOLD_FLAG_COLOR: { GRAY, GREEN, ORANGE }, KINFOLD_RELATION_TYPES } = OV_CONSTANTS
const { services } = Orvia

/** Loaded when a card first needs it. Being a `ref`, it then draws the card again. */
const ageOfConsent = ref<number>()
forgetWithMember({ forget: () => { ageOfConsent.value = undefined } })
function needsAttestation(member: KinfoldMember) {
  if (ageOfConsent.value === undefined) services.kinfoldService.getAgeOfConsent().then((age) => { ageOfConsent.value = age }, () => {})
  return checkAttestationRequired(member, ageOfConsent.value ?? 0)
}

const hitBasicKinfoldAPIs = () => Promise.all([
  ...[KINFOLD_RELATION_TYPES.FAMILY, KINFOLD_RELATION_TYPES.FRIENDS].map((kind) => services.kinfoldService.getKinfoldMembers(kind, true)),
  services.kinfoldService.getActivityList([]),
])

interface MemberFlag { flag?: string, flagColor?: string }
const COLORS = { good: GREEN, caution: ORANGE }
function flagOf(member: KinfoldMember): MemberFlag | undefined {
  const told = memberFlag(member)
  return told && { flag: told.text, flagColor: told.color ? COLORS[told.color] : GRAY }
}
const isYoungChild = (member: KinfoldMember) => member.relation_category === KINFOLD_CHILDREN_RELATION && isMinor(member)

/** "Back" on the next page leads to this one, unless the view names another. */
const wayBackTo = (back?: string, params?: RouteParams) => back ? { back, params } : {}

// `updatePermissionsQueue` is missing: it needs the rights shown on its page, which these views don't pass.
Object.assign(KinfoldFactory.prototype, {
  clearKinfoldInviteData, getKinfoldInviteData, hitBasicKinfoldAPIs, isChildrenTypeRelation, kinfoldProfileRedirect,
  showPermissionDependencyModal, checkAttestationRequired: needsAttestation, showAlert: needsAttestation,

  /** Rejects when the member declines. */
  async showExtraWarningModal(selected: Grants, sections: { id: number }[], index = 0) {
    if (!await showExtraWarningModal(selected, sections.slice(index))) return Promise.reject()
  },
  validatedPermissions: (selected: Grants, key: string) => validatedPermissions(selected[key] ? { [key]: selected[key] } : selected),
  async reInviteKinfoldMember(inviteId: number, body: object) {
    await sendPermissionUpdate({ inviteId })
    return services.kinfoldService.reInviteKinfoldMember(inviteId, body)
  },

  showNewChildManageModal(
    draft: KinfoldInviteDraft, back?: string, params?: RouteParams, isAlreadySent?: boolean, toPermissions?: PageParams<'kinfold_permission'>,
  ) {
    showNewChildManageModal(draft, { ...toPermissions, ...back && { params: encodeWayBack({ back, params }) } }, isAlreadySent)
  },
  showAboveAgeOfConsentChildManageModal(member: KinfoldMember, back?: string, params?: RouteParams) {
    showAboveAgeOfConsentChildManageModal(member, draftOf(member), wayBackTo(back, params))
  },
  goToAttestationPage(member: KinfoldMember, back?: string, params?: RouteParams) { goToAttestationPage(member, wayBackTo(back, params)) },
  // Views pass the router, which isn't needed.
  goToAddMemberFlowFinalSuccessState() { void goToAddMemberFlowFinalSuccessState() },

  /** Rejects when the removal fails, which the view has to report, and when the member closes the dialog. */
  async removeSuggestion(member: KinfoldMember) {
    let lists: Promise<unknown> | undefined
    const continueSettingPermissions = await removeSuggestion(
      member, { send: async (remove, then) => { then?.(await remove()) } }, () => { lists = hitBasicKinfoldAPIs() })
    return continueSettingPermissions ? { continueSettingPermissions } : lists ?? Promise.reject()
  },

  /**
   * Sets the label (`flag`) and its colour for each member's status. A label in `own`, by status, replaces the app's;
   * with `validateChildrenRelation` it is for young children only. Without either, the member keeps the old one.
   */
  setMemberFlags(members: KinfoldMember[], own: Record<string, MemberFlag & { validateChildrenRelation?: boolean } | undefined> = {}) {
    for (const member of members) {
      const given = own[member.status]
      const shown = given?.validateChildrenRelation && !isYoungChild(member) ? {} : given ?? flagOf(member)
      if (shown) Object.assign(member, { flag: shown.flag, flagColor: shown.flagColor })
    }
    return members
  },
})
