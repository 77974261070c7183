import { nextTick, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { forEdition, isVelmont, THEME_CONSTANTS } from '@/core/edition'
import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import type { Markup } from '@/core/texts/markup'
import { useForm } from '@/shared/forms/useForm'
import type { GenderChoice, StateOption } from '@/modules/login/accountsService'
import { currentPage } from './currentPage'
import { newForms } from './forms'
import type { RegistrationParams, TermsOfServiceForm } from './forms'
import { placeOf } from './flows'
import type { Flow, PageName, RegistrationPage, RegistrationStep } from './flows'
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

/** What the platform knows of a person who wants to register. */
const nothingFound = () => ({
  isLimited: false, isOpen: false, asksForSsn: false, clientSlug: '', email: '', phone: '', hasOtherContact: false,
})

/** What the client and the member's own session decide. */
function circumstances(params: RegistrationParams) {
  const { appStorage } = Orvia.services
  const user = appStorage.get<UserInfo>('user_info')
  return {
    isVelmont: isVelmont(),
    isLarkfield: THEME_CONSTANTS.APP_PORTAL === THEME_NAME.LARKFIELD,
    /** The patient portal has sent them, and knows them. */
    isSSOFlow: params.isSSOFlow === 'true',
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
    stateOptions: [] as StateOption[],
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
  const { appStorage } = Orvia.services
  return {
    hasAccount: false,
    privacyStep: appStorage.get('privacyStep', 1),
    /** Larkfield's members accept the client's terms first, then ours. */
    tosStep: acceptedClientTerms ? 2 : 1,
    termsOfServiceForm: appStorage.get<TermsOfServiceForm>('termsOfServiceForm', {}),
    clientTosAccepted: false,
    orviaTosAccepted: false,
    display_commitment_form: false,
    display_share_data_with_client_toggle: false,
    isMyChartEnabled: false,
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
    ajaxLoading: true,
    /** Until the platform has said otherwise. */
    isCommonPassword: true,
    /** What the platform says to the whole page. */
    refusal: undefined as string | Markup | undefined,
    /** The same under a field, where it holds a link. */
    fieldRefusals: {} as Record<string, string | Markup | undefined>,
    registrationDisabledError: '',
    /** The member has left; an answer that still comes is for nobody. */
    isGone: false,
    ...given, ...findings(), ...closing(given.acceptedClientTerms),

    open, openPage, changePage, busy, refuse, nothingFound,
  })

  /** Shows the page at a place of the flow. What was said to the last one is over. */
  function open(cursor: number): void {
    wizard.cursor = cursor
    wizard.form = useForm()
    wizard.refusal = undefined
    wizard.fieldRefusals = {}
    const { name, stepId } = wizard.pages[cursor]!
    if (stepId) wizard.step = stepId
    namePage(wizard)
    if (wizard.flow !== 'identityAssist') return
    currentPage.set(cursor)
    if (name === 'verifyPhoneMC' && router.globals.current.name !== ROUTE_STATES.VERIFY_ID) {
      const { next, next_param, params: back } = params
      void leaveFor(ROUTE_STATES.VERIFY_ID, { next, next_param, params: back })
    }
  }
  function openPage(...names: PageName[]): void { open(placeOf(wizard.pages, ...names)) }
  function changePage(step = 1): void { open(wizard.cursor + step) }

  /** One request at a time, however often a button is pressed. */
  async function busy(run: () => Promise<unknown>): Promise<void> {
    if (wizard.ajaxLoading) return
    wizard.ajaxLoading = true
    wizard.refusal = undefined
    wizard.fieldRefusals = {}
    try { await run() } finally { wizard.ajaxLoading = false }
  }

  /** Shows what the platform refused, each text under its field. The fields may belong to a page that just opened. */
  async function refuse(texts: Record<string, string[] | string | undefined>): Promise<void> {
    await nextTick()
    for (const [field, text] of Object.entries(texts)) wizard.form.setError(field, [text].flat()[0] ?? '')
  }
  return wizard
}
export type Wizard = ReturnType<typeof useWizard>

/** The body of a refusal that the checks know how to read. */
export function refusalOf<Body extends object>(error: unknown): Partial<Body> | undefined {
  if (!(error instanceof ApiError)) throw error
  return error.status === OV_CONSTANTS.settings.BAD_REQUEST ? (error.response.data ?? {}) as Partial<Body> : undefined
}

/** For answers that no rule covers. */
export function reportError(error: unknown, text?: string): void {
  if (!(error instanceof ApiError)) throw error
  Orvia.services.commonUtils.openErrorModal(false, true, false, text, true, error.status)
}
