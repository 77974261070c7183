/*
 * Sends the registration's analytics events and names the page they belong to. The wizard calls
 * `namePage` whenever it opens a page, so that events tracked with the page's name in front carry
 * the current one. The edition decides between the two sets of events: `createEvent` is silent for
 * Velmont and `trackVelmont` for everybody else, so callers needn't check it themselves. Nothing
 * is stored here; page, policy part and typed values are read from the wizard or the input event.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import { visitTracker } from '@/shared/forms/visitTracker'
import type { Wizard } from './useWizard'

const TEXTS = OV_CONSTANTS.REGISTRATION_MIXPANEL_TEXT
type Section = keyof typeof TEXTS
/**
 * In the order of the policy parts, read with `privacyStep - 1`: step 1 is `LOCK_N_KEY`, step 4
 * `COLLECT_DATA`.
 */
const POLICY_PARTS = [TEXTS.LOCK_N_KEY, TEXTS.UNDERSTAND_TERMS, TEXTS.TERMS_OF_SERVICE, TEXTS.COLLECT_DATA]

/** Sets the page name by which analytics group the events. */
export function namePage({ pages, cursor, privacyStep }: Pick<Wizard, 'pages' | 'cursor' | 'privacyStep'>): void {
  // `cursor` must already point at an existing page, which is why `open` sets it before calling
  // this. A page without a heading counts as an empty one.
  const { name, heading = '' } = pages[cursor]!
  const part = name === 'privacy' ? ` - ${POLICY_PARTS[privacyStep - 1]}`
    : name === 'opt-out' && isVelmont() ? ' - Share with Velmont Health' : ''
  Orvia.services.commonUtils.updateMixpanelText('Account Creation', heading + part)
}

/** Not for Velmont, which has its own events. */
export function createEvent(section: Section, action: string): void {
  if (!isVelmont()) Orvia.services.mixPanelService.trackEvent([TEXTS.BASE, TEXTS[section], action].join(' - '))
}

/** Tracks an event with the page's name in front. */
export function trackOnPage(event: string): void { Orvia.services.mixPanelService.trackEvent(event, {}, true) }
export function trackVelmont(event: string): void {
  if (isVelmont()) Orvia.services.mixPanelService.trackEvent(event)
}

const EMPLOYEE_EVENTS = {
  no: 'CLICKED NO', yes: 'CLICKED YES', entered: 'ENTERED', 'match-failed': 'EMPLOYEE MATCH FAILED',
}
export function trackEmployee(what: keyof typeof EMPLOYEE_EVENTS): void {
  Orvia.services.mixPanelService.trackEvent(`EMPLOYEE ID REGISTRATION - ${EMPLOYEE_EVENTS[what]}`)
}

export const trackVisit = visitTracker({
  phone: ['Mobile Number'], email: ['Email'], password: ['Password', 'Enterered'],
  confirm_password: ['Confirmed Password', 'Enterered'], first_name: ['First Name'], last_name: ['Last Name'],
  date_of_birth: ['Birth Date'], address_line_1: ['Home Address / Billing Address'],
  address_line_2: ['Apartment, Suite, Unit, Etc.'], city: ['City'], zipcode: ['Zip Code'],
})

/** Fields whose first character is tracked, by page. */
const TYPED_FIELDS: Partial<Record<string, { section: Section, fields: Record<string, string> }>> = {
  createAccountPrefilled: {
    section: 'CREATE_ACCOUNT', fields: { phone: 'Phone Number', email: 'Email', password: 'Password' },
  },
  addPersonalInfoFull: {
    section: 'PERSONAL_INFORMATION',
    fields: {
      first_name: 'First Name', middle_name: 'Middle Name', last_name: 'Last Name', address_line_1: 'Address 1',
      address_line_2: 'Address 2', city: 'City', zipcode: 'Zipcode',
    },
  },
}

export function trackTyping({ pages, cursor, forms }: Wizard, event: Event): void {
  // Pages without an entry fall back to an empty object, so `section` is undefined and typing
  // there is not tracked.
  const { section, fields } = TYPED_FIELDS[pages[cursor]!.name] ?? {}
  if (!section) return
  const { name: field, value } = event.target as HTMLInputElement
  // Length 1 marks the first character: "J" in `first_name` sends "Entered First Name", and going
  // on to "Jo" sends nothing.
  if (value.length === 1 && fields![field]) createEvent(section, `Entered ${fields![field]}`)
  // The repeated password is in no `fields` list. It is tracked once it equals the password in the
  // forms, not at its first character.
  const isRepeated = field === 'confirm_password' && value === forms.registrationForm.password
  if (isRepeated) createEvent(section, 'Entered Confirm Password')
}
