import { OV_CONSTANTS } from '@/core/constants'
import type { PageName, RouteParams } from '@/core/routes'
import { encodeParams } from '@/core/wayBack'
import { healthPageOf } from './firstReadableArea'
import type { Viewer } from './menuItem'
import { reads } from './sectionRights'

export interface Destination {
  state: PageName
  params?: RouteParams
  /** The way back: to the page that the member leaves, or to the dashboard. */
  back?: 'here' | 'dashboard'
  /** Analytics event. */
  event?: string
}
type Way = Destination | ((viewer: Viewer) => Destination | undefined)

const { BILLING_AND_INSURANCE_MIXPANEL_TEXT: BILLING, DOCTORS_MIXPANEL_TEXT: DOCTORS, IFRAMEKEYS } = OV_CONSTANTS

const to = (state: PageName, more: Omit<Destination, 'state'> = {}): Destination => ({ state, ...more })
const fromHere = (state: PageName): Destination => ({ state, back: 'here' })
const fromDashboard = (state: PageName, event?: string): Destination => ({ state, back: 'dashboard', event })
const covid = (state: PageName, tab: string): Destination =>
  ({ state, event: `Covid-19 - Covid-19 - Toggled To ${tab}` })

/** A page of the patient portal. */
const portal = (iframe: keyof typeof IFRAMEKEYS, tileState: string = iframe, event?: string): Destination =>
  ({ state: 'mychart', params: { iframeKey: IFRAMEKEYS[iframe], tileState }, back: 'here', event })

const search: Destination = { state: 'rezirire_search', params: { id: 'find-care-search' }, back: 'dashboard' }

function claims(viewer: Viewer) {
  if (reads(viewer, 'claims')) return to('claims_financials')
  if (reads(viewer, 'digitalWallet')) return to('id_cards')
  if (reads(viewer, 'myPolicy')) return to('plan_benefits')
}

function planBenefits({ planCount }: Viewer): Destination {
  if (planCount > 1) return { state: 'plan_benefits_documents', back: 'here' }
  return { state: 'plan_benefits', params: planCount ? { planIndex: 0 } : {}, back: 'here' }
}

const ways = {
  dashboard: to('dashboard'),
  marketplace: fromDashboard('marketplace'),
  calendarMonthView: to('health_calendar_months'),
  settings: to('profile'),
  myProfile: to('my_profile'),

  // Without a journey, "journeys" opens. That page waits for a journey that is still being created, or says that there is none.
  healthJourney: ({ journeyId }) => journeyId ? { ...fromHere('journey_detail'), params: { journeyId } } : to('journeys'),
  rewards: fromHere('rewards'),
  rewardsHistory: fromHere('rewards_history'),
  rewardsTimeline: fromHere('reward_timeline'),
  achievementsInRewardsSystem: to('achievement_details'),
  rewardsInRewardsSystem: fromHere('static_rewards_in_rewards_system'),

  kinfold: to('kinfold'),
  addKinfoldMember: to('add_kinfold_member'),

  health: (viewer) => to(healthPageOf(viewer)),
  connectedHealth: to('my_fitness'),
  healthTimeline: to('health_timeline'),
  labs: to('labs'),
  allergies: to('allergies'),
  familyHistory: to('family_history'),
  healthAssessments: to('health_assessments'),
  medicalConnection: fromHere('medical_connection_list'),
  mychartTile_letters: portal('letters'),
  mychartTile_growthchart: portal('growthchart'),

  providerLandingPage: (viewer) => viewer.hasProviderSearch ? { ...search, back: undefined }
    : to(reads(viewer, 'doctors') ? 'doctors_list' : 'talk_to_doctor'),
  findDoctor: ({ hasProviderSearch }) => hasProviderSearch ? search : to('find_a_doctor'),
  rezirireSearch: search,
  viewDoctors: to('doctors_list'),
  virtualHealth: ({ virtualHealthTabName }) =>
    ({ state: 'virtual_health', back: 'here', event: `Providers - Providers - ${virtualHealthTabName}` }),
  appointmentsList: to('upcoming_appointments_list'),
  procedurePriceCompare: to('procedure_price_compare'),
  getEmergencyHelp: to('have_emergency'),
  talk_to_doctor: to('talk_to_doctor'),
  vaccineDoses: fromDashboard('vaccine_doses'),
  requestVaccine: fromDashboard('squeeze_page_intro'),
  mychartTile_messages: portal('messages', 'messages', `${DOCTORS} - My Doctors - Clicked Messages`),
  mychartTile_appointments: portal('appointments', 'appointments', `${DOCTORS} - My Doctors - Clicked Appointments`),

  medicationsPharmacy: (viewer) =>
    reads(viewer, 'medication') ? to('medications_pharmacies') : fromHere('pharmacies_list'),
  medications: to('medications_pharmacies'),
  reminders: to('medicine_reminder'),
  alerts: to('medication_actions'),
  pricingComparision: to('pricing_comparison'),
  pharmacies: fromHere('pharmacies_list'),

  claimsFinancials: claims,
  claimDetail: to('claim_detail', { params: { showHistoricClaim: true } }),
  billingInsurance: to('billing_insurance'),
  digitalWallet: to('id_cards'),
  insurancePlans: fromHere('insurance_payors'),
  planBenefits,
  mychartTile_estimates: portal('estimates', 'patientestimates', `${BILLING} - Insurance - Clicked Estimates`),
  mychartTile_billing: portal('billing', 'accountsummary', `${BILLING} - Insurance - Clicked Billing`),

  covidResources: ({ isVelmont }) => isVelmont
    ? to('find_a_doctor', { params: { providerData: encodeParams({ covid_testing_location: true }) } })
    : covid('covid_resource_category_list', 'Find Resources'),
  covidContent: covid('covid_content', 'Stay Informed'),
  vaccineTracker: covid('vaccine_tracker', 'Vaccine Tracker'),

  talkToACounselor: to('lifeworks'),
  goToProgramResources: to('programs_resource_category_list'),
  programs: to('programs'),
  knowledgeCenterMyBenefits: ({ myBenefitsSectionId }) =>
    to('knowledge_center_benefits', { params: { sectionId: myBenefitsSectionId } }),
  demoPrograms: to('demo_programs'),
  recommendedPrograms: fromDashboard('demo_recommended_programs', 'Go to Recommended Programs'),
  inProgressPrograms: fromDashboard('demo_in_progress_programs', 'Go to Programs In Progress'),
  completedPrograms: fromDashboard('demo_completed_programs', 'Go to Completed Programs'),

  explore: to('explore'),
  transportation: to('transportation'),
  saveMySpot: to('save_my_spot'),
  knowledgeCenter: to('knowledge_center'),
  support: to('support', { params: { showOther: true } }),
  emailUs: fromHere('support_email'),
  scheduleCall: fromHere('support_schedule_call'),
} satisfies Record<string, Way>
export type DestinationKey = keyof typeof ways

export const isDestination = (key: string): key is DestinationKey => Object.hasOwn(ways, key)

/** Nothing for keys that lead to no page of the app. */
export function destinationOf(key: string | undefined, viewer: Viewer): Destination | undefined {
  const way: Way | undefined = key && isDestination(key) ? ways[key] : undefined
  return typeof way === 'function' ? way(viewer) : way
}
