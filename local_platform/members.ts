import moment from 'moment-timezone'
import { OV_CONSTANTS } from '@/core/constants'
import type { KinfoldPermissionSet } from '@/shared/records/kinfoldMember'
import type { LoginResponse } from '@/modules/login/loginResponse'
import type { ExternalService } from '@/modules/settings/profile/memberProfile'
import type { OrganisationName } from './organisations'
import { born, day, home } from './world'

const { AUTH_TYPE, CLIENT_SLUGS, KINFOLD_ALL_PERMISSION, KINFOLD_READ_PERMISSION, ONBOARDING_STEPS, SECTIONS_MAP } = OV_CONSTANTS
const { TWILIO_STATUS_MAPPING } = OV_CONSTANTS

/** What a sample member has. By default: some records, doctors and medicines, a connected plan and no devices. */
interface Belongings {
  /** The health summary, labs, allergies, documents and family history. */
  records?: 'full' | 'none'
  /** "awaited": labs have yet to answer. "empty": connected, without results. */
  labs?: 'awaited' | 'empty'
  /** Members without providers have no appointments either. */
  providers?: 'all' | 'none'
  /** "none": the member has said that they take none. "unknown": they have no pharmacies either. */
  medicines?: 'all' | 'none' | 'unknown'
  /** The first dose against COVID-19, booked by default. With full records it was given, and the second one is booked. */
  vaccination?: 'not booked' | 'given' | 'missed'
  /** Silent ones have sent nothing yet. */
  devices?: 'sending' | 'silent'
  byHand?: ('provider' | 'blood sugar')[]
  /** The state of the connections to patient portals. "listed": the connection widget has some. */
  portals?: 'connected' | 'one of each' | 'refused' | 'unsupported' | 'empty' | 'lost' | 'listed'
  /** Only connected plans have claims and cards, but a "new" one already has its card. */
  insurance?: 'new' | 'two plans' | 'without ID' | 'typed' | 'none'
  wellnessPrograms?: 'one' | 'none'
  /** "new" members have no challenges, points and events yet; others save for a reward. */
  journey?: 'new' | 'with a goal'
  /** What keeps them from talking to a doctor right away. */
  virtualVisits?: 'unprepared' | 'unregistered'
  todos?: 'all' | 'two' | 'one' | 'portal' | 'insurance'
  /** How many, up to four. */
  notifications?: number
  /** Whose settings, menu and partners they get. */
  organisation?: OrganisationName
  hasHundreds?: boolean
  /** Their records are written as `otherWays.ts` has it. */
  hasOtherWays?: boolean
}

export interface SampleMember extends Belongings {
  name: string
  email: string
  password: string
  /** Only set with a new password, of which the platform gets just the hash. */
  passwordHash?: string
  first_name: string
  last_name: string
  middle_name?: string
  date_of_birth: string
  gender: 'Female' | 'Male' | 'Unknown'
  phone: string
  photo?: string
  /** English by default. */
  language?: string
  /** What differs in the sign-in answer. */
  session: Partial<LoginResponse>
  /** What differs in the profile. */
  profile: Partial<MemberProfile>
  secondStep?: Partial<LoginResponse>
  /** Sign-in is refused in spite of the right password; with `once`, only until the member sends corrected data. */
  refusal?: { status: number, body: unknown, once?: boolean }
  rights?: KinfoldPermissionSet
  touchId?: string
  /** Name of the member who may act for them. Relationships are in `areas/kinfold.ts`. */
  family?: string
  /** Nobody of the family can act for them now. */
  isLocked?: boolean
  /** Has open invitations from relatives. */
  isInvited?: boolean
}

export const extentOf = ({ records }: SampleMember) => records ?? 'some'

type Special = Partial<Omit<SampleMember, 'name' | 'first_name' | 'last_name'>>

const member = (name: string, first_name: string, last_name: string, special: Special = {}): SampleMember => ({
  name, email: `${name}@sample.test`, password: 'Str0ng!pass', first_name, last_name,
  date_of_birth: '1984-05-14', gender: 'Female', phone: '+12025550164', session: {}, ...special,
  // A copy, since members may share `special`.
  profile: { ...special.profile },
})

type Section = keyof typeof SECTIONS_MAP
/** Read access to these sections only; `all` gives every right. */
const only = (...sections: Section[]): KinfoldPermissionSet => ({
  has_complete_access: false, notification_section_access: false,
  normal_sections: sections.map((section) => ({
    section: SECTIONS_MAP[section], permission: section === 'all' ? KINFOLD_ALL_PERMISSION : KINFOLD_READ_PERMISSION,
  })),
})
const relative = (name: string, first_name: string, section: Section, special: Special = {}) =>
  member(name, first_name, 'Marsh', { family: 'alma', rights: only(section), ...special })

