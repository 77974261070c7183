/*
 * Describes each way through the registration as a list of pages, together with the steps that
 * introduce them. Flows share their policy pages and some of their steps, and `pagesOf` turns the
 * chosen one into numbered pages with the wording of the edition. Pages are found by name through
 * `placeOf`, because the same page has different places in different flows.
 */
import { isVelmont } from '@/core/edition'

/** What a page shows. Each kind has its template in `pages`. */
export type PageName =
  | 'accessCode' | 'registrationSteps' | 'createAccount' | 'addPersonalInfo' | 'addPersonalInfo2' | 'ssnVerification'
  | 'verifyId' | 'securityVerification' | 'privacy' | 'auth-step' | 'auth-form' | 'opt-out'
  | 'verifyIDMastercard' | 'verifyPhoneMC' | 'addPersonalInfoFull' | 'createAccountPrefilled'

/**
 * A page as the table below describes it. It has no number yet, as that depends on its place in
 * the flow.
 */
interface Entry {
  name: PageName
  /** Number of the step that the page belongs to, in the flow's `steps`. */
  stepId?: number
  heading?: string
  submitButtonText?: string
  /** The page begins with a picture, which replaces the logo on phones. */
  hideLogo?: boolean
  backDisabled?: boolean
  /** The identity service's view, without our heading and "Back". */
  isComingFromMFE?: boolean
}
/**
 * The id counts from 1, while `placeOf` gives an index from 0. Mixing them up leads to the
 * neighbouring page.
 */
export interface RegistrationPage extends Entry { id: number }
export interface RegistrationStep { stepTitle: string, stepDetails: string }

/**
 * `FLOWS` is a record over this type, so a new name here doesn't compile until it has its pages
 * and steps.
 */
export type Flow = 'accessCode' | 'dataValidation' | 'contactFirst' | 'identityAssist'

const START = 'Let\'s Get Started'
/** The blank at the start is part of the name in analytics. */
const POLICIES_HEADING = ' Policies & Security'

/**
 * Flows place this step differently: it is the first with an access code, but the second with data
 * validation.
 */
const account: RegistrationStep = {
  stepTitle: 'Create Your Account',
  stepDetails: 'We’ll get your account securely set up with some basic information.',
}
const personal: RegistrationStep = {
  stepTitle: 'Personal Information',
  stepDetails: 'We’ll round out the required info to get you moving towards better management of your health.',
}
/**
 * `pagesOf` recognises this very object by identity. A flow that lists a copy of it, as contact
 * first does, wouldn't get Larkfield's wording.
 */
const policies: RegistrationStep = {
  stepTitle: 'Review of Policies and Security',
  stepDetails: 'We’ll walk you through a general overview, and we encourage you to read the full privacy policy and terms of service.',
}

/** People whom the client knows prove who they are by digits of the social security number and a one-time code. */
const proofPages: Entry[] = [
  { name: 'ssnVerification', heading: 'Verify ID' }, { name: 'verifyId', heading: 'Verify ID' }, { name: 'securityVerification' },
]
/**
 * These end every flow, in this order.
 */
const policyPages: Entry[] = [
  { name: 'privacy', hideLogo: true }, { name: 'auth-step', hideLogo: true }, { name: 'auth-form' },
  { name: 'opt-out', hideLogo: true },
]

/**
 * A `stepId` counts from 1 within the flow's own `steps`, so reordering the steps changes what
 * those pages introduce. Step 2 means the personal information with an access code, but the
 * account with data validation. Contact first has no introducing pages, and puts the numbers on
 * the form and policy pages themselves.
 */
