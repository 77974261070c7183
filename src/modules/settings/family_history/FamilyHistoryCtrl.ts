/*
 * Drives the family tree page: it loads the tree, shows a pressed relative's details, and opens
 * the form for adding or editing. Pressing a relative stores them in `wanted` and loads their
 * details; a watcher then opens the dialog that fits the answer, and that dialog may lead on to
 * the form. Opening the form cancels details still under way. The tree is refreshed after
 * something was sent and when the page comes back to the front.
 */
import { computed, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { whenSent } from '@/core/sending/sending'
import { whenBackInFront } from '@/core/whenBackInFront'
import type { FamilyMemberDetail, FamilyTreeMember } from './familyMembers'

const { FAMILY_HISTORY_MIXPANEL_TEXT, RELATIONSHIP_CHOICES_KEY, templateUrls } = OV_CONSTANTS
const DETAILS_ADDED = 2

export type RelationKey = keyof typeof RELATIONSHIP_CHOICES_KEY

export function FamilyHistoryCtrl(services: Services, { params }: ScreenInputs) {
  const { appStorage, familyMemberService, mixPanelService, modalService, myHealthService, profileService } = services
  const track = (type: string) => mixPanelService.trackEvent(FAMILY_HISTORY_MIXPANEL_TEXT, { type })

  // Undefined until a relative is pressed, and again once a form has overtaken their details. The
  // detail loader then returns undefined without a request.
  let wanted: { relation: RelationKey, member: FamilyTreeMember } | undefined

  // The getters below refer to `vm` itself. That works because they run only after the assignment,
  // and their written return type keeps TypeScript from inferring in a circle.
  const vm = reactive({
    mayChange: mayChange('familyHistory'),
    profile: loading(() => profileService.getProfile()),
    tree: loading(() => familyMemberService.getFamilyHistoryTree()),
    siblings: computed((): { relation: RelationKey, member: FamilyTreeMember }[] => [
      ...(vm.tree.data?.brother ?? []).map((member) => ({ relation: 'BROTHER' as const, member })),
      ...(vm.tree.data?.sister ?? []).map((member) => ({ relation: 'SISTER' as const, member })),
    ]),
    /** Details of the relative who was pressed last. */
    detail: loading(async () => wanted && familyMemberService.getFamilyMemberDetail(wanted.member.id)),
    memberName: [appStorage.get<UserInfo>('user_info')?.first_name, appStorage.get<UserInfo>('user_info')?.last_name].filter(Boolean).join(' '),
    openMember, addMember,
    goBack: () => void leadBack('profile'),
  })

  // `wanted` has to be set before loading, because the loader takes the id from it.
  function openMember(relation: RelationKey, member: FamilyTreeMember) {
    wanted = { relation, member }
    void vm.detail.load()
  }

  function showDetail(detail: FamilyMemberDetail) {
    // Taken out now, so that pressing another relative later can't change whom this dialog edits.
    const { member, relation } = wanted!
    // An empty `race` list counts as known, too: `!![]` is true. Only a missing one leaves the
    // decision to `details_added_by`.
    const isKnown = !!detail.race || detail.details_added_by === DETAILS_ADDED
    if (isKnown) track('View Details')
    const dialog = isKnown ? modalService.open<{ update: true } | void>({
      templateUrl: templateUrls.familyTreeDetailModal, resolve: { familyMemberData: detail },
    }) : modalService.open({
      templateUrl: templateUrls.familyHistoryNullStateModal, controller: 'FamilyHistoryNullStateModalCtrl',
      resolve: { familyMemberId: member.id, hasDied: !!member.date_of_death, detail },
    })
    // An e-mail address may have been added since the tree was loaded.
    const known = { ...member, email: detail.email ?? member.email }
    // Dismissing the dialog rejects its result, which simply means that nothing is to be edited.
    dialog.result.then((result) => { if (result?.update) editMember(relation, known) }, () => {})
  }

  function openForm(resolve: object) {
    // Drop details that are still loading. Otherwise they would open over the form.
    if (vm.detail.isLoading) {
      // With nobody wanted, the new load ends in undefined, which the watcher on `detail.data`
      // skips.
      wanted = undefined
      void vm.detail.load()
    }
    modalService.open({
      templateUrl: templateUrls.familyHealthHistory, controller: 'InviteFamilyMemberCtrl', backdrop: 'static', resolve: { ...resolve },
    })
  }
  function editMember(relation: RelationKey, familyMember: FamilyTreeMember) {
    openForm({ relationFamily: RELATIONSHIP_CHOICES_KEY[relation], familyMember, updateFamilyMember: true })
  }
  function addMember(relation?: RelationKey) { openForm({ relationFamily: relation && RELATIONSHIP_CHOICES_KEY[relation], familyMember: {} }) }

  whenSent(() => vm.tree.load())
  // The new tree is put in place only once it has arrived, and an earlier error goes with the old
  // one.
  whenBackInFront(() => familyMemberService.getFamilyHistoryTree(), (data) => { Object.assign(vm.tree, { data, error: undefined }) })
  watch(() => vm.detail.data, (detail) => { if (detail) showDetail(detail) })
  // Waits for the first tree that arrives. `once` keeps later reloads from being tracked as
  // further views.
  watch(() => !!vm.tree.data, () => {
    track('View Tree')
    myHealthService.provideGeneralIntro().catch(() => {})
  }, { once: true })
  // `String` accepts both the boolean and the text "true".
  if (String(params.isAddFamilyMember) === 'true' && vm.mayChange) {
    openForm({ relationFamily: Number(params.relationId), familyMember: {} })
    // Drop the parameters that opened the form. Otherwise it would open again when saving reloads the page.
    void noteInAddress({ isAddFamilyMember: undefined, relationId: undefined })
  }
  return vm
}
export type FamilyHistoryCtrl = ReturnType<typeof FamilyHistoryCtrl>
