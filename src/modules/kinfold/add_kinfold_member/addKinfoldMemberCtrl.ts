/*
 * Runs the form for adding a person, from collecting what is already known to creating the account
 * or handing a draft to the next step. `load` merges a kept draft or refused entry with the sent
 * invitation and matches the relation to the choices. The result in `vm.member` is the state that
 * the rest shares: the computed flags follow its relation and its adult answer, and `submit` uses
 * them to decide what is sent and where the member goes next.
 */
import type { Moment } from 'moment'
import { computed, reactive, watch } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { isOpenedAnew } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { refusalOf } from '@/core/rest/refusals'
import { sending } from '@/core/sending/sending'
import { toDay } from '@/core/texts/days'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { whileHere } from '@/core/whileHere'
import { addKinfoldTerm } from '@/shared/behaviours/addKinfoldTerm'
import type { ImageRefusal } from '@/shared/commonUtils/files/validateAndUploadImage'
import { useForm } from '@/shared/forms/useForm'
import type { KinfoldInviteDraft, KinfoldRelationshipChoice } from '@/shared/records/kinfoldMember'
import { birthOf } from '../flow/birth'
import { ownEmailMessage, showNewChildManageModal } from '../flow/childDialogs'
import { confirmLeaving } from '../flow/confirmLeaving'
import { leaveFlow, leaveIfGone, tellOfAdded, unlessAdded } from '../flow/endFlow'
import { explainChild } from '../flow/explainChild'
import { findAdded } from '../flow/findAdded'
import { clearKinfoldInviteData, forgetOnceAdded, forgetRefused, forgetRights, getDraftOfForm, isToldHere, takeRefused } from '../flow/inviteDraft'
import { findRelation } from '../flow/relation'
import { isAdultPerson } from './isAdultPerson'
import { smallPhoto } from './smallPhoto'

const {
  ADULT_AGE, ISO_DATE_FORMAT, KINFOLD_AGE_VALIDATION_RELATIONS, KINFOLD_CHILD_RELATION_CATEGORIES, KINFOLD_CHILDREN_RELATION,
  KINFOLD_MIXPANEL_TEXT, KINFOLD_OTHER_RELATION,
} = OV_CONSTANTS
const EVENT = 'Onboarding - Grow Your Kinfold - '

const failure = () => translateMarkup(
  'Error in loading page. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')

/**
 * The form holds the relation as a whole choice, because its category drives the flags, and the
 * birthday as a Moment. `createAccount` sends only the relation's id, and `submit` formats the
 * day.
 */
type MemberForm = Omit<KinfoldInviteDraft, 'relationship'> & { relationship?: KinfoldRelationshipChoice, dateOfBirth?: Moment }

