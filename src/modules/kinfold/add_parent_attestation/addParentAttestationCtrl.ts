import { reactive } from 'vue'
import type { Moment } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import type { ScreenInputs } from '@/core/screens'
import { toDay } from '@/core/texts/days'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { goToAddMemberFlowFinalSuccessState } from '../flow/endFlow'
import { clearKinfoldInviteData, getKinfoldInviteData } from '../flow/inviteDraft'
import { isMinor } from '../flow/openMember'
import type { KinfoldInviteDraft } from '../kinfoldMember'

const { ADULT_AGE, KINFOLD_CHILDREN_RELATION, KINFOLD_OTHER_RELATION } = OV_CONSTANTS

/** A parent signs that the account of a child, or of somebody who can't do it, stays in their hands. */
export function addParentAttestationCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, dynamicSettingsService, kinfoldService } = services
  const isAdding = !!params.addingNewMember
  const newest = latest()

  const vm = reactive({
    ajaxLoading: true,
    isReady: false,
    clientName: '',
    isChild: false,
    isAccepted: false,
    signatureData: '',
    submitted: false,
    authDate: moment(),
    expiryDate: undefined as Moment | undefined,
    apiError: undefined as string | Markup | undefined,
    signatureError: undefined as string | undefined,
    submit, goBack,
  })
  let draft: KinfoldInviteDraft = {}

  /** Some who lead here know the person only by the username. */
  async function whoIs(known: KinfoldInviteDraft): Promise<KinfoldInviteDraft> {
    const { related_member_username: username } = known
    if (!username || (known.invitee_first_name && known.relation_category)) return known
    const member = (await kinfoldService.getKinfoldSwitchChoices()).find((one) => one.username === username)
    if (!member) return known
    const [firstName, ...rest] = member.display_text.split(' ')
    return {
      invitee_first_name: member.invitee_first_name || firstName, invitee_last_name: member.invitee_last_name || rest.join(' '),
      invitee_date_of_birth: member.invitee_date_of_birth, relationship: member.relationship, relation_category: member.relation_category,
      ...Object.fromEntries(Object.entries(known).filter(([, value]) => value !== undefined)),
    }
  }

  async function load(known: KinfoldInviteDraft) {
    try {
      const [settings, person] = await newest(Promise.all([dynamicSettingsService.memberDynamicSettings(), whoIs(known)]))
      const { invitee_date_of_birth, relation_category, relationship } = person
      const category = relation_category || (typeof relationship === 'object' ? relationship.category : undefined)
      draft = { ...person, relation_category: category }
      vm.clientName = settings.client_info?.display_name ?? ''
      vm.isChild = category === KINFOLD_CHILDREN_RELATION && isMinor({ invitee_date_of_birth })
      vm.expiryDate = toDay(invitee_date_of_birth)?.add(ADULT_AGE, 'years')
      vm.isReady = true
    } catch (error) {
      fail(error)
    }
    vm.ajaxLoading = false
  }

  function fail(error: unknown) {
    if (commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)) return
    vm.apiError = translateMarkup('An error occurred. Please contact us at [[email]].')
  }

  async function submit() {
    vm.submitted = true
    vm.apiError = vm.signatureError = undefined
    const [, signature] = vm.signatureData.split('base64,')
    if (!vm.isAccepted || !signature) return
    const { relationship } = draft
    vm.ajaxLoading = true
    try {
      await newest(kinfoldService.addParentAttestation({
        ...draft, signature, relationship: typeof relationship === 'object' ? relationship.id : relationship,
      }))
    } catch (error) {
      vm.ajaxLoading = false
      return refused(error)
    }
    kinfoldService.refreshKinfoldSwitchChoices().catch(() => {})
    clearKinfoldInviteData()
    await tellOfSuccess()
  }

  /** What concerns the person belongs under the fields of the form before; everything else is told here. */
  function refused(error: unknown) {
    const { '': general, signature, ...ofPerson } = refusalsOf(error)
    vm.signatureError = signature
    vm.apiError = general
    if (signature || general) return
    if (isAdding && Object.keys(ofPerson).length) goBack({ errorOccurred: commonUtils.encodeParams(ofPerson) })
    else if (Object.keys(ofPerson).length) vm.apiError = Object.values(ofPerson).join(' ')
    else fail(error)
  }

  async function tellOfSuccess() {
    const kinfoldTerm = await newest(kinfoldService.getKinfoldTerm().catch(() => OV_CONSTANTS.DEFAULT_KINFOLD_TERM))
    const values = { childFirstName: draft.invitee_first_name, kinfoldTerm, adultAge: ADULT_AGE }
    commonUtils.thumbsUpModal(
      translate('Nice! You’ve added [[childFirstName]] to your family [[kinfoldTerm]].', values),
      translate(vm.isChild
        ? 'You now have permission to manage [[childFirstName]]’s account. You can transfer ownership to [[childFirstName]] at any time, and when they turn [[adultAge]], they’ll gain control of their account and set sharing permissions with you.'
        : 'You now have permission to manage [[childFirstName]]’s account. You can transfer ownership to [[childFirstName]] at any time', values),
      translate('Got It!'), undefined, undefined, undefined, async () => {
        const modal = await kinfoldService.showDidYouKnowKFModal()
        await modal?.result.catch(() => {})
        goToAddMemberFlowFinalSuccessState(draft.relation_category === KINFOLD_OTHER_RELATION ? 'friends' : 'family')
      })
  }

  function goBack(extraParams?: { errorOccurred: string }) {
    if (!isAdding) clearKinfoldInviteData()
    void commonUtils.goBackToState(params.params, 'kinfold', {}, extraParams)
  }

  const known = getKinfoldInviteData()
  Orvia.rootScope.pageTitle = translate('Manage Account')
  if (known && Object.keys(known).length) void load(known)
  else goToAddMemberFlowFinalSuccessState()
  return vm
}
export type addParentAttestationCtrl = ReturnType<typeof addParentAttestationCtrl>
