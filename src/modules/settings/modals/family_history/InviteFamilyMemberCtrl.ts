/*
 * Holds the form for one relative and saves it as a new entry or as a change to a known one. An
 * update first rereads the tree and the relative's detail and puts the member's edits over the
 * newest values. A new relative is sent directly, and the tree is searched if the answer is lost.
 * The relation choices must have loaded first, because the preselected relation and the values
 * used for comparison come from them. Saving and removing end in a page reload, except that a new
 * relative who isn't invited leads to the questionnaire.
 */
import type { MomentInput } from 'moment'
import { computed, reactive, watch } from 'vue'
import { leavePage } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { additions } from '@/core/sending/additions'
import { isAlike } from '@/core/sending/isAlike'
import { overNewest } from '@/core/sending/overNewest'
import { sending } from '@/core/sending/sending'
import { toDay } from '@/core/texts/days'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import type { Choice } from '@/shared/records/choice'
import type { FamilyHistoryTree, FamilyMemberEntry, FamilyTreeMember } from '../../family_history/familyMembers'

const { FAMILY_HISTORY_MIXPANEL_TEXT, images, ISO_DATE_FORMAT, RELATIONSHIP_CHOICES_KEY, settings: { BAD_REQUEST } } = OV_CONSTANTS

/** The form's values. Which of them are sent depends on whether the relative is asked by e-mail. */
type Told = Omit<FamilyMemberEntry, 'send_health_questionnaire'>

interface Inputs {
  /** Position of the preselected relation in the list, from 1. Anything else selects none. */
  relationFamily?: unknown
  familyMember?: Partial<FamilyTreeMember> | null
  updateFamilyMember?: boolean
  modalInstance: ModalInstance
}