const refused = (body: unknown, status = 400): Special => ({ refusal: { status, body } })
const corrected = (body: unknown): Special => ({ refusal: { status: 400, body, once: true } })
const step = (onboarding_step_completed: string): Special => ({ session: { onboarding_step_completed } })
const bySms = (sms_status: string): Special => ({ secondStep: { two_factor_auth_type: AUTH_TYPE.AUTH_CHOICE, sms_status } })
/** The account at the client's patient portal, with a token that is valid for `minutes`. */
export const linkedPortal = (relationship_id: string, minutes: number): ExternalService => ({
  relationship_id, wpr_id: `P-${relationship_id}`, access_token: crypto.randomUUID(),
  access_token_expiry: moment.utc().add(minutes, 'minutes').format('YYYY-MM-DDTHH:mm:ss'),
  accessible_tiles: Object.fromEntries(PORTAL_TILES.map((tile) => [tile, true])),
})
const linked = (...portal: Parameters<typeof linkedPortal>): Partial<MemberProfile> =>
  ({ external_service_ids: { [OV_CONSTANTS.MYCHART]: linkedPortal(...portal) } })
const PORTAL_TILES = [
  'medrefill', 'evisit', 'symptomchecker', 'patientestimates', 'financialAssistance', 'accountsummary', 'appointments',
  'messages', 'scheduling', 'letters', 'growthchart', 'questionnaire',
]
const ofClient = (client_slug: string, client_company_name: string): Partial<MemberProfile> => ({ client_slug, client_company_name })
const unsigned = {
  is_commitment_form_filled: 'false', employee_id: 'LF-20418', is_primary_subscriber: true,
  guideline_url: 'https://pendra.example/guidelines',
} as const

