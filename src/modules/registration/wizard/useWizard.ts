import { computed, nextTick, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { forEdition, isVelmont, THEME_CONSTANTS } from '@/core/edition'
import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import { router } from '@/core/router'
import { sending } from '@/core/sending/sending'
import type { Sending } from '@/core/sending/sending'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { GenderChoice } from '@/modules/login/accountsService'
import { useForm } from '@/shared/forms/useForm'
import type { StateOption } from '@/shared/records/choice'
import { takeUpReading } from '../closing/reading'
import { currentPage } from './currentPage'
import { placeOf } from './flows'
import type { Flow, PageName, RegistrationPage, RegistrationStep } from './flows'
import { newForms, onTheWay } from './forms'
import type { RegistrationParams } from './forms'
import { stillAsked } from './stillAsked'
import { namePage } from './tracking'

const { NOTICES_EMAIL, ROUTE_STATES, SUPPORT_PHONE_NUMBERS, THEME_NAME } = OV_CONSTANTS

export interface VerifiedIdentity {
  firstName?: string
  lastName?: string
  phoneNumber?: string
  date_of_birth?: string
  address1?: string
  address2?: string
  city?: string
  state?: string
  zipcode?: string
  emailAddress?: string
  /** The social security number. */
  nationalId?: string
}

type Text = string | Markup | undefined
/** Handles a failure. The returned text shows on the page. */
type Explain = (error: ApiError) => Text | void
/** Error texts by field. */
type Refusals = Record<string, string | string[] | undefined>
/** Notices that show if the member has left the page before the answer arrives. */
interface Farewell { success?: string, failure?: string }

/** What the platform knows of a person who wants to register. */
const nothingFound = () => ({
  isLimited: false, isListed: false, isOpen: false, asksForSsn: false, clientSlug: '', email: '', phone: '', hasOtherContact: false,
})

/** What the client and the member's own session decide. */
function circumstances(params: RegistrationParams) {
  const { appStorage } = Orvia.services
  const user = appStorage.get<UserInfo>('user_info')
  return {
    isVelmont: isVelmont(),
    isLarkfield: THEME_CONSTANTS.APP_PORTAL === THEME_NAME.LARKFIELD,
    /** The patient portal has sent the member, together with their data. */
    isSSOFlow: !!params.isSSOFlow && !/^false$/i.test(params.isSSOFlow),
    /** The page to open after signing in. On phones the portal returns its parameters as `next_param`. */
    wanted: { next: params.next, params: params.next_param ?? params.params },
    isGuestAccess: appStorage.get('is_guest_session', false),
    acceptedTerms: !!user?.accepted_terms,
    acceptedClientTerms: !!user?.accepted_client_terms,
    noticesEmail: forEdition(NOTICES_EMAIL),
    supportPhoneNumbers: forEdition(SUPPORT_PHONE_NUMBERS),

    noAccessCodeRegistrationFlow: false,
    noAccessCodeRegistrationFlowWithContactFirst: false,
    mastercard_idp: false,
    languageSwitcherDisabled: false,
    employeeIdRegistration: false,
    employeeIDMaxlength: 0,
    /** States in which the client accepts members. */
    stateOptions: [] as StateOption[],
    allStates: [] as StateOption[],
    genderChoices: [] as GenderChoice[],
    ageOfConsent: OV_CONSTANTS.MINIMUM_REGISTRATION_AGE,
    /** Error that names the client's states. Empty if it accepts all. */
    serviceArea: '',
  }
}

/** Results of the checks, for later pages. */
const findings = () => ({
  /** Token of a Kinfold invitation, which replaces the access code. */
  inviteToken: undefined as string | undefined,
  /** Access code and place whose data was filled in. This happens once, so that the member's changes stay. */
  filledInFor: { person: '', isPersonKnown: false, address: '' },
  found: nothingFound(),
  ssnSkipped: false,
  invalidSSN: false,
  userIdentity: undefined as VerifiedIdentity | undefined,
  codeTo: { email: '', phone: '', shownPhone: '' },
  sentCode: undefined as { uid: string, validation_token: string } | undefined,
  showChatOnTFAGenerate: false,
})

/** State of the pages that follow the new account. */
function closing(acceptedClientTerms: boolean) {
  return {
    hasAccount: false,
    ...takeUpReading(),
    /** Larkfield's members accept the client's terms first, then ours. */
    tosStep: acceptedClientTerms ? 2 : 1,
    clientTosAccepted: false,
    orviaTosAccepted: false,
    display_commitment_form: false,
    display_share_data_with_client_toggle: false,
    isMyChartEnabled: false,
    // Without a session `stillAsked` may be left over from another member.
    ...Orvia.services.appStorage.get('auth_token') ? stillAsked.get() : {},
    isDataSharedWithClient: !isVelmont(),
    signatureData: '',
    showTouchIdBtn: false,
    isTouchIdEnabled: false,
    /** E-mail of the new account, for signing in with the fingerprint. */
    email: '',
  }
}

export function useWizard(params: RegistrationParams) {
  const given = circumstances(params)
  let explain: Explain
  /** Errors for fields on other pages. They show when those pages open. */
  let refusedElsewhere: Refusals = {}
  const asking: Sending = sending((error): Text => (!wizard.isGone && explain(error)) || undefined, { mayRepeat: true })
  const wizard = reactive({
    params,
    flow: 'accessCode' as Flow,
    pages: [] as RegistrationPage[],
    steps: [] as RegistrationStep[],
    cursor: 0,
    /** Number of the current step in `steps`. */
    step: 0,
    form: useForm(),
    forms: newForms(params),
    /** An earlier page was filled in. */
    hasTyped: false,
    /** True until the platform has checked the password. */
    isCommonPassword: true,
    /** The request under way, and its failure. */
    asking,
    /** Also true while a page checks what was typed. */
    isBusy: computed((): boolean => asking.isSending || wizard.form.submitting),
    /** Errors from the platform that may hold a link, by field. */
    fieldRefusals: {} as Record<string, string | Markup | undefined>,
    /** The member has left the registration. */
    isGone: false,
    ...given, ...findings(), ...closing(given.acceptedClientTerms),

    open, openPage, changePage, ask, refuse, refuseNext, nothingFound,
  })

  /** Opens the page at this index of the flow, and clears earlier errors. */
  function open(cursor: number): void {
    // Only another page gets a new form. A page that stays needs its form to show errors under the fields.
    if (cursor !== wizard.cursor) {
      wizard.hasTyped ||= wizard.form.dirty
      wizard.form = useForm()
    }
    wizard.cursor = cursor
    wizard.asking.failure = undefined
    wizard.fieldRefusals = {}
    wizard.showChatOnTFAGenerate = false
    const { name, stepId } = wizard.pages[cursor]!
    // The first page resets the step, even without a `stepId`.
    if (stepId || !cursor) wizard.step = stepId ?? 0
    namePage(wizard)
    void nextTick(showRefused)
    if (wizard.flow !== 'identityAssist') return
    // The identity isn't stored, so after a reload the identity check opens again.
    currentPage.set(wizard.userIdentity && !wizard.hasAccount ? placeOf(wizard.pages, 'verifyPhoneMC') : cursor)
    if (name === 'verifyPhoneMC' && router.globals.current.name !== ROUTE_STATES.VERIFY_ID) {
      void leaveFor(ROUTE_STATES.VERIFY_ID, onTheWay(params))
    }
  }
  function openPage(...names: PageName[]): void { open(placeOf(wizard.pages, ...names)) }
  function changePage(step = 1): void { open(wizard.cursor + step) }

  /** Sends one request at a time. `own` replaces the usual handling of a failure. */
  async function ask<Answer>(
    request: () => Promise<Answer>, then?: (answer: Answer) => unknown, own: Explain = (error) => refuse(refusalsOf(error)),
    { found, ...attempt }: Farewell & { found?: () => Promise<Answer | undefined> } = {},
  ): Promise<void> {
    if (asking.isSending) return
    explain = own
    wizard.fieldRefusals = {}
    await asking.send(request, then, { ...attempt, entry: accountData(), found: found as (() => Promise<never>) | undefined })
  }

  /** What the member has entered for the new account, to notice changes between tries. */
  function accountData() {
    const { addressInfoForm, employeeID, personalInfoForm, registrationForm } = wizard.forms
    return [registrationForm, { ...personalInfoForm, image: undefined }, addressInfoForm, employeeID]
  }

  /** Shows each error under its field. Those without a field are returned, to show on the page. */
  function refuse(texts: Refusals): string {
    const all = Object.entries(texts).flatMap(([field, text]) => text?.length ? [{ field, text: [text].flat()[0]! }] : [])
    for (const { field, text } of all) wizard.form.setError(field, text)
    return all.length ? all.filter(({ field }) => !wizard.form.fields[field]).map(({ text }) => text).join(' ')
      : translate('Oops. Something went wrong. Please try again, or contact support if it happens again.')
  }

  function showRefused(): void {
    for (const field of Object.keys(refusedElsewhere).filter((name) => wizard.form.fields[name])) {
      refuse({ [field]: refusedElsewhere[field] })
      delete refusedElsewhere[field]
    }
  }

  /** `refuse` for the page that is just opening. */
  async function refuseNext(texts: Refusals): Promise<void> {
    refusedElsewhere = { ...texts }
    await nextTick()
    asking.failure = refuse(texts)
  }
  return wizard
}
export type Wizard = ReturnType<typeof useWizard>
