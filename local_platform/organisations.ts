/*
 * Tells which client a request belongs to, and lays the special values of editions and sample
 * organisations over the general ones. A caller passes its request and the general settings,
 * configurations or features to one of the three functions at the end. Each hands them to `own`,
 * which merges in the values of the edition named by the `app-portal` header, then those of the
 * member's organisation. Later values win, so an organisation can overrule its edition. The tables
 * are functions of `origin` because some entries hold absolute addresses on it. `clientOf` stands
 * apart from this path and reads just the header.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { ClientConfigurations, ClientFeatures, MemberSettings, VirtualHealthProgram } from '@/core/settings/records'
import type { ClientMenuItem } from '@/shared/menu/menuItem'
import type { Asked } from './platform'

const { CLIENT_SLUG_NAME_MAP, CLIENT_SUPPORT_EMAIL } = OV_CONSTANTS
/**
 * Slugs with a company name of their own. For others `clientOf` takes the name from
 * `CLIENT_SLUG_NAME_MAP`, and the `undefined` in the type makes the compiler insist on such a
 * fallback.
 */
const COMPANIES: Record<string, string | undefined> = { orvia: 'Orvia Health', velmont: 'Velmont Health', bh_employee: 'Brookhale' }

/**
 * Needs nothing but the headers, so it also works for calls without a session, where there is no
 * member.
 */
export function clientOf({ headers }: Pick<Asked, 'headers'>) {
  const asked = headers['app-portal']!
  // An unknown edition counts as `orvia`. So does a missing header, which a plain form may lack:
  // `in` then looks for a key "undefined". The cast holds because the check has just proved that
  // the slug is a key.
  const slug = asked in CLIENT_SLUG_NAME_MAP ? asked as keyof typeof CLIENT_SLUG_NAME_MAP : 'orvia'
  const name = CLIENT_SLUG_NAME_MAP[slug]
  // The wider type lets any slug be looked up, since not each needs a support address; those
  // without one get the default address.
  return { slug, name, company: COMPANIES[slug] ?? name, email: (CLIENT_SUPPORT_EMAIL as Record<string, string>)[slug] ?? CLIENT_SUPPORT_EMAIL.default }
}

/** What an organisation changes in the general settings. */
interface Organisation { settings?: MemberSettings, configurations?: ClientConfigurations, features?: ClientFeatures }

/** A menu with an entry of every kind. */
const menu = (origin: string): ClientMenuItem[] => [
  {
    id: 'my-health-item', title: 'Health', translated_title: 'Salud', dashboard_order: 1, order: 2, platform: 'both',
    icon: 'heartbeat',
    sub_items: [
      {
        id: 'labs-subitem', title: 'Test Results', translated_title: 'Resultados', subitem_visible_in_mobile: true,
        icon: 'beaker', dashboard_order: 4,
      },
      { id: 'allergies-subitem', title: 'Allergies', translated_title: 'Alergias' },
    ],
  },
  {
    id: 'dashboard-item', title: 'Home', translated_title: 'Inicio', allowed_access: true, order: 1,
    platform: 'desktop', icon: 'location-home',
  },
  {
    id: 'medicine-item', title: 'Pharmacy', translated_title: 'Farmacia', dashboard_order: 2, order: 3,
    platform: 'both', icon: 'pills',
    default_sub_item_id: 'pharmacies',
  },
  {
    id: 'knowledge-center-subitem', title: 'Benefits Guide', title_mobile: 'Guide',
    translated_title: 'Guía de beneficios',
    allowed_access: true, external_link: `${origin}/partner/Benefits Guide`, dashboard_order: 3, order: 4,
    platform: 'both', icon: 'books',
  },
  {
    id: 'settings-item', title: 'Settings', translated_title: 'Ajustes', dashboard_order: 5, order: 6,
    platform: 'both', icon: 'settings',
  },
  {
    id: 'program-item', title: 'Programs Opening in May', allowed_access: true, click_disabled: true,
    dashboard_order: 6, order: 5,
    platform: 'both', icon: 'programs',
  },
  // Hidden: it needs `allowed_access`, and has none.
  { id: 'navigator', title: 'Way Finding', dashboard_order: 7, order: 7, platform: 'both', icon: 'location-navigator' },
  // The app doesn't know this entry, so it leaves it out.
  {
    id: 'parking-permits', title: 'Parking Permits', allowed_access: true, dashboard_order: 8, order: 8,
    platform: 'both', icon: 'car',
  },
]

/**
 * The defaults stand before `...item`, so an entry can overrule them: Home stays on `desktop`
 * while the others get `both`. The order stands after it and follows the position in this list:
 * Support is the fourth entry, so its `order` and `dashboard_order` are 4. To move an entry, move
 * its line.
 */
