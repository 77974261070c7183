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

/** The person as the identity service knows them. */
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
/** What a failure means. What comes back is told on the page. */
type Explain = (error: ApiError) => Text | void
/** By field. */
type Refusals = Record<string, string | string[] | undefined>
/** What somebody who has left by then hears of it. */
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
    /** The patient portal has sent them, and knows them. */
    isSSOFlow: !!params.isSSOFlow && !/^false$/i.test(params.isSSOFlow),
    /** The page to open after signing in. What it needs comes back from the portal by another name on the phone. */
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
    /** Where the client's members live. */
    stateOptions: [] as StateOption[],
    allStates: [] as StateOption[],
    genderChoices: [] as GenderChoice[],
    ageOfConsent: OV_CONSTANTS.MINIMUM_REGISTRATION_AGE,
    /** Says where the client's members live, when not everywhere. */
    serviceArea: '',
  }
}

/** What the answers of the checks leave for later ones. */
const findings = () => ({
  /** Came with an invitation to Kinfold, and stands for an access code. */
  inviteToken: undefined as string | undefined,
  /** What the client knows is filled in once for each access code and ZIP code. Then the member has the last word. */
  filledInFor: { person: '', isPersonKnown: false, address: '' },
  found: nothingFound(),
  ssnSkipped: false,
  invalidSSN: false,
  userIdentity: undefined as VerifiedIdentity | undefined,
  /** Where the one-time code goes. */
  codeTo: { email: '', phone: '', shownPhone: '' },
  sentCode: undefined as { uid: string, validation_token: string } | undefined,
  showChatOnTFAGenerate: false,
})

/** The pages that follow the new account. */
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
    // A session that ran out leaves them to whoever registers next.
    ...Orvia.services.appStorage.get('auth_token') ? stillAsked.get() : {},
    isDataSharedWithClient: !isVelmont(),
    signatureData: '',
    showTouchIdBtn: false,
    isTouchIdEnabled: false,
    /** Of the new account, for signing in with the fingerprint. */
    email: '',
  }
}

/** The registration as its pages see it, and the moves between them. */
export function useWizard(params: RegistrationParams) {
  const given = circumstances(params)
  let explain: Explain
  /** What was refused of other pages, until they open. */
  let refusedElsewhere: Refusals = {}
  const asking: Sending = sending((error): Text => (!wizard.isGone && explain(error)) || undefined, { mayRepeat: true })
  const wizard = reactive({
    params,
    flow: 'accessCode' as Flow,
    pages: [] as RegistrationPage[],
    steps: [] as RegistrationStep[],
    cursor: 0,
    /** The step of the list that members are at. */
    step: 0,
    form: useForm(),
    forms: newForms(params),
    /** On a page before this one. */
    hasTyped: false,
    /** Until the platform has said otherwise. */
    isCommonPassword: true,
    /** Whether something is on its way to the platform, and what came of it. */
    asking,
    /** Some pages look at what was typed before they send it. */
    isBusy: computed((): boolean => asking.isSending || wizard.form.submitting),
    /** What it says to a field, where that holds a link. */
    fieldRefusals: {} as Record<string, string | Markup | undefined>,
    /** The member has left. */
    isGone: false,
    ...given, ...findings(), ...closing(given.acceptedClientTerms),

    open, openPage, changePage, ask, refuse, refuseNext, nothingFound,
  })

  /** Shows the page at a place of the flow. What was said to the last one is over. */
  function open(cursor: number): void {
    // A page that stays keeps its form, where refusals find their fields.
    if (cursor !== wizard.cursor) {
      wizard.hasTyped ||= wizard.form.dirty
      wizard.form = useForm()
    }
    wizard.cursor = cursor
    wizard.asking.failure = undefined
    wizard.fieldRefusals = {}
    wizard.showChatOnTFAGenerate = false
    const { name, stepId } = wizard.pages[cursor]!
    // Whoever is led back to the very beginning has no step behind them.
    if (stepId || !cursor) wizard.step = stepId ?? 0
    namePage(wizard)
    void nextTick(showRefused)
    if (wizard.flow !== 'identityAssist') return
    // Nobody keeps who the person is: after a reload only the identity service can tell it again.
    currentPage.set(wizard.userIdentity && !wizard.hasAccount ? placeOf(wizard.pages, 'verifyPhoneMC') : cursor)
    if (name === 'verifyPhoneMC' && router.globals.current.name !== ROUTE_STATES.VERIFY_ID) {
      void leaveFor(ROUTE_STATES.VERIFY_ID, onTheWay(params))
    }
  }
  function openPage(...names: PageName[]): void { open(placeOf(wizard.pages, ...names)) }
  function changePage(step = 1): void { open(wizard.cursor + step) }

  /** Asks or tells the platform something, one thing at a time. `own` says what a failure means where the fields can't. */
  async function ask<Answer>(
    request: () => Promise<Answer>, then?: (answer: Answer) => unknown, own: Explain = (error) => refuse(refusalsOf(error)),
    { found, ...attempt }: Farewell & { found?: () => Promise<Answer | undefined> } = {},
  ): Promise<void> {
    if (asking.isSending) return
    explain = own
    wizard.fieldRefusals = {}
    await asking.send(request, then, { ...attempt, entry: accountData(), found: found as (() => Promise<never>) | undefined })
  }

  /** Should the account be there already, whoever has changed something since, on whatever page, learns that it wasn't saved. */
  function accountData() {
    const { addressInfoForm, employeeID, personalInfoForm, registrationForm } = wizard.forms
    return [registrationForm, { ...personalInfoForm, image: undefined }, addressInfoForm, employeeID]
  }

  /** Each text stands under its field. What concerns none of them comes back, to be told on the page. */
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

  /** The same on the page that has just opened. What concerns another one stands there, too, when the member gets to it. */
  async function refuseNext(texts: Refusals): Promise<void> {
    refusedElsewhere = { ...texts }
    await nextTick()
    asking.failure = refuse(texts)
  }
  return wizard
}
export type Wizard = ReturnType<typeof useWizard>
