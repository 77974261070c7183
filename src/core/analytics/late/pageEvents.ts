/**
 * Table that ties the name of a router state to the analytics event sent when that state opens.
 * `trackPageLoad` in `MixPanelService` imports it on demand and looks the state up by name; a
 * state without an entry sends nothing. Where an entry has `properties`, each key is a page
 * parameter and its value is the event property that receives it, and the feature flags are added
 * as well. An entry without them is dispatched with no properties, so the page's parameters never
 * reach the event.
 */
interface PageEvent {
  /**
   * The full name as it is sent. Page events don't get the page and section prefix that
   * `trackEvent` can add, so any such parts must be written out here. The blacklist is compared
   * with this same text. States may share a name, as `teladoc_redirect` and `talk_to_doctor` do.
   */
  event: string
  /** Maps parameters of the page to properties of the event. */
  properties?: Record<string, string>
}

/**
 * Leaves `properties` out instead of setting it to `{}`: an empty object is truthy, so
 * `trackPageLoad` would then attach the feature flags.
 */
const opened = (event: string): PageEvent => ({ event })
/**
 * Opened with `{ challengeId: 7, journeyId: 3 }`, the event carries `challenge_id: 7` and
 * `journey_id: 3`. A parameter the page lacks becomes undefined, and the JSON copy made before
 * sending drops it.
 */
const ofChallenge = (event: string): PageEvent =>
  ({ event, properties: { challengeId: 'challenge_id', journeyId: 'journey_id' } })

/** Events sent when a page opens, by state name. */
export const pageEvents: Partial<Record<string, PageEvent>> = {
  dashboard: opened('Onboarding - Notifications - Clicked Back to Dashboard'),
  rewards: opened('Go to Rewards'),
  rewards_history: opened('Go to Reward History'),
  my_fitness: opened('Go to Connected Health'),
  health_timeline: opened('Go to Health Timeline'),
  labs: opened('Go to Labs'),
  allergies: opened('Go to Allergies'),
  kinfold: opened('Kinfold - Grow Your Kinfold - Opened Page'),
  family_history: opened('Go to Family History'),
  doctors_list: opened('Providers - My Providers - Opened Page'),
  find_a_doctor: opened('Providers - Find Care - Opened Page'),
  health_assessments: opened('Go to Health Assessments'),
  teladoc_redirect: opened('Go to Talk to Doctor'),
  talk_to_doctor: opened('Go to Talk to Doctor'),
  have_emergency: opened('Providers - Find Care - Clicked Emergency Care'),
  procedure_price_compare: opened('Go to Procedure Price Compare'),
  pricing_comparison: opened('Go to Prescription Price Comparison'),
  medicine_reminder: opened('Go to Medication Reminders'),
  medications: opened('Go to Medications'),
  pharmacies_list: opened('Go to Pharmacy List'),
  plan_benefits: opened('Go to Plan Benefits'),
  plan_benefits_documents: opened('Go to Plan Benefit Documents'),
  knowledge_center: opened('Go to Knowledge Center'),
  support: opened('Dashboard - Dashboard - Clicked Support'),
  support_email: opened('Go to Support Email'),
  support_schedule_call: opened('Go to Schedule Support Call'),
  id_cards: opened('My Account - My Account - Clicked Digital Wallet'),
  insurance_payors: opened('Go to Insurance Plans'),
  programs: opened('Go to My Benefits'),
  knowledge_center_benefits: opened('Knowledge center my Benefits section page'),
  resource_category: opened('Go to Resource Category list Page'),
  claim_detail: opened('Go to Claim Detail'),
  feature_detail: opened('Go to Feature Detail'),
  notifications: opened('Onboarding - To-Do List - Toggled to Notifications'),
  reward_timeline: opened('Go to Reward Timeline'),
  add_kinfold_member: opened('My Account - My Account - Clicked Add Member'),
  lifeworks: opened('Go to Lifeworks'),
  onboarding: opened('Go to Create Account'),
  forgot_password: opened('Go to Forgot Password'),
  login: opened('Go to Login'),
  medical_history_quiz: opened('Start Medical History Survey'),
  todo_page: opened('Dashboard - Dashboard - Clicked View your notifications & to-dos'),
  questionnaire_questions: ofChallenge('Start Quiz'),
  quiz_base: { event: 'Start Assessment', properties: { quiz: 'assessment' } },
  journey_quiz_questions: ofChallenge('Start Quiz'),
  questionnaire_response: ofChallenge('View Quiz Results'),
  journey_quiz_answers: ofChallenge('View Quiz Results'),
  member_care_plan_detail: { event: 'Care Plan Detail', properties: { mixpanelName: 'name' } },

  // Tiles of the patient portal
  medrefill: opened('Go to MyChart Medrefill Page'),
  evisit: opened('Go to MyChart E-Visit Page'),
  symptomchecker: opened('Go to MyChart Symptom Checker Page'),
  patientestimates: opened('Go to MyChart Estimates Page'),
  accountsummary: opened('Go to MyChart Billing Page'),
  messages: opened('Go to MyChart Messages Page'),
  appointments: opened('Go to MyChart Appointments Page'),
  scheduling: opened('Go to MyChart Schedule Appointments Page (Provider Screen)'),
  letters: opened('Go to MyChart Letters Page'),
  growthchart: opened('Go to MyChart GrowthCharts Page'),
  questionnaire: opened('Go to MyChart Questionnaires Page'),
}