const guestMenu: ClientMenuItem[] = [
  { id: 'dashboard-item', title: 'Home', translated_title: 'Inicio', platform: 'desktop', icon: 'location-home' },
  { id: 'find-provider-subitem', title: 'Find a Provider', translated_title: 'Buscar un proveedor', icon: 'stethoscope' },
  { id: 'find-pharmacies-subitem', title: 'Find a Pharmacy', translated_title: 'Buscar una farmacia', icon: 'pills' },
  { id: 'support-item', title: 'Support', translated_title: 'Ayuda', icon: 'question' },
  { id: 'create-account', title: 'Create an Account', translated_title: 'Crear una cuenta', icon: 'people-useroutline' },
].map((item, index) => ({ platform: 'both', allowed_access: true, ...item, order: index + 1, dashboard_order: index + 1 }))

const { EVERYDAY } = OV_CONSTANTS.VIRTUAL_HEALTH.PROGRAM.AVAILABILITY
/**
 * Shared start of three programs. It must be spread first, since Nurse Line then replaces the
 * empty `availability` with its own hours. Online Counseling leaves it out, and so has no
 * `redirection_method`.
 */
const always = { availability: [], redirection_method: OV_CONSTANTS.TELADOC_REDIRECTION_CHOICE_MAP.WEB_APP }

/** Virtual health programs: in a partner's app, by single sign-on, in the patient portal, and one that is closed now. */
const programs = (origin: string): VirtualHealthProgram[] => [
  {
    ...always, id: 1, name: 'mdlive', display_name: 'Virtual Urgent Care', raw_name: 'virtual_urgent_care', computed_price: 45,
    android_package_name: 'example.urgentcare', android_url_scheme: 'urgentcare://', ios_url_scheme: 'urgentcare://',
    app_store_link: 'https://apps.example/urgentcare',
    account_url: `${origin}/partner/Virtual Urgent Care`, account_button_text: 'Open Virtual Urgent Care', account_button_text_raw: 'Open',
    details_description: '<p>Talk to a doctor by video about colds, rashes, infections and other things that can’t wait.</p>',
    availability_title: 'Availability', availability_text: 'Day and night, every day of the year.',
    response_title: 'Response time', response_description: 'Most members see a doctor within 15 minutes.',
    instructions_title: 'How it works',
    instructions: ['Create your account.', 'Say what is wrong.', 'Meet your doctor.'].map((instruction_description) => ({ instruction_description })),
    partner: { launch_description: 'Talk to a doctor by video about colds, rashes, infections and other things that can’t wait.', details_description_title: 'See a doctor from home' },
  },
  {
    availability: [], id: 2, name: 'online_counseling', display_name: 'Online Counseling', raw_name: 'online_counseling', computed_price: 80,
    is_sso_enabled: true, account_button_text: 'Meet a Counselor', account_button_text_raw: 'Meet a Counselor',
    details_description: '<p>Meet a licensed counselor from home. Evenings and weekends, too.</p>',
    partner: { launch_description: 'Meet a licensed counselor from home. Evenings and weekends, too.', details_description_title: 'Somebody who listens' },
  },
  {
    ...always, id: 3, name: 'evisit', display_name: 'Skin Check by Photo', raw_name: 'skin_check', computed_price: 59,
    consultation_url: '/mychart/?tileState=evisit&iframeKey=99cb', consultation_button_text: 'Send Photos', consultation_button_text_raw: 'Send Photos',
    details_description: '<p>Send photos of your skin and read a dermatologist’s answer within two days.</p>',
    partner: { launch_description: 'Send photos of your skin and read a dermatologist’s answer within two days.', details_description_title: 'An answer without a visit' },
  },
  {
    ...always, id: 4, name: 'nurse_line', display_name: 'Nurse Line', raw_name: 'nurse_line',
    // Open for a minute at midnight, so it shows as closed.
    availability: [{ day: EVERYDAY, time_start: '12:00 AM', time_end: '12:00 AM', timezone: 'America/Chicago' }],
    account_url: `${origin}/partner/Nurse Line`, account_button_text: 'Ask a Nurse', account_button_text_raw: 'Ask a Nurse',
    details_description: '<p>Ask a nurse anything about your health.</p>',
    availability_title: 'Availability', availability_text: 'The line opens again soon.',
    partner: { launch_description: 'Ask a nurse anything about your health.', details_description_title: 'Ask before you go' },
  },
]

/**
 * Keys are the names that a sample member's `organisation` can hold. An entry lists just what
 * differs from the general values. `satisfies` checks the entries but keeps their exact keys; a
 * type annotation with `Record<string, Organisation>` would turn `OrganisationName` into plain
 * `string`, and a misspelt name would no longer fail to compile.
 */