const FLOWS: Record<Flow, { steps: RegistrationStep[], pages: Entry[] }> = {
  accessCode: {
    steps: [account, personal, policies],
    pages: [
      { name: 'accessCode', heading: 'Create an Account' },
      { name: 'registrationSteps', stepId: 1, submitButtonText: START },
      { name: 'createAccount', heading: 'Create Your Account', submitButtonText: 'Next' },
      { name: 'registrationSteps', stepId: 2 },
      { name: 'addPersonalInfo', heading: 'Personal Information', submitButtonText: 'Next' },
      { name: 'addPersonalInfo2', heading: 'Personal Information', submitButtonText: 'Create Account' },
      { name: 'registrationSteps', stepId: 3 },
      ...policyPages,
    ],
  },
  dataValidation: {
    steps: [personal, account, policies],
    pages: [
      { name: 'registrationSteps', stepId: 1, submitButtonText: START },
      { name: 'addPersonalInfo', heading: 'Personal Information', submitButtonText: 'Submit' },
      { name: 'addPersonalInfo2', heading: 'Personal Information', submitButtonText: 'Submit' },
      { name: 'registrationSteps', stepId: 2 },
      { name: 'createAccount', heading: 'Create Your Account', submitButtonText: 'Create Account' },
      ...proofPages,
      { name: 'registrationSteps', stepId: 3 },
      ...policyPages,
    ],
  },
  contactFirst: {
    steps: [
      { stepTitle: 'Fill Out Your Profile', stepDetails: 'Create a secure account with just a few easy steps' },
      { ...account, stepDetails: personal.stepDetails },
      {
        ...policies,
        stepDetails: 'We’ll walk you through a general overview, and we encourage you to [[aTag]]read the full Privacy Policy and Terms of Service[[aTagEnd]], which are always available in the link provided.',
      },
    ],
    pages: [
      { name: 'createAccount', stepId: 1, heading: 'Create Your Account', submitButtonText: 'Continue' },
      { name: 'addPersonalInfo', stepId: 2, heading: 'Personal Information', submitButtonText: 'Continue' },
      ...proofPages,
      ...policyPages.map((page) => ({
        ...page, stepId: 3, heading: POLICIES_HEADING, backDisabled: page.name === 'opt-out',
      })),
    ],
  },
  identityAssist: {
    steps: [personal, account, policies],
    pages: [
      { name: 'registrationSteps', stepId: 1, submitButtonText: START },
      { name: 'verifyIDMastercard', stepId: 1, heading: 'Verify ID', submitButtonText: 'Continue' },
      { name: 'verifyPhoneMC', heading: 'Let’s Verify Your Information', isComingFromMFE: true },
      { name: 'addPersonalInfoFull', heading: 'Personal Information', submitButtonText: 'Submit' },
      { name: 'createAccountPrefilled', heading: 'Create Your Account', submitButtonText: 'Create Account' },
      { name: 'registrationSteps', stepId: 3 },
      ...policyPages,
    ],
  },
}

/**
 * Replaces the details of the policies step, whose usual words speak of one policy and one set of
 * terms.
 */
const LINKS_ONLY = 'We’ll walk you through a general overview, and provide links so you can read the applicable terms of service and policies.'

/** Pages and steps of a flow. Larkfield's members accept two sets of terms, so two flows word that step differently. */
export function pagesOf(flow: Flow, isLarkfield = false) {
  const { pages, steps } = FLOWS[flow]
  // The other two flows keep the usual words for Larkfield as well.
  const hasOwnWords = isLarkfield && ['dataValidation', 'identityAssist'].includes(flow)
  // Pages and the replaced step are copies, because `FLOWS` is shared and must stay as it is for
  // the next call. The number comes from the place in the list, so a page put in between renumbers
  // those after it.
  return {
    pages: pages.map((page, index): RegistrationPage => ({
      ...page, id: index + 1,
      // Velmont's account form reads the same in every flow.
      submitButtonText: isVelmont() && page.name === 'createAccount' ? 'Continue' : page.submitButtonText,
    })),
    steps: hasOwnWords ? steps.map((step) => step === policies ? { ...step, stepDetails: LINKS_ONLY } : step) : steps,
  }
}

/**
 * Gives the index of the first page that has one of the names, by the order of the pages and not
 * of the names, or -1 if there is none. In the identity flow `addPersonalInfoFull` is at index 3,
 * and its id is 4.
 */
export const placeOf = (pages: RegistrationPage[], ...names: PageName[]) =>
  pages.findIndex(({ name }) => names.includes(name))
