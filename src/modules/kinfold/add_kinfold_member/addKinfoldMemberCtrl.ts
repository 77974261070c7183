import { computed, nextTick, reactive } from 'vue'
import type { Moment } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { noteInAddress } from '@/core/noteInAddress'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { toDay } from '@/core/texts/days'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import type { ImageRefusal } from '@/shared/commonUtils/files/validateAndUploadImage'
import { showRefusals } from '@/shared/forms/showRefusals'
import { useForm } from '@/shared/forms/useForm'
import { ownEmailMessage, showNewChildManageModal } from '../flow/childDialogs'
import { confirmLeaving } from '../flow/confirmLeaving'
import { goToAddMemberFlowFinalSuccessState, leaveFlow } from '../flow/endFlow'
import { explainChild } from '../flow/explainChild'
import { clearKinfoldInviteData, getKinfoldInviteData, setKinfoldInviteData } from '../flow/inviteDraft'
import type { KinfoldInviteDraft, KinfoldRelationshipChoice } from '../kinfoldMember'
import { isAdultPerson } from './isAdultPerson'
import { smallPhoto } from './smallPhoto'

const {
  ADULT_AGE, ISO_DATE_FORMAT, KINFOLD_AGE_VALIDATION_RELATIONS, KINFOLD_CHILD_RELATION_CATEGORIES, KINFOLD_CHILDREN_RELATION,
  KINFOLD_MIXPANEL_TEXT, KINFOLD_OTHER_RELATION,
} = OV_CONSTANTS
const EVENT = 'Onboarding - Grow Your Kinfold - '

type MemberForm = Omit<KinfoldInviteDraft, 'relationship'> & { relationship?: KinfoldRelationshipChoice, dateOfBirth?: Moment }