/** Adds somebody to the Kinfold. Age and relation decide whether they get an account at once or an invitation. */
export function addKinfoldMemberCtrl(services: Services, { params }: ScreenInputs) {
  const { appStorage, commonUtils, kinfoldFactory, kinfoldService, mixPanelService } = services
  // A missing id, a text and 0 all become `undefined`, so a plain truth test is enough below.
  const inviteId = Number(params.inviteId) || undefined
  const isFriendsTab = params.relationBeingAdded === 'friends'
  const begun = getDraftOfForm(params)
  const isBlank = !begun && isOpenedAnew()
  // Clear a draft that the member gave up. Otherwise a reload would bring it back.
  if (isBlank) clearKinfoldInviteData()
  if (begun) forgetRefused(begun)
  // A refused entry is taken up only by a plain new form. With an invitation or a preset kind of
  // relation, it could mix two people's data.
  const refused = isBlank && !inviteId && !params.relationBeingAdded ? takeRefused() : undefined
  const draft = begun ?? refused
  if (isBlank && !refused) forgetRights()
  const newestPhoto = latest()
  const here = whileHere()
  const term = addKinfoldTerm()
  const form = useForm()
  // Holds until `load` has the platform's answer, and remains if that answer is `undefined`.
  let ageOfConsent: number = OV_CONSTANTS.MINIMUM_REGISTRATION_AGE
  /** `form.dirty` misses a new photo, and a person who was filled in before the member came back. */
  let hasMore = !!params.errorOccurred || !!refused || (begun?.relationship instanceof Object && !!isToldHere.get())
  const isFilledIn = () => form.dirty || hasMore

  // The computed values and `load` refer to `vm` before it is assigned. That works because
  // computed values are evaluated lazily and `load` touches `vm` only after an `await`. Keep it so
  // when adding a step to `load`.
  const vm = reactive({
    title: translate(isFriendsTab ? 'Add Friend' : params.relationBeingAdded === 'family' ? 'Add Family Member' : 'Add Member'),
    isBackEnabled: commonUtils.isBack({ params }),
    form,
    member: {} as MemberForm,
    /** Data of the sent invitation. Its name and relation can't be edited, its e-mail address can. */
    invited: {} as MemberForm,
    options: loading(load),
    failure,
    creating: sending((error) => refusalOf(error) ?? failure(), { form }),
    photoError: undefined as string | Markup | undefined,
    isDirectChild: computed((): boolean => vm.member.relationship?.category === KINFOLD_CHILDREN_RELATION),
    canBeUnderEighteen: computed((): boolean =>
      KINFOLD_CHILD_RELATION_CATEGORIES.includes(vm.member.relationship?.category ?? '')),
    isEmailRequired: computed((): boolean => !vm.isDirectChild || vm.member.is_adult === true),
    isDobRequired: computed((): boolean => vm.canBeUnderEighteen && vm.member.is_adult !== true),
    dateOfBirthOptions: computed(() => ({ formatMonthTitle: 'MMMM yyyy', maxDate: moment(), minDate: earliestBirth() })),
    onValidImage, relationshipUpdated, submit, cancel, handleMixPanelEvent,
  })
  Orvia.rootScope.pageTitle = vm.title

  function handleMixPanelEvent(name: string) { mixPanelService.trackEvent(`${EVENT}Add Member - ${name}`) }

  /** The earliest date to choose: only minors are asked for it, and the member's own child is at least a year younger than the member. */
  function earliestBirth() {
    // Somebody born on this day comes of age tomorrow, so each day from here on belongs to a
    // minor.
    const earliest = moment().subtract(ADULT_AGE, 'years').add(1, 'day').startOf('day')
    // This matters for young members only. For a member of 17 the limit is 16 years ago, while for
    // one of 40 it lies before `earliest` and is ignored. Without a known birthday, `earliest`
    // applies too.
    const own = toDay(appStorage.get<UserInfo>('user_info')?.date_of_birth)?.add(1, 'year')
    const isOwnChild = KINFOLD_AGE_VALIDATION_RELATIONS.includes(vm.member.relationship?.id.toLowerCase() ?? '')
    return isOwnChild && own?.isAfter(earliest) ? own : earliest
  }

  async function load() {
    // Only somebody who was filled in before can have been added meanwhile, so a new form skips
    // this wait.
    if (draft) await unlessAdded()
    // The invitation isn't fetched when a later page has returned errors. The draft then takes its
    // place in `vm.invited` as well.
    const [relations, age = ageOfConsent, invitation] = await Promise.all([
      kinfoldService.getKinfoldRelationshipChoices(), kinfoldService.getAgeOfConsent(),
      inviteId && !params.errorOccurred ? here(kinfoldService.kinfoldInviteProfile(inviteId)).catch(leaveIfGone) : undefined,
    ])
    ageOfConsent = age
    // The draft holds what was changed here before; the invitation fills its gaps.
    const changed = Object.fromEntries(Object.entries(draft ?? {}).filter(([, value]) => value !== null && value !== ''))
    // The later spread wins, so the draft overrides the invitation. Empty texts and `null` were
    // filtered out before, but `false` was not: a draft's `is_adult: false` still counts.
    vm.member = memberOf({ ...invitation, ...changed }, relations)
    // Fields that the invitation lacks can still be edited.
    if (inviteId) vm.invited = memberOf(invitation ?? changed, relations)
    // Needs `vm.member` in place, as it may drop an adult answer that doesn't fit the loaded
    // relation.
    relationshipUpdated()
    const isOther = ({ category }: KinfoldRelationshipChoice) => category === KINFOLD_OTHER_RELATION
    return isFriendsTab ? [...relations.filter(isOther), ...relations.filter((one) => !isOther(one))] : relations
  }

  // Brings records with either set of field names into the form's shape. The `invitee_` fields
  // win, and `||` lets the plain ones replace empty texts too. The username is set only if there
  // is one, so that `undefined` doesn't overwrite an `invitee_member_username` from the record.
  function memberOf(record: KinfoldInviteDraft, relations: KinfoldRelationshipChoice[]): MemberForm {
    const { email, first_name, last_name, profile_photo, username } = record
    return {
      ...record,
      invitee_first_name: record.invitee_first_name || first_name, invitee_last_name: record.invitee_last_name || last_name,
      invitee_email: (record.invitee_email || email)?.toLowerCase(), invitee_profile_photo: record.invitee_profile_photo || profile_photo,
      relationship: findRelation(record, relations),
      is_adult: isAdultPerson(record), dateOfBirth: toDay(birthOf(record)),
      ...username && { invitee_member_username: username },
    }
  }

  /** Shows errors about the person that the platform returned to a later page. */
  function showErrorsOfLaterPages() {
    const refusals = params.errorOccurred as Record<string, string>
    clearKinfoldInviteData()
    void noteInAddress({ errorOccurred: undefined })
    // Errors without a field on this form have no place beside an input, so their texts are joined
    // into the general failure.
    const rest = Object.entries(refusals).filter(([name]) => !form.fields[name])
    for (const [name, text] of Object.entries(refusals)) form.setError(name, text)
    vm.creating.failure = rest.map(([, text]) => text).join(' ') || undefined
  }

  function relationshipUpdated() {
    // The adult question doesn't apply to such a relation. A leftover `false` would make `submit`
    // treat the person as 'between' instead of 'adult'.
    if (vm.member.relationship && !vm.canBeUnderEighteen) vm.member.is_adult = undefined
  }

  async function onValidImage(file: File) {
    vm.photoError = undefined
    try {
      const { data } = await newestPhoto(commonUtils.validateAndUploadImage(file, undefined, `${EVENT}Add Image - `))
      // Only the reduced picture gets into the record, and thereby into the draft.
      vm.member.invitee_profile_photo = await smallPhoto(data)
      hasMore = true
    } catch (refusal) {
      const { errorMessage, warningMessage } = refusal as ImageRefusal
      vm.photoError = errorMessage ?? warningMessage
    }
  }

  async function submit() {
    // The record's `date_of_birth` may differ from the day given now, so it isn't sent.
    const { date_of_birth: _, dateOfBirth, ...member } = commonUtils.sanitizeObject(vm.member)
    // A child who isn't an adult is sent with an empty address, even if one was typed before the
    // relation or the answer changed.
    const email = vm.isEmailRequired ? member.invitee_email : ''
    if (kinfoldFactory.isEmailSameAsLoggedInUserEmail(email)) return form.setError('invitee_email', ownEmailMessage())
    const born = vm.isDobRequired ? dateOfBirth : undefined
    const ready = {
      ...member, invitee_email: email, invitee_date_of_birth: born?.format(ISO_DATE_FORMAT),
      // The relation may have changed since the invitation, so send its current category.
      ...member.relation_category && { relation_category: member.relationship!.category },
    }
    // Compares whole days, so with an age of 13 somebody who turns 13 today is old enough. Without
    // a birthday the result is `true`.
    const isOlderThan = (years: number) => !born?.isAfter(moment().subtract(years, 'years'), 'day')

    // An unanswered question counts as adult; only an explicit `false` leads to the comparison of
    // ages.
    const age = member.is_adult !== false ? 'adult' : isOlderThan(ageOfConsent) ? 'between' : 'minor'
    // Has to be noted before any step that leaves the page. On the way back, `hasMore` is derived
    // from it.
    isToldHere.set(isFilledIn())
    if (vm.isDirectChild && !await here(explainChild(age, ageOfConsent))) return
    // Only minors get their account right here. An own child between the two ages gets a dialog
    // first, and everybody else goes on to the permission page with the draft.
    if (age === 'minor') await createAccount(ready)
    else if (age === 'between' && vm.isDirectChild) showNewChildManageModal(ready, { addingNewMember: true })
    else void openPage('kinfold_permission', { addingNewMember: true, inviteId, draft: ready })
  }

  function createAccount({ relationship, ...member }: Omit<MemberForm, 'dateOfBirth'>) {
    const success = translate('[[childFirstName]] is now in your [[kinfoldTerm]], and you can use the app to manage their health information. Well done!',
      { childFirstName: member.invitee_first_name, ...term })
    const forget = forgetOnceAdded()
    const { find, isRead } = findAdded(member)
    const added = <T>(answer: T) => {
      mixPanelService.trackEvent(KINFOLD_MIXPANEL_TEXT, { type: 'add' })
      return forget(answer)
    }
    // The invitation goes out only once `isRead` has resolved. If `find` turns up the person,
    // `added` runs just as after a normal answer, so the event is tracked and the draft forgotten
    // either way.
    return vm.creating.send(() => isRead().then(() => kinfoldService.inviteKinfoldFamilyMember({ ...member, relationship: relationship!.id })).then(added), () => {
      // The person is added, so the member may leave without being asked.
      form.reset()
      // `form.reset()` doesn't reach this flag, which alone would keep `isFilledIn` true.
      hasMore = false
      return tellOfAdded(translate('Account Created!'), success, relationship!.category)
    }, { success, entry: { ...member, relationship: relationship!.id }, found: () => find().then((them) => them && added(them)) })
  }

  async function cancel() {
    handleMixPanelEvent('Clicked Go Back')
    // An untouched new form is left without a question.
    const isEmpty = !draft && !inviteId && !isFilledIn()
    const leaves = isEmpty || await confirmLeaving({
      heading: translate('Cancel invite?'), text: translate('You can always invite this person later.'), leaveText: translate('Cancel'),
    })
    // Draft and rights are cleared only after this point, so a member who decides to stay loses
    // nothing.
    if (!leaves) return
    clearKinfoldInviteData()
    forgetRights()
    leaveFlow()
  }

  askToLeave(isFilledIn)
  // Any edit, even of a nested value, removes the message about the last attempt.
  watch(() => vm.member, () => { vm.creating.failure = undefined }, { deep: true })
  // The fields must be rendered to show their errors.
  if (params.errorOccurred) watch(() => vm.options.data, showErrorsOfLaterPages, { flush: 'post', once: true })
  return vm
}
export type addKinfoldMemberCtrl = ReturnType<typeof addKinfoldMemberCtrl>