/** Adds, changes or removes a relative, who can be asked by e-mail about their health. */
export function InviteFamilyMemberCtrl(services: Services, { familyMember, modalInstance, relationFamily, updateFamilyMember }: Inputs) {
  const { appStorage, commonUtils, familyMemberService, mixPanelService } = services
  // For a new relative this is an empty object, so known.id has a value only when an existing one
  // was passed in.
  const known = familyMember ?? {}
  // The member can't invite themselves: save stops while the typed address equals this one,
  // ignoring case.
  const ownEmail = appStorage.get<UserInfo>('user_info')?.email
  const track = (type: string) => mixPanelService.trackEvent(FAMILY_HISTORY_MIXPANEL_TEXT, { type })
  const day = (date: MomentInput) => toDay(date)?.format(ISO_DATE_FORMAT)

  /** Finds the new relative after a lost answer, even if the tree had the same name before. */
  const added = updateFamilyMember ? undefined : additions(() => familyMemberService.getFamilyHistoryTree())
  /** `overNewest` compares with these: the values that the form opened with, and each try to save. */
  let before: (Told | undefined)[] = []
  const check = useForm()
  const vm = reactive({
    isUpdating: !!updateFamilyMember, check,
    relations: loading(() => familyMemberService.getRelationChoices().then(({ choices }) => choices)),
    form: {
      firstName: known.first_name ?? '', lastName: known.last_name ?? '', relation: undefined as Choice | undefined,
      birth: toDay(known.date_of_birth) as MomentInput, death: toDay(known.date_of_death) as MomentInput,
      // The form takes an e-mail address or a date of death: each hides the other's field.
      email: known.date_of_death ? '' : known.email?.toLowerCase() ?? '',
    },
    isOwnEmail: computed((): boolean => !!vm.form.email && vm.form.email.toLowerCase() === ownEmail?.toLowerCase()),
    saving: sending(({ status }) => translate(status === BAD_REQUEST
      ? 'Please check the data you have entered.' : 'An error has occurred that prevented your family history save.'), { form: check }),
    removing: sending(() => translate('An error occurred while deleting the Family Member')),
    save, removeMember,
    // Goes through leavePage because the form may still be open with edits; after a save,
    // leaveForQuestionnaire is called directly.
    openQuestionnaire: () => leavePage(() => leaveForQuestionnaire(known.id!)),
    close: () => modalInstance.dismiss({ apiSuccess: false }),
  })

  function leaveForQuestionnaire(fmid: number) {
    modalInstance.close()
    void openPage('internal_family_member_survey', { fmid })
  }
  const reload = () => void router.stateService.reload()
  /** A new try to save or remove clears the failures of both. */
  function forgetFailure() { vm.saving.failure = vm.removing.failure = undefined }

  // Without an argument, a relative with no date of death is invited. Every check sets its error
  // before the method returns, so several can show at once.
  function save(isInvited = !vm.form.death) {
    forgetFailure()
    const { birth, death, email, firstName, lastName, relation } = vm.form
    // Compared by whole days: a birth and a death both on 5 March pass, a death on 4 March fails.
    // Without a birth date there is nothing to compare.
    const diedTooEarly = birth && toDay(death)?.isBefore(toDay(birth), 'day')
    const lacksEmail = isInvited && !email
    if (diedTooEarly) check.setError('date_of_death', translate('Date of death can\'t be less than birth date'))
    if (lacksEmail) check.setError('email', translate('This is required'))
    if (!check.valid || diedTooEarly || lacksEmail || vm.isOwnEmail) return
    // The values are taken down once, so typing during the request doesn't alter what is sent. The
    // relation is read without a check of its own and relies on the form being valid.
    const told: Told = { first_name: firstName, last_name: lastName, relation: relation!.id, date_of_birth: day(birth), date_of_death: day(death), email }
    const entryOf = ({ date_of_death, email: address, ...rest }: Told): FamilyMemberEntry => ({
      // Send no e-mail if a date of death was entered elsewhere meanwhile.
      ...rest, ...isInvited && !date_of_death ? { send_health_questionnaire: true, email: address } : { send_health_questionnaire: false, date_of_death },
    })
    // An invited relative's entry has the address and no date of death; any other has the date,
    // perhaps undefined, and no address.
    const entry = entryOf(told)
    const success = translate('Nice! You’ve successfully added your family member.')
    if (updateFamilyMember) return vm.saving.send(async () => {
      // Merging first keeps changes made elsewhere since the form opened. If the relative is no
      // longer in the tree, nothing comes back and the typed entry is sent instead.
      const newest = await overNewest(before, told, findNewest)
      await familyMemberService.updateFamilyMember(newest ? entryOf(newest) : entry, known.id!)
    }, () => done(isInvited), { success: isInvited ? success : undefined })
    // Both kinds of new relative use this call. One who isn't invited goes straight to the
    // questionnaire, with the id from the answer, and skips the toast and reload.
    return vm.saving.send(() => familyMemberService.inviteFamilyMember(entry), ({ family_member_id }) => {
      if (!isInvited) return leaveForQuestionnaire(family_member_id)
      track('Send Invite')
      done(true)
    }, {
      success, entry, found: () => findInTree(entry),
      // Overwrites the relative that was found with the current entry, then hands on the found
      // one, because the success step needs its family_member_id.
      correct: (found) => familyMemberService.updateFamilyMember(entry, found.family_member_id).then(() => found),
    })

    function done(tells: boolean) {
      if (tells) commonUtils.showSuccessToast(success)
      modalInstance.close()
      reload()
    }
  }
  // Places count from 1, so 1 gives the first choice. An undefined place becomes NaN and 0 becomes
  // -1, and neither finds an entry.
  const relationAt = (place: unknown) => vm.relations.data?.[Number(place) - 1]
  // Brings a tree member into the form's shape with the same rules: lower-case address, none
  // beside a date of death, and days in one format. Otherwise a mere difference in notation would
  // look like an edit.
  const toldOf = ({ date_of_birth, date_of_death, email, first_name = '', last_name = '' }: Partial<FamilyTreeMember>, place: unknown): Told => ({
    first_name, last_name, relation: relationAt(place)?.id as number, date_of_birth: day(date_of_birth), date_of_death: day(date_of_death),
    email: date_of_death ? '' : email?.toLowerCase() ?? '',
  })
  // Looks for the relative by id in the whole tree, since the relation may have been changed
  // elsewhere.
  async function findNewest() {
    const tree = Object.entries(await familyMemberService.getFamilyHistoryTree())
    // A branch may hold one relative, a list or nothing; wrapping and flattening turns each into a
    // list. The branch name in upper case gives the relation's place, so "father" is looked up as
    // FATHER.
    const [newest] = tree.flatMap(([branch, slot]) => [(slot ?? []) as FamilyTreeMember[]].flat().filter(({ id }) => id === known.id)
      .map((one) => ({ one, place: RELATIONSHIP_CHOICES_KEY[branch.toUpperCase() as keyof typeof RELATIONSHIP_CHOICES_KEY] })))
    if (!newest) return
    // The tree may lack the e-mail address that the relative's detail has.
    const { email } = await familyMemberService.getFamilyMemberDetail(known.id!)
    return toldOf({ ...newest.one, email: email ?? newest.one.email }, newest.place)
  }
  // Goes the opposite way to findNewest: the third relation in the list has place 3, and the key
  // with value 3, in lower case, names the branch to search.
  async function findInTree({ first_name, last_name, relation }: FamilyMemberEntry) {
    const place = vm.relations.data!.findIndex(({ id }) => id === relation) + 1
    const branch = Object.entries(RELATIONSHIP_CHOICES_KEY).find(([, one]) => one === place)?.[0].toLowerCase()
    // The assertion holds because this search is used only for a new relative, where added exists.
    // Entries without an id are passed over, as the id is what the caller needs.
    const found = await added!.find((tree) => [tree[branch as keyof FamilyHistoryTree] ?? []].flat()
      .filter((one) => one.id && isAlike({ first_name, last_name }, one)))
    return found && { family_member_id: found.id! }
  }

  // Only asks; the deletion starts from the first button of the dialog that opens.
  function removeMember() {
    forgetFailure()
    commonUtils.genericInfoModal({
      heading: translate('Remove Family Member?'), image: images.family_member_delete,
      paragraphs: [translate('You are about remove this person from your account. This will remove any details you\'ve added about their health. Are you sure you want to proceed?')],
      buttons: [
        { text: translate('Remove Member'), class: 'orvia-btns__primary', onClick: remove },
        { text: translate('Cancel'), class: 'orvia-btns__secondary' },
      ],
    })
  }
  function remove() {
    // The dialog stays open until the deletion has succeeded, so a failure can still be shown in
    // it.
    void vm.removing.send(() => familyMemberService.deleteFamilyMember({ id: known.id! }), () => {
      track('Delete Member')
      vm.close()
      reload()
    })
  }

  // The error about both dates shows at the date of death, so a new birth date clears it.
  watch(() => vm.form.birth, () => check.setError('date_of_death', ''))
  // Relation and comparison values both need the loaded choices to turn a place into an id. When
  // the list changes, the relation is set back to the preselected one.
  watch(() => vm.relations.data, () => {
    vm.form.relation = relationAt(relationFamily)
    before = [toldOf(known, relationFamily)]
  })
  return vm
}
export type InviteFamilyMemberCtrl = ReturnType<typeof InviteFamilyMemberCtrl>