export const sampleMembers = (): SampleMember[] => [
  member('ada', 'Ada', 'Fenwick', {
    records: 'full', medicines: 'all', devices: 'sending', byHand: ['provider', 'blood sugar'], portals: 'connected',
    journey: 'with a goal', todos: 'one', notifications: 2,
  }),

  // On their way through onboarding
  member('nia', 'Nia', 'Okafor', { session: { accepted_terms: false, onboarding_step_completed: ONBOARDING_STEPS.NOT_STARTED } }),
  member('ivy', 'Ivy', 'Tran', step(ONBOARDING_STEPS.NOT_STARTED)),
  member('new', 'Nell', 'Ward', step(ONBOARDING_STEPS.NOT_STARTED)),
  member('tom', 'Tom', 'Bell', { ...step(ONBOARDING_STEPS.INTRO_COMPLETED), gender: 'Male', todos: 'all' }),
  member('terms', 'Tess', 'Moran', {
    profile: { accept_new_terms: { effective_date: day(23), applicable_new_policy_trigger_id: 7 } },
  }),

  // Asked for a second step
  member('sms', 'Sam', 'Ortiz', { ...bySms(TWILIO_STATUS_MAPPING.SMS_SENT), gender: 'Male' }),
  member('app', 'April', 'Pace', { secondStep: { two_factor_auth_type: 'Authenticator App', session_index: 's1' } }),
  member('dnd', 'Dana', 'Novak', bySms(TWILIO_STATUS_MAPPING.DND_FROM_PROVIDER)),
  member('stop', 'Stan', 'Topper', bySms(TWILIO_STATUS_MAPPING.UNSUBSCRIBE_FROM_TWILIO)),

  // With something to do first
  member('form', 'Flora', 'Meade', { session: { ...unsigned } }),
  member('form2', 'Fritz', 'Morrow', {
    secondStep: { two_factor_auth_type: 'Authenticator App' }, session: { ...unsigned, is_commitment_form_filled: false, is_primary_subscriber: false },
  }),
  member('tfa', 'Theo', 'Falk', {
    session: { insurance_portal_data: { tfa_data_string: 'pending-code', member_payor_id: 31, tfa_status: true } },
  }),
  member('nps', 'Nadia', 'Pell', { session: { nps_events: ['sign_in'] } }),
  // Without insurance
  member('saml', 'Saul', 'Amler', {
    session: { is_saml_login: true }, insurance: 'none', records: 'none', wellnessPrograms: 'none',
  }),
  // With two plans and a patient portal
  member('kin', 'Kim', 'Nyland', {
    insurance: 'two plans', records: 'none', vaccination: 'given', todos: 'insurance', organisation: 'with portal', isInvited: true,
    profile: {
      external_service_ids: {
        [OV_CONSTANTS.MYCHART]: { relationship_id: 'R-204', accessible_tiles: { appointments: true, messages: true, questionnaire: true } },
      },
    },
  }),

  // Turned away
  member('warn', 'Wanda', 'Arn', refused({ error_message: ['Your account has been locked for a day. Please contact support.'] })),
  member('claim', 'Clara', 'Ims', refused({ email_unclaimed: ['This email has not been claimed yet.'] })),
  member('client', 'Clive', 'Entwhistle', refused({
    user_client_details: {
      source: CLIENT_SLUGS.PENDRA, webapp_domain: 'https://members.pendra.example',
      app_store_url: 'https://apps.example/pendra', play_store_url: 'https://play.example/pendra',
    },
  })),
  member('plan', 'Paula', 'Lan', refused({ plan: ['Your plan has not been approved yet.'] })),
  member('fix', 'Fiona', 'Xu', corrected({ registration_data_error: [{ user: { phone: ['Enter a valid phone number.'] } }] })),
  member('fix2', 'Felix', 'Xander', {
    ...corrected({ registration_data_error: [{ user: { phone: ['Enter a valid phone number.'] } }] }),
    secondStep: { two_factor_auth_type: 'Authenticator App' },
  }),
  member('off', 'Odette', 'Forde', refused({ detail: 'This account has been closed.' }, OV_CONSTANTS.settings.FORBIDDEN_CODE)),
  member('lock', 'Lorna', 'Ock', refused({}, OV_CONSTANTS.settings.LOCKED_CODE)),

  // A family: Alma may act for all the others
  member('alma', 'Alma', 'Marsh', {
    profile: ofClient(CLIENT_SLUGS.TARROW_COMPANY, 'Tarrow Logistics'), organisation: 'with circles',
    portals: 'empty', todos: 'two', notifications: 4,
  }),
  relative('ben', 'Ben', 'all', {
    date_of_birth: born(12, 290), gender: 'Male', devices: 'sending', virtualVisits: 'unprepared',
  }),
  relative('cora', 'Cora', 'medication', { date_of_birth: '1951-10-21' }),
  relative('dan', 'Dan', 'digitalWallet', { gender: 'Male', virtualVisits: 'unregistered' }),
  relative('eve', 'Eve', 'journeys'),
  relative('flo', 'Flo', 'encounter', { rights: only('encounter', 'scheduling', 'healthCalendar') }),
  relative('ira', 'Ira', 'allergy', { gender: 'Male' }),
  relative('gil', 'Gil', 'all', { date_of_birth: born(12, 120), gender: 'Male', isLocked: true }),
  relative('hal', 'Hal', 'all', { gender: 'Male' }),

  member('menu', 'Mena', 'Upton', {
    profile: ofClient(CLIENT_SLUGS.TARROW_COMPANY, 'Tarrow Logistics'), organisation: 'tarrow', records: 'full', devices: 'silent',
  }),

  // With patient portals: some to connect, one with refused credentials, one that can't be connected
  member('rosa', 'Rosa', 'Lind', {
    profile: { display_sensitive_data: false }, portals: 'one of each', records: 'full', labs: 'awaited', medicines: 'none', vaccination: 'missed',
  }),
  member('will', 'Will', 'Hart', { gender: 'Male', portals: 'refused', medicines: 'unknown' }),
  member('uma', 'Uma', 'Reyes', { portals: 'unsupported', vaccination: 'not booked', organisation: 'without symptom checker' }),
  // With a client's patient portal that has lost its connection
  member('chart', 'Chiara', 'Hartley', { organisation: 'with portal', portals: 'lost', todos: 'portal' }),
  // With the client's patient portal linked: every tile, and a token that soon runs out
  member('lena', 'Lena', 'Brandt', { profile: linked('R-301', 2), organisation: 'with portal', medicines: 'all' }),

  // A second family: Gwen looks after Iris, and Paul lets her read his profile
  member('gwen', 'Gwen', 'Arden'),
  member('iris', 'Iris', 'Arden', { family: 'gwen', rights: only('all'), email: '', date_of_birth: born(15, 0) }),
  member('paul', 'Paul', 'Arden', { family: 'gwen', rights: only('profileSettings'), gender: 'Male' }),

  // Acted for by somebody else: Lea's helper may only read, an administrator helps Desmond
  member('lea', 'Lea', 'Quist', {
    session: { is_original_user: false }, rights: only('doctors', 'myFitness', 'claims', 'digitalWallet', 'surgery'),
    records: 'full', devices: 'sending',
  }),
  member('desk', 'Desmond', 'Kerr', {
    gender: 'Male', profile: { is_admin_impersonation: true }, records: 'full', labs: 'empty', portals: 'listed',
  }),

  // Without address, providers and programs
  member('gus', 'Gus', 'Hollis', {
    gender: 'Male', profile: { address_line_1: '', address_line_2: '', city: '', state: '', zipcode: '' },
    providers: 'none', medicines: 'unknown', organisation: 'without programs',
  }),
  // With more providers than one page of their list holds
  member('max', 'Max', 'Rowan', { gender: 'Male', providers: 'all' }),
  // With virtual health programs: four, and a single one that waits for the insurance
  member('vic', 'Vic', 'Salas', { gender: 'Male', profile: linked('R-303', 600), organisation: 'with virtual programs' }),
  member('pen', 'Penny', 'Rowe', {
    session: { is_plan_active: false }, profile: { ...ofClient(CLIENT_SLUGS.PENDRA, 'Pendra'), future_insurance_available: true },
    organisation: 'pendra',
  }),

  // With plans that aren't connected: one without member ID, others typed by hand
  member('moe', 'Moe', 'Castell', { gender: 'Male', insurance: 'without ID' }),
  member('hana', 'Hana', 'Ito', { insurance: 'typed' }),

  // Journeys: Lev has ranks in place of rewards, Zoe has nothing yet
  member('lev', 'Lev', 'Marek', { gender: 'Male', organisation: 'without rewards' }),
  member('zoe', 'Zoe', 'Lambert', { journey: 'new', records: 'none', providers: 'none', medicines: 'unknown' }),

  // Of employers with programs of their own
  member('cor', 'Corin', 'Vale', {
    gender: 'Male', profile: ofClient(CLIENT_SLUGS.CORWEN, 'Corwen Logistics'), organisation: 'corwen', wellnessPrograms: 'one',
  }),
  member('dun', 'Duncan', 'Moore', { gender: 'Male', profile: ofClient(CLIENT_SLUGS.DUNMORE, 'Dunmore'), organisation: 'dunmore' }),

  // Demonstrations
  member('dem', 'Demi', 'Lowell', { session: { is_demo: true }, profile: linked('R-302', 600), organisation: 'with portal' }),
  member('quenbydemo', 'Quentin', 'Byrd', { gender: 'Male', session: { is_demo: true }, medicines: 'all' }),

  // A child with an account of their own, and a phone from abroad
  member('kid', 'Kit', 'Sayer', { date_of_birth: born(12), gender: 'Unknown', phone: '+442079460018' }),

  // Orla's records are written in other formats, Manny has hundreds of everything
  member('orla', 'Orla', 'O’Brien', {
    hasOtherWays: true, records: 'full', medicines: 'all', devices: 'sending', byHand: ['provider'],
  }),
  member('manny', 'Manny', 'Moore', { gender: 'Male', hasHundreds: true, records: 'full' }),
]