/** Takes somebody new into the Kinfold. Age and relation decide whether there is an account at once, or an invitation. */
export function addKinfoldMemberCtrl(services: Services, { params }: ScreenInputs) {
  const { appStorage, commonUtils, kinfoldFactory, kinfoldService, mixPanelService } = services
  const inviteId = Number(params.inviteId) || undefined
  const isFriendsTab = params.relationBeingAdded === 'friends'
  const draft = getKinfoldInviteData()
  const newest = latest()
  const newestPhoto = latest()
  let ageOfConsent: number = OV_CONSTANTS.MINIMUM_REGISTRATION_AGE

  const vm = reactive({
    title: translate(isFriendsTab ? 'Add Friend' : params.relationBeingAdded === 'family' ? 'Add Family Member' : 'Add Member'),
    isBackEnabled: commonUtils.isBack({ params }),
    form: useForm(),
    member: {} as MemberForm,
    options: [] as KinfoldRelationshipChoice[],
    ajaxLoading: true,
    /** Of a load that failed, or of no single field. */
    error: undefined as string | Markup | undefined,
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

  /** Nobody's own child is born before the parent's first birthday. */
  function earliestBirth() {
    const earliest = moment().subtract(ADULT_AGE, 'years').add(1, 'day').startOf('day')
    const own = toDay(appStorage.get<UserInfo>('user_info')?.date_of_birth)?.add(1, 'year')
    const isOwnChild = KINFOLD_AGE_VALIDATION_RELATIONS.includes(vm.member.relationship?.id.toLowerCase() ?? '')
    return isOwnChild && own?.isAfter(earliest) ? own : earliest
  }

  async function load() {
    try {
      const [relations, age, invitation] = await newest(Promise.all([
        kinfoldService.getKinfoldRelationshipChoices(), kinfoldService.getAgeOfConsent(),
        inviteId && !params.errorOccurred ? kinfoldService.kinfoldInviteProfile(inviteId) : undefined,
      ]))
      ageOfConsent = age ?? ageOfConsent
      const isOther = ({ category }: KinfoldRelationshipChoice) => category === KINFOLD_OTHER_RELATION
      vm.options = isFriendsTab
        ? [...relations.filter(isOther), ...relations.filter((one) => !isOther(one))] : relations
      fill(invitation ?? draft ?? {})
      vm.ajaxLoading = false
      if (params.errorOccurred) void showErrorsOfLaterPages()
    } catch {
      vm.ajaxLoading = false
      vm.error = translateMarkup(
        'Error in loading page. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
    }
  }

  function fill(record: KinfoldInviteDraft) {
    const { email, first_name, last_name, profile_photo, relationship, relationship_raw, subscriber_relation_raw, username } = record
    const relation = typeof relationship === 'object' ? relationship.id : relationship
    vm.member = {
      ...record,
      invitee_first_name: first_name || record.invitee_first_name, invitee_last_name: last_name || record.invitee_last_name,
      invitee_email: email || record.invitee_email, invitee_profile_photo: profile_photo || record.invitee_profile_photo,
      relationship: vm.options.find(({ id }) => [subscriber_relation_raw, relationship_raw, relation].includes(id)),
      is_adult: isAdultPerson(record), dateOfBirth: toDay(record.invitee_date_of_birth ?? record.date_of_birth),
      ...username && { invitee_member_username: username },
    }
  }

  /** The person was refused only after their rights or the attestation. */
  async function showErrorsOfLaterPages() {
    const refusals = commonUtils.decodeParams(params.errorOccurred) as Record<string, string>
    clearKinfoldInviteData()
    void noteInAddress({ errorOccurred: undefined })
    await nextTick()
    const rest = Object.entries(refusals).filter(([name]) => !vm.form.fields[name])
    for (const [name, text] of Object.entries(refusals)) vm.form.setError(name, text)
    vm.error = rest.map(([, text]) => text).join(' ') || undefined
  }

  function relationshipUpdated() {
    handleMixPanelEvent('Selected Relationship')
    if (!vm.canBeUnderEighteen) vm.member.is_adult = undefined
  }

  async function onValidImage(file: File) {
    vm.photoError = undefined
    try {
      const { data } = await newestPhoto(commonUtils.validateAndUploadImage(file, `${EVENT}Add Image - `))
      vm.member.invitee_profile_photo = await smallPhoto(data)
    } catch (refusal) {
      const { errorMessage, warningMessage } = refusal as ImageRefusal
      vm.photoError = errorMessage ?? warningMessage
    }
  }

  async function submit() {
    vm.error = undefined
    const { dateOfBirth, ...member } = vm.member
    const email = vm.isEmailRequired ? member.invitee_email : ''
    if (kinfoldFactory.isEmailSameAsLoggedInUserEmail(email)) return vm.form.setError('invitee_email', ownEmailMessage())
    const born = vm.isDobRequired ? dateOfBirth : undefined
    const ready = { ...member, invitee_email: email, invitee_date_of_birth: born?.format(ISO_DATE_FORMAT) }
    const isOlderThan = (years: number) => !born?.isAfter(moment().subtract(years, 'years'), 'day')

    const age = member.is_adult !== false ? 'adult' : isOlderThan(ageOfConsent) ? 'between' : 'minor'
    if (vm.isDirectChild && !await explainChild(age, ageOfConsent)) return
    if (age === 'minor') await createAccount(ready)
    else if (age === 'between' && vm.isDirectChild) showNewChildManageModal(ready, { addingNewMember: true })
    else {
      setKinfoldInviteData(ready)
      void commonUtils.goToState('kinfold_permission', { addingNewMember: true, inviteId }, 'add_kinfold_member', params)
    }
  }

  async function createAccount({ relationship, ...member }: Omit<MemberForm, 'dateOfBirth'>) {
    try {
      await newest(kinfoldService.inviteKinfoldFamilyMember({ ...member, relationship: relationship!.id }))
    } catch (error) {
      if (!(error instanceof ApiError)) throw error
      const isExpected = commonUtils.getExpectedExceptionStatusCodes().includes(error.status)
      vm.error = showRefusals(vm.form, error) ?? (isExpected || !vm.form.valid ? undefined : translateMarkup(
        'Error in loading page. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].'))
      return
    }
    kinfoldService.refreshKinfoldSwitchChoices().catch(() => {})
    mixPanelService.trackEvent(KINFOLD_MIXPANEL_TEXT, { type: 'add' })
    clearKinfoldInviteData()
    const kinfoldTerm = await newest(kinfoldService.getKinfoldTerm().catch(() => OV_CONSTANTS.DEFAULT_KINFOLD_TERM))
    commonUtils.thumbsUpModal(
      translate('Account Created!'),
      translate('[[childFirstName]] is now in your [[kinfoldTerm]], and you can use the app to manage their health information. Well done!',
        { childFirstName: member.invitee_first_name, kinfoldTerm }),
      translate('Got It!'), undefined, undefined, undefined, async () => {
        const modal = await kinfoldService.showDidYouKnowKFModal()
        await modal?.result.catch(() => {})
        goToAddMemberFlowFinalSuccessState(relationship!.category === KINFOLD_OTHER_RELATION ? 'friends' : 'family')
      })
  }

  async function cancel() {
    handleMixPanelEvent('Clicked Go Back')
    const isEmpty = !draft && !inviteId && !vm.form.dirty
    const leaves = isEmpty || await confirmLeaving({
      heading: translate('Cancel invite?'), text: translate('You can always invite this person later.'), leaveText: translate('Cancel'),
    })
    if (!leaves) return
    clearKinfoldInviteData()
    leaveFlow()
  }

  void load()
  return vm
}
export type addKinfoldMemberCtrl = ReturnType<typeof addKinfoldMemberCtrl>
