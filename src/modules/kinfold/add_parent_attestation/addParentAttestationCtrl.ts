/*
 * Builds the view model of the page where a member signs an attestation for another person's
 * account. The draft comes from the route's parameters or from what the tab has stored. `load`
 * fills its gaps and prepares `signedFor`, the body that `submit` later sends together with the
 * signature. A success clears the stored draft and ends the flow, while refusals go through
 * `refused`. Without a draft, `load` stays pending and the flow ends at once.
 */
import { reactive, watch } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import { loading } from '@/core/loading/loading'
import { leadBack } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { refusalsOf } from '@/core/rest/refusals'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { toDay } from '@/core/texts/days'
import { translateMarkup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { addAgeOfConsent } from '@/shared/behaviours/addAgeOfConsent'
import { addKinfoldTerm } from '@/shared/behaviours/addKinfoldTerm'
import { useForm } from '@/shared/forms/useForm'
import type { KinfoldInviteDraft } from '@/shared/records/kinfoldMember'
import { birthOf, isMinor } from '../flow/birth'
import { goToAddMemberFlowFinalSuccessState, showRefusedPerson, tellOfAdded, unlessAdded } from '../flow/endFlow'
import { findAdded } from '../flow/findAdded'
import { askAboutPerson, clearKinfoldInviteData, forgetOnceAdded, getDraftOfPage } from '../flow/inviteDraft'
import { findRelation, relationKey } from '../flow/relation'

const {
  ADULT_AGE, KINFOLD_CHILDREN_RELATION, KINFOLD_INVITE_STATUS: { ATTESTATION_SIGNED }, settings: { BAD_REQUEST },
} = OV_CONSTANTS
const failure = () => translateMarkup('An error occurred. Please contact us at [[email]].')

/** Members sign that they keep managing the account of their child, or of another relative. */
export function addParentAttestationCtrl(services: Services, { params }: ScreenInputs) {
  const { dynamicSettingsService, kinfoldService } = services
  // True while somebody new is being added. It decides whether refusals about the person go back
  // to the form, and whether `goBack` keeps the draft.
  const isAdding = !!params.addingNewMember
  // A draft in `params` is also stored by this call, so it must come before `unlessAdded` and
  // `forgetOnceAdded`, which read the stored one.
  const draft = getDraftOfPage(params) ?? {}
  const hasDraft = Object.keys(draft).length > 0
  const term = addKinfoldTerm()

  const vm = reactive({
    page: loading(load),
    form: useForm(),
    isAccepted: false,
    signatureData: '',
    authDate: moment(),
    signatureError: undefined as string | undefined,
    failure,
    signing: sending(failure, { outcomes: { [BAD_REQUEST]: refused } }),
    submit, goBack: () => backToPerson(() => leaving(goBack)),
  })
  // Asks about a signature that was begun, while `askAboutPerson` asks about the person's data.
  // `vm.goBack` uses both constants only when it is called, so they can be declared after `vm`.
  const leaving = askToLeave(() => !!vm.signatureData)
  const backToPerson = askAboutPerson(params)

  async function load() {
    // Without a draft another page opens at once, so keep loading until then.
    if (!hasDraft) return new Promise<never>(() => {})
    // If an earlier attempt succeeds after all, this promise stays pending while the flow ends, so
    // nothing below runs for a person who was just added.
    await unlessAdded()
    const [{ client_info }, person, relations] = await Promise.all([
      dynamicSettingsService.memberDynamicSettings(), whoIs(draft),
      // A draft from the form has the relation's record, so the list isn't needed.
      draft.relationship instanceof Object ? [draft.relationship] : kinfoldService.getKinfoldRelationshipChoices(),
      // The text to sign names the age of consent, so the page waits for it.
      kinfoldService.getAgeOfConsent(),
    ])
    // The category decides here whether the person counts as a child, and after sending whether
    // the flow ends on the friends or the family tab.
    const relation_category = person.relation_category || findRelation(person, relations)?.category
    return {
      childFirstName: person.invitee_first_name,
      // Send `draft`, not `person`: the platform knows the names that belong to a username.
      signedFor: { ...draft, relation_category, relationship: (findRelation(draft, relations)?.id ?? relationKey(draft)) || undefined },
      clientName: client_info?.display_name || THEME_CONSTANTS.CLIENT_NAME,
      age: addAgeOfConsent(),
      isChild: relation_category === KINFOLD_CHILDREN_RELATION && isMinor(person),
      expiryDate: toDay(birthOf(person))?.add(ADULT_AGE, 'years'),
    }
  }

  /** Some pages that lead here know only the username, so the rest is looked up. */
  async function whoIs(known: KinfoldInviteDraft): Promise<KinfoldInviteDraft> {
    const { related_member_username: username } = known
    // Both the first name and the category must be known to skip the lookup. Without a username
    // there is nothing to look up by.
    if (!username || (known.invitee_first_name && known.relation_category)) return known
    const member = (await kinfoldService.getKinfoldSwitchChoices()).find((one) => one.username === username)
    // Somebody who isn't in the list is no failure: the page goes on with what the draft has.
    if (!member) return known
    // A stand-by for members without separate name fields: "Ana Maria Lopez" gives "Ana" as first
    // name and "Maria Lopez" as last name.
    const [firstName, ...rest] = member.display_text.split(' ')
    // Known values are spread last, so they win over those looked up. Null and undefined ones are
    // filtered out first, as they would overwrite good values.
    return {
      invitee_first_name: member.invitee_first_name || firstName, invitee_last_name: member.invitee_last_name || rest.join(' '),
      invitee_date_of_birth: member.invitee_date_of_birth, relationship: member.relationship, relation_category: member.relation_category,
      ...Object.fromEntries(Object.entries(known).filter(([, value]) => value != null)),
    }
  }

  function submit() {
    vm.signatureError = undefined
    // The part after `base64,` is what gets sent: "data:image/png;base64,AAAA" gives "AAAA". Text
    // without that mark gives `undefined`, and the next line stops.
    const [, signature] = vm.signatureData.split('base64,')
    if (!vm.isAccepted || !signature) return
    const { childFirstName, isChild, signedFor } = vm.page.data!
    const values = { childFirstName, ...term, adultAge: ADULT_AGE }
    const success = translate('Nice! You’ve added [[childFirstName]] to your family [[kinfoldTerm]].', values)
    // Notes the stored draft before sending. If the member has begun another person's draft by the
    // time the answer comes, that one stays.
    const forget = forgetOnceAdded()
    // Replaces the default test of `findAdded`, a changed status: here an existing attestation is
    // enough.
    const { find, isRead } = findAdded(
      signedFor, ({ parent_attestation_exists, status }) => parent_attestation_exists || status === ATTESTATION_SIGNED)
    // The lists are read before the request goes out, so that `find` can later tell a new entry
    // from an old one. `forget` passes the answer on unchanged.
    return vm.signing.send(() => isRead().then(() => kinfoldService.addParentAttestation({ ...signedFor, signature })).then(forget), () => {
      vm.signatureData = ''
      // The signature is emptied now, so reset the form: otherwise it shows as missing.
      vm.form.reset()
      // The sentence about turning `adultAge` is for minors in the children category; others get
      // the shorter text.
      return tellOfAdded(success, translate(isChild
        ? 'You now have permission to manage [[childFirstName]]’s account. You can transfer ownership to [[childFirstName]] at any time, and when they turn [[adultAge]], they’ll gain control of their account and set sharing permissions with you.'
        : 'You now have permission to manage [[childFirstName]]’s account. You can transfer ownership to [[childFirstName]] at any time', values),
      signedFor.relation_category)
    }, {
      success, entry: signature, found: () => find().then((them) => them && forget(them)),
    })
  }

  /** Refusals about the person show in the form on the page before, all others here. */
  function refused(error: unknown) {
    const { signature, ...others } = refusalsOf(error)
    vm.signatureError = signature
    // Returns no text if the refusal shows elsewhere: at the signature, or in the form that
    // `showRefusedPerson` goes back to. Otherwise the messages are joined, so "A" and "B" become
    // "A B", and an empty result falls back to `failure`.
    if (signature || (isAdding && showRefusedPerson(error))) return
    return Object.values(others).join(' ') || failure()
  }

  function goBack() {
    // When adding, the draft must stay, because the form before shows it again.
    if (!isAdding) clearKinfoldInviteData()
    void leadBack('kinfold')
  }

  watch(() => vm.signatureData, () => { vm.signatureError = undefined })
  Orvia.rootScope.pageTitle = translate('Manage Account')
  if (!hasDraft) goToAddMemberFlowFinalSuccessState()
  return vm
}
/**
 * Shares its name with the function, so one import gives both the controller and the type of its
 * view model.
 */
export type addParentAttestationCtrl = ReturnType<typeof addParentAttestationCtrl>