/** For a newly registered member: only the client's plan is known. */
export const nothingYet = {
  insurance: 'new', journey: 'new', medicines: 'unknown', providers: 'none', records: 'none', virtualVisits: 'unprepared',
} satisfies Belongings

function addressOf({ profile }: SampleMember): Partial<MemberProfile> {
  const { address_line_1, address_line_2, city, state, zipcode } = { ...home, ...profile }
  return { address_line_1, address_line_2, city, state, zipcode }
}

/** An account that a parent manages for a relative. Nobody signs in to it, and it is almost empty. */
export const keptMember = (
  name: string, parent: SampleMember, person: Pick<SampleMember, 'first_name' | 'last_name' | 'date_of_birth' | 'gender' | 'photo'>,
): SampleMember => ({
  ...member(name, person.first_name, person.last_name, {
    email: '', password: crypto.randomUUID(), phone: parent.phone, profile: addressOf(parent), family: parent.name, rights: only('all'),
    ...nothingYet, insurance: 'none', wellnessPrograms: 'none',
  }), ...person,
})

export const guest = (): SampleMember => member('guest', 'Guest', '', {
  email: '', phone: '', date_of_birth: '', organisation: 'for guests', providers: 'none', medicines: 'unknown', insurance: 'none',
  profile: { address_line_1: '', city: '', state: '', zipcode: '', pco_number: null },
})