const organisations = (origin: string) => ({
  'for guests': { configurations: { is_menu_config_enabled: true, menu_config: guestMenu } },
  'with portal': { settings: { is_mychart_integration_enabled: true }, features: { mychart: { enabled: true } } },
  'with circles': { settings: { client_info: { kinfold_term: 'Circle' }, display_commitment_form: true } },
  tarrow: {
    settings: {
      client_info: {
        name: 'tarrow_logistics', display_name: 'Tarrow Logistics', way_finding: true, disable_claims_financials_page: true,
      },
      member_permissions: { points_permission: false },
    },
    configurations: { is_menu_config_enabled: true, menu_config: menu(origin), dashboard_tile_count: 2 },
    features: {
      hero_carousel_slide_interval: 0, labs: { hide_physicians: true },
      clinical_summary_settings: Object.fromEntries(
        ['encounters', 'immunizations', 'surgeries', 'procedures'].map((section) => [section, { providers: { hide: true } }])),
    },
  },
  'without symptom checker': { settings: { symptom_checker_enabled: false } },
  'without programs': { settings: { client_info: { telemedicine_partners: [] }, has_eligible_program_resources: false } },
  'with virtual programs': { settings: { client_info: { telemedicine_partners: programs(origin) } } },
  pendra: { settings: { client_info: { name: 'pendra', display_name: 'Pendra' } } },
  'without rewards': {
    settings: { member_permissions: { rewards_permission: false, reward_system_permission: { rewards_permission: false } } },
  },
  corwen: {
    settings: {
      client_info: {
        name: 'corwen_logistics', display_name: 'Corwen Logistics', hide_single_program_list_page: true,
        client_specific_support_enabled: true, client_support_phone: '2055550180', client_support_email: 'care@corwen.example',
      },
      banner_section: {
        doctors_section: { text: 'On Thursdays the company clinic sees you without an appointment.', redirect_url: '/find-care-search/' },
      },
    },
  },
  // Without external URLs, members read about COVID-19 in the app.
  dunmore: { settings: { client_info: { name: 'dunmore', display_name: 'Dunmore', covid_19_external_urls: undefined } } },
}) satisfies Record<string, Organisation>
/**
 * Follows the keys above, so a new entry there is a valid name at once.
 */
export type OrganisationName = keyof ReturnType<typeof organisations>

/** An organisation's values replace the general ones field by field, lists as a whole. */
function merged<T extends object>(general: T, own: Partial<T> = {}): T {
  // Lists and null don't count as records. That is why `telemedicine_partners: []` empties the
  // list instead of leaving the general programs in place.
  const isRecord = (value: unknown): value is object => !!value && typeof value === 'object' && !Array.isArray(value)
  const values = Object.entries(own).map(([name, value]) => {
    // Merging goes deeper only where both sides hold a record. For `pendra`, `client_info` is a
    // record on both sides if the general settings have one, so `name` and `display_name` change
    // and its other fields stay. Where the general side has no record, the own value is taken as
    // it is.
    const before = general[name as keyof T]
    // The value is not tested for being empty. An interval of 0, a `false` permission and an
    // explicit `undefined`, as in `dunmore`, all replace the general value; only a field that is
    // left out keeps it.
    return [name, isRecord(before) && isRecord(value) ? merged(before, value) : value]
  })
  // Builds a new object and leaves `general` as it was, so the same general settings can serve the
  // next member. Nested records that nothing overrules are still shared with `general`, so don't
  // change the result in place.
  return { ...general, ...Object.fromEntries(values) as Partial<T> }
}
/**
 * Values that belong to an edition whatever the member's organisation. Keys are compared with the
 * `app-portal` header itself, without the fallback of `clientOf`, so an edition that isn't listed
 * changes nothing.
 */
const editions = (origin: string): Record<string, Organisation> => ({
  velmont: {
    settings: { client_info: { base_client_url: `${origin}/patient-portal/` } },
  },
})
/**
 * Computes one part of the settings for the asking member. `Part` ties the name of the part to the
 * type of `general`, so settings can't be merged into features by mistake. It reads
 * `member.organisation` unchecked and therefore needs a call with a signed-in member.
 */
function own<Part extends keyof Organisation>({ headers, member, origin }: Asked, part: Part, general: NonNullable<Organisation[Part]>) {
  const organisation: Organisation = member.organisation ? organisations(origin)[member.organisation] : {}
  // The order decides who wins: general values, then the edition, then the organisation. A
  // `pendra` member in the `velmont` edition gets `base_client_url` from the edition and `name`
  // from the organisation. Where either has nothing for this part, `merged` receives `undefined`
  // and its default `{}` leaves the values alone.
  return merged(merged(general, editions(origin)[headers['app-portal']!]?.[part]), organisation[part])
}

/**
 * These three fix the part, so callers need to know neither its name nor the order of merging.
 */
export const memberSettingsOf = (asked: Asked, general: MemberSettings) => own(asked, 'settings', general)
export const configurationsOf = (asked: Asked, general: ClientConfigurations) => own(asked, 'configurations', general)
export const featuresOf = (asked: Asked, general: ClientFeatures) => own(asked, 'features', general)
