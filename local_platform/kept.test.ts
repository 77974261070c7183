// @vitest-environment node
// What members change shows in every answer that contains it.
import { publicEncrypt } from 'node:crypto'
import { beforeEach, expect, test } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import type { ClientFeatures, MemberSettings } from '@/core/settings/records'
import type { AchievementUserSection, BadgeDetail, BadgePage, UnlockedBadge } from '@/modules/achievements/achievementService'
import type { CalendarMonths } from '@/modules/calendar/calendarRecords'
import type { ClaimListPage, ClaimsAndFinancials } from '@/modules/claims_financials/claimsFinancialsService'
import type { DashboardDetails } from '@/modules/dashboard/dashboardService'
import type { CareNeedDetail, JourneyDetail, MemberStageChallenge } from '@/modules/health_journey/journeysService'
import type { QuizDefinition } from '@/modules/health_journey/quiz_base/quiz'
import type { MedicalHistoryQuestionnaire } from '@/modules/health_journey/quiz_forms/records'
import type { HealthAssessmentItem } from '@/modules/health_journey/quizService'
import type { PointsHistoryPage, RewardDetail, RewardList, RewardOrder } from '@/modules/health_journey/rewards/rewardsService'
import type { LoginResponse } from '@/modules/login/loginResponse'
import { DoseStatus } from '@/modules/medications_pharmacies/medicineRecords'
import type { MemberPharmaceutical, PendingRefill, Pharmaceutical, PrescriptionFilterChoices, PrescriptionSearchResult, Reminders } from '@/modules/medications_pharmacies/medicineRecords'
import type { Pharmacy, PharmacySearchPage } from '@/modules/medications_pharmacies/pharmaciesService'
import type { WellnessProgramDetail, WellnessProgramList } from '@/modules/my_benefits/programs/programsService'
import type { PreVisitRegistration } from '@/modules/my_doctors/pre_visit_appointment_sched_form/preVisitRecords'
import type { MedicalRecordConnections, ProviderMrcStatus, ReleaseReply } from '@/modules/my_doctors/recordConnections'
import type { TeladocPrerequisites } from '@/modules/my_doctors/talk_to_doctor/teladocService'
import type { ClinicalSummary } from '@/modules/my_health/clinical_summary/clinicalSummary'
import { physicianName } from '@/modules/my_health/clinical_summary/physicianName'
import type { ConnectedSources, ImmunizationDose } from '@/modules/my_health/connected_health/dodirUPIService'
import type { WellnessDetail, WellnessOverview, WellnessReading, WellnessSources } from '@/modules/my_health/connected_health/wellness'
import type { MedicalDocument } from '@/modules/my_health/medical_documents/medicalDocsService'
import type { MedicalHistoryPage } from '@/modules/my_health/myHealthService'
import type { OnboardingTaskList, OnboardingTodo } from '@/modules/onboarding/onboardingService'
import type { AllergiesReply, AllergyAddChoices, AllergyDetail } from '@/modules/settings/allergies/allergiesService'
import type { FamilyMemberDetail, FamilySelectorChoice } from '@/modules/settings/family_history/familyMembers'
import type { IdCard } from '@/modules/settings/id_cards/IdCardsService'
import type { MemberInsurance } from '@/modules/settings/insurance/insurancePayorsService'
import type { MemberPayor } from '@/modules/settings/insurance/payorService'
import type { MemberNotification, NotificationCounts, NotificationSettingCategory } from '@/modules/settings/notifications/notificationService'
import type { BackupCode } from '@/modules/settings/privacy_security/twoFactorAuthService'
import type { MfConnection } from '@/modules/third_party_integrations/mf_connect/mfConnectClient'
import type { QuestionnaireDetail, QuestionnaireResponseItem } from '@/shared/questionnaire/records'
import type { AppointmentFilterChoices, AppointmentRecord, CancelModalContent, VaccineStatus } from '@/shared/records/appointmentRecords'
import type { AppointmentSlot } from '@/shared/records/appointmentSlot'
import type { Choice } from '@/shared/records/choice'
import type { KinfoldActivity, KinfoldMember, KinfoldPermissionSet, KinfoldSectionChoice, KinfoldSwitchChoice } from '@/shared/records/kinfoldMember'
import type { PortalDoctorList } from '@/shared/records/portals'
import type { ProviderRecord, ProviderSearchPage } from '@/shared/records/providerRecords'
import { localKeys } from '../build/local_keys'
import { QUESTIONNAIRES } from './areas/journeys'
import { pages } from './areas/patient_portal'
import { pages as aggregator } from './areas/wellness'
import { calls } from './calls'
import { hashed } from './secrets'
import { platform } from './server'
import { day, physicians } from './world'

const { ACCUMULATED_DOCTOR_PROFILE_STATUS: STATUS } = OV_CONSTANTS

// The cases share one platform and change it freely. Without the reset a favorite or a password
// from one case would show in the next, and results would depend on the order of the tests.
beforeEach(() => platform.reset())

const HEADERS = { accept: 'application/json', portal: 'orvia', 'app-portal': 'orvia', host: 'platform.test' }

/** Calls go by their endpoint key, with ids and query behind it: "GET allergies/101?type=2". A refusal is thrown. */
const askWith = (token: string, language = 'en') => async <Data>(call: string, body: object = {}): Promise<Data> => {
  // Splits a call into method, key, ids and query. 'DELETE mf.deleteConnection/c/u/71/5' gives the
  // key mf.deleteConnection and the ids c/u/71/5; a missing query comes out as an empty text.
  const [, method, key, ids = '', query] = /^(\w+) ([^/?]+)\/?([^?]*)\??(.*)$/.exec(call)!
  // Splitting an empty text gives one empty entry, which the filter removes, so a call without ids
  // counts as having none.
  const given = ids.split('/').filter(Boolean)
  // One key and method can have several paths, such as reward.list with and without an id. The
  // number of placeholders must equal the number of ids, and that picks the right one.
  const path = calls.find(([one, way, path]) => one === key && way === method && path.split('{').length - 1 === given.length)?.[2]
  // The placeholders use up the ids from left to right, which is why they had to be counted
  // before. A key that has no path is taken for a GraphQL operation: fhir.AddAllergyIntolerance
  // goes to fhir/graphql with AddAllergyIntolerance as its operationName. Fields of the given body
  // come last and may override that name.
  const { body: answer, status } = await platform.handle({
    method: method!, path: path?.replace(/\{\w+\}/g, () => given.shift()!) ?? `${key!.split('.')[0]}/graphql`, body: { operationName: key!.split('.')[1], ...body },
    query: Object.fromEntries(new URLSearchParams(query)), headers: { ...HEADERS, 'accept-language': language, 'authorization': `Token ${token}`, 'response-token': `answers-${ids}` },
  })
  // The status stands first in the message, followed by the answer as JSON. Cases rely on both:
  // some compare the first three characters, others look for a word or the whole text.
  if (status !== 200) throw new Error(`${status} ${JSON.stringify(answer)}`)
  // Takes off one layer of data if the answer has it; anything else is returned whole.
  return ((answer as { data?: Data }).data ?? answer) as Data
}
/**
 * Signs the member in without a password, so it also works after a password was changed. Each call
 * asks for a token of its own, which lets a case hold two sessions of one member.
 */
const askAs = (name: string, language?: string) => askWith(platform.signIn(platform.members.find((one) => one.name === name)!), language)
type Ask = ReturnType<typeof askWith>

const summaryOf = async (ask: Ask) => (await ask<ClinicalSummary>('GET clinical_summary_overview')).summary
/**
 * Goes through the real login, unlike askAs, so it can be refused. The password is sent hashed, as
 * the login expects it.
 */
const signIn = (ask: Ask, username: string, password = 'Str0ng!pass') => ask<LoginResponse>('POST login', { username, password: hashed(password) })
/** Acts for the member, and returns the first name in the profile that opens. */
async function actFor(ask: Ask, { username }: Pick<KinfoldMember, 'username'>) {
  // Switching returns a token for the relative's account. The profile is read with that token, so
  // the name proves whose account has opened; a refused switch is thrown on to the caller.
  const { auth_token } = await ask<LoginResponse>('POST kinfold_switch', { username })
  return (await askWith(auth_token!)<MemberProfile>('GET profile')).user!.first_name
}
/**
 * Both endpoints that add a child take the same body, and the key chooses between them. The
 * surname and the signature are fixed to fit the member in whose cases this is used.
 */
const addChild = (ask: Ask, invitee_first_name: string, key = 'kinfold_family_member_invite') =>
  ask<KinfoldMember>(`POST ${key}`, { invitee_first_name, invitee_last_name: 'Marsh', relationship: 'son', signature: 'Alma Marsh' })

/**
 * The least that is needed for an own provider: no address, phone or specialities.
 */
const byHand = { first_name: 'Ida', last_name: 'Moss', practice_name: 'Moss' }
/**
 * A page of 99 is large enough for the members asked here, so one request gives the whole list.
 */
const ownProviders = async (ask: Ask) =>
  (await ask<ProviderSearchPage>('GET doctor_search_by_text?show_associated_providers=true&page_size=99')).results.map(({ id }) => id)
const upcoming = async (ask: Ask) => (await ask<{ results: AppointmentRecord[] }>('GET appointments.get_list?is_past=false&asc=true')).results
/**
 * One answer for each session, in the order given: true if it can still read a profile, false if
 * it is refused. Nothing is thrown, so ended and open sessions can be compared side by side.
 */
const goOn = (...sessions: Ask[]) => Promise.all(sessions.map((ask) => ask('GET profile').then(() => true, () => false)))
/** Points earned, from two answers, and points left to spend, from three. */
const pointsOf = async (ask: Ask) => [
  (await ask<PointsHistoryPage>('GET rewards_timeline')).total_points,
  (await ask<AchievementUserSection>('GET achievement.user_section')).level_details.total_earned_points,
  (await ask<JourneyDetail>('GET journey_challenge.level_completed_stages/1')).current_points,
  (await ask<DashboardDetails>('GET dashboard')).points, (await ask<RewardList>('GET reward.list')).member_current_points,
]
/**
 * Three places that tell of the same to-dos: the titles still open, the count in the notifications
 * and the flag in the settings. A case that compares them sees when one lags behind.
 */
const openTodos = async (ask: Ask) => [
  (await ask<OnboardingTaskList>('GET onboarding_task_list')).incomplete_task.map(({ title }) => title),
  (await ask<NotificationCounts>('GET internal_notification_count')).todo_count,
  (await ask<MemberSettings>('GET member_settings')).member_info?.is_first_onboarding_todo_completed,
]
/**
 * Date and time are joined to the form that booking and rescheduling take, so an entry can be sent
 * straight back.
 */
const timesOf = async (ask: Ask, provider: number) =>
  (await ask<AppointmentSlot[]>(`GET appointments.get_slot?provider=${provider}`)).map(({ date, time }) => `${date}T${time}`)
/**
 * Extra fields come last, so a case can add an appointment type or replace a default. Physician 24
 * is the one whose times the cases read first.
 */
const book = (ask: Ask, slot: string, more = {}) => ask<AppointmentRecord>('POST appointments.scheduleAppointment', {
  slot, physician: 24, practice_location: 33, visit_reason_text: 'Other', visitor_data: { first_name: 'Ada', last_name: 'Fenwick' }, ...more,
})

/** Doses against COVID-19: how many the tracker and the summary have, and the status of both visits. */
async function dosesTold(ask: Ask) {
  // The tracker's own list of doses; the summary and the visits are read separately below, because
  // the three could disagree.
  const doses = await ask<ImmunizationDose[]>('GET get_immunization_dates?categories=1')
  const inSummary = (await summaryOf(ask)).immunizations!.filter(({ category }) => category === 'COVID-19')
  const { dose_one, dose_two } = await ask<VaccineStatus>('GET appointments.vaccine_status')
  // A dose without a visit adds no word. Somebody with neither doses nor visits therefore gives '0
  // 0 ' with a space at the end, which the expected texts keep.
  return `${doses.length} ${inSummary.length} ${[dose_one, dose_two].flatMap((one) => one?.appointment_status ?? []).join(' ')}`
}

async function countClaims(ask: Ask, query = '', page = 1): Promise<number> {
  // Follows the pages as long as there is a next one and adds up their lengths, so it counts what
  // the list really shows instead of trusting a total. The filter has to go along to each page, or
  // later pages would count other claims.
  const { next, results } = await ask<ClaimListPage>(`GET claims_list?page=${page}&${query}`)
  return results.length + (next ? await countClaims(ask, query, page + 1) : 0)
}
const eventDays = async (ask: Ask) => (await ask<CalendarMonths>('GET calendar_events_list_months?user_selected=true')).event_dates
/**
 * Adding this plan makes it the current one in place of the plan before, as the insurance cases
 * show. It brings no card to the wallet.
 */
const gold = { payor: 72, member_insurance_id: 'CW1234', username: 'ada77', plan: { plan_id: 722, tier: 0, insurance_status: 1 } }
/** The current plans, as profile, benefits, overview, list and wallet have them. */
async function currentPlans(ask: Ask) {
  // The profile comes first, with name and flag; the overview, the list and the wallet are then
  // asked on their own, so that each of the five entries has its own source.
  const { current_plans, has_member_plan, plan_name } = await ask<MemberProfile>('GET profile')
  const { member_plan_info = [] } = await ask<ClaimsAndFinancials>('GET claims')
  const plans = await ask<MemberInsurance[]>('GET insurance_payors_list')
  const cards = await ask<IdCard[]>('GET id_cards')
  // Without a plan the first entry is false and the others are empty lists, which is how the
  // archived state reads in the cases. The third entry finds the overview's plan in the list by
  // its id, so a plan that only one of them knows gives an empty list.
  return [
    has_member_plan && plan_name, current_plans!.map(({ name }) => name),
    plans.filter(({ member_plan_id }) => member_plan_id === member_plan_info[0]?.id).map((one) => one.plan_name),
    plans.filter(({ plan_tier }) => plan_tier).map((one) => `${one.plan_tier} ${one.plan_name}`),
    cards.filter(({ plan_active }) => plan_active).map(({ name }) => name),
  ]
}
/**
 * The value that currentPlans gives when a single plan is current. Cards are passed separately
 * because a plan may have none: with just a name, the last entry is an empty list.
 */
const only = (name: string, ...cards: string[]) => [name, [name], [name], [`Primary ${name}`], cards]

/** By test title: the member, what they do and look at, and the expected result. */
const cases: Record<string, [as: string, does: (ask: Ask) => Promise<unknown>, shows: unknown]> = {
  // Accounts
  'whoever registers, even by a sample’s name, begins with what they have told, the client’s plan and the first to-dos': ['ada', async (ask) => {
    // First name Ada, like the sample who is signed in, but with another address. If accounts were
    // found by name, the new one would show the sample's plans and claims.
    const user = { email: 'ada@new.test', password: hashed('N3w!password'), first_name: 'Ada', last_name: 'New', date_of_birth: '1990-01-01', gender: 'F', phone: '2025550177' }
    const { auth_token } = await ask<{ auth_token: string }>('POST register', { user, address_line_1: '7 New Road', city: 'Albany', state: 'NY', zipcode: '12207' })
    // The token from the registration opens a session at once, without a login in between.
    const own = askWith(auth_token)
    const { address_line_1, city } = await own<MemberProfile>('GET profile')
    const { individual_financials, paid_by_self } = await own<ClaimsAndFinancials>('GET claims')
    const { individual_in_deductible, individual_in_max_deductible } = individual_financials!
    const { total_rewards_earned } = await own<WellnessProgramList>('GET programs.list')
    // The sample has visits, claims and diagnoses, so the empty lists and zeros at the end prove
    // that none of hers leak in. The titles of the to-dos are cut off; their count, 5, and the
    // flag remain.
    return [
      address_line_1, city, await currentPlans(own), (await own<MemberInsurance[]>('GET insurance_payors_list')).length, (await own<IdCard[]>('GET id_cards')).length,
      [individual_in_deductible, individual_in_max_deductible, paid_by_self, total_rewards_earned], (await openTodos(own)).slice(1),
      (await summaryOf(own)).diagnosis, await countClaims(own), await upcoming(own), await eventDays(own),
    ]
  }, [
    '7 New Road', 'Albany', only('Orvia Choice PPO', 'Orvia Choice PPO'), 1, 1, ['0', '1500', '0.00', 0], [5, false], [], 0, [], [],
  ]],
  'whoever has claimed their address is turned away no more': ['claim', async (ask) => {
    // Gives the username or the word refused, so the same attempt can be made before and after the
    // address is verified.
    const enter = () => signIn(ask, 'claim@sample.test').then(({ username }) => username, () => 'refused')
    const before = await enter()
    await ask('POST member_account_verify', { uid: 'u1', token: 'ok' })
    return [before, await enter()]
  }, ['refused', 'claim']],
  'a new address with a capital signs in once it is confirmed, and somebody else’s is refused': ['ada', async (ask) => {
    // The update takes the whole form. It is read first and sent back with one field replaced, so
    // that the rest stays as it is.
    const change = async (email: string) => ask('PUT update_profile', { ...await ask<object>('GET update_profile'), email })
    // This address belongs to another sample and differs from it by a capital alone, so the
    // refusal shows that capitals don't make an address a new one.
    const refused = await change('Rosa@sample.test').catch(() => 'refused')
    await change('Ada.New@sample.test')
    // The new address has to be confirmed before it counts for signing in. The login below then
    // uses small letters, though the address was entered with capitals.
    await ask('POST email_update.verify/u1/ok')
    return [refused, (await signIn(ask, 'ada.new@sample.test')).username]
  }, ['refused', 'ada']],
  'a new password ends what began with the old one, also in a relative’s account, and nobody else’s session': ['alma', async (ask) => {
    const { auth_token } = await ask<LoginResponse>('POST kinfold_switch', { username: 'ben' })
    // Three more sessions: the same member elsewhere, the parent acting in the child's account,
    // and the child's own.
    const [elsewhere, asBen, ben] = [askAs('alma'), askWith(auth_token!), askAs('ben')]
    const change = (by: Ask) => by('POST update_password', { current_password: hashed('Str0ng!pass'), new_password: hashed('N3wer!pass') })
    // The child's change ends the child's own session only. The parent's session in that account
    // goes on, because it began with the parent's password, not the child's.
    await change(ben)
    const seen = [await goOn(ask, elsewhere, asBen, ben)]
    await change(ask)
    // Now the parent's change ends both of her sessions and the one in the child's account. The
    // child needs a fresh session here, since the earlier one is already over, and it must
    // survive.
    return [...seen, await goOn(ask, elsewhere, asBen, askAs('ben'))]
  }, [[true, true, true, false], [false, false, false, true]]],
  'a forgotten password that is replaced ends each session, and signing in by finger or face': ['ada', async (ask) => {
    // A touch id is sent in place of a password; true means that it was accepted.
    const byFinger = () => ask('POST login', { username: 'ada@sample.test', touch_id: 'finger' }).then(() => true, () => false)
    await ask('POST touch_id_add', { touch_id: 'finger' })
    const before = await byFinger()
    await ask('POST reset_password', { uid: 'u1', token: 'ok', new_password1: hashed('N3wer!pass') })
    // The session is tested before the finger, and both must fail: the first entry shows that the
    // finger did work until the reset.
    return [before, await goOn(ask), await byFinger()]
  }, [true, [false], false]],
  'who moves to another state gets the pharmacies there, and the family stays where it is': ['alma', async (ask) => {
    const address = { address_line_1: '7 New Road', city: 'New York', state: 'NY', zipcode: '10001' }
    await ask('PUT update_profile', { ...await ask<object>('GET update_profile'), ...address })
    // The selector lists the member first and a child second, so one answer shows that the move
    // reached the one and not the other.
    const [own, child] = await ask<FamilySelectorChoice[]>('GET family_selector_choices')
    const { results } = await ask<PharmacySearchPage>('GET pharmacies_search?filter_member_state=true')
    // The set reduces the pharmacies to the states that occur. One NY means that no pharmacy of
    // the former state is left in the filter.
    return [own!.state, child!.state, [...new Set(results.map(({ state }) => state))]]
  }, ['NY', 'AL', ['NY']]],
  'a backup code is a second step for one sign-in': ['app', async (ask) => {
    const codes = () => ask<BackupCode[]>('GET two_factor_backup_codes')
    // The same code is kept for both attempts.
    const [{ code }] = await codes() as [BackupCode]
    async function enter() {
      // Each attempt begins with a new login and gets a new uid, so the second refusal is due to
      // the used code and not to an old uid. The code is listed with a hyphen but sent without it.
      const { uid } = await signIn(ask, 'app@sample.test')
      return (await ask<LoginResponse>('POST two_factor_auth', { uid, totp: code.replace('-', '') })).username
    }
    return [await enter(), await enter().catch(() => 'refused'), (await codes()).some((one) => one.code === code)]
  }, ['app', 'refused', false]],
  'a changed name shows to the family, too, and photo and language stay': ['ben', async (ask) => {
    // Photo and language are set before the name. The profile form is then sent back as a whole,
    // and that must not reset either of them.
    await ask('POST update_profile_image', { profile_photo: '/ben.png' })
    await ask('PUT change_language', { language: 'es' })
    await ask('PUT update_profile', { ...await ask<object>('GET update_profile'), first_name: 'Benno' })
    const { user } = await ask<MemberProfile>('GET profile')
    // The first choice is the parent herself, so the second is Ben. Switcher and list are read in
    // the parent's sessions, because a name copied into them would still be the old one.
    const [, choice] = await askAs('alma')<KinfoldSwitchChoice[]>('GET kinfold_switch_choices')
    const [listed] = await askAs('alma')<KinfoldMember[]>('GET kinfold_list')
    return [user!.full_name, user!.profile_pic, user!.language, choice!.display_text, listed!.first_name, listed!.profile_photo]
  }, ['Benno Marsh', '/ben.png', 'es', 'Benno Marsh', 'Benno', '/ben.png']],
  'whoever is new is told of things in the ways that they have chosen': ['tom', async (ask) => {
    // Only the delivery type 2 is chosen. In the result text messages are on and email is off,
    // while the internal way stays on without having been named.
    await ask('POST notifications_settings.base', { send_phi_in_notifications: false, delivery_type_list: ['2'] })
    const [{ notifications }] = await ask<[NotificationSettingCategory]>('GET notifications_settings.base')
    return notifications[0]!.delivery_types.map(({ delivery_name, is_on }) => [delivery_name, is_on])
  }, [['Internal', true], ['Email', false], ['Text Message', true]]],
  'in Spanish a thing goes by the app’s own name, and is found as in English': ['ada', async (english) => {
    const { results: [{ id }] } = await english<{ results: [AppointmentRecord] }>('GET appointments.get_list?is_past=false')
    // A visit is canceled first, so that there is a status and a dialog with words to translate.
    await english(`PATCH appointments.cancel/${id}`)
    // Runs the same requests in both languages. The ids and the claim filter 3 stay the same, so a
    // filter that compared translated words would find nothing in one of them.
    const look = async (ask: Ask) => {
      const sections = await ask<KinfoldSectionChoice[]>('GET kinfold_section_choices')
      const { results: [claim] } = await ask<ClaimListPage>('GET claims_list?claim_type=3')
      const { payment_history } = await ask<ClaimsAndFinancials>('GET claims')
      return [
        sections.find((one) => one.id === OV_CONSTANTS.SECTIONS_MAP.digitalWallet)!.display_text, claim!.claim_type,
        (await ask<ClientFeatures>('GET client_features')).journey_settings!.journey_detail_page_name,
        (await ask<AppointmentRecord>(`GET appointments.details/${id}`)).appt_status!.status,
        (await ask<CancelModalContent>('GET appointments.canceledAppointmentModalContent/3')).details.title!.content,
        (await ask<HealthAssessmentItem[]>('GET health_assessment_list')).map((one) => one.changed_survey_title)[1],
        (await ask<OnboardingTaskList>('GET onboarding_task_list')).incomplete_task[0]!.title_display,
        payment_history!.every(({ month_name }) => 'ene feb mar abr may jun jul ago sep oct nov dic'.includes(month_name)),
      ]
    }
    // Two sessions of one member that differ in the language header alone. The last entry tests
    // the months against Spanish abbreviations in small letters, hence true and then false.
    return [await look(askAs('ada', 'es')), await look(english)]
  }, [
    ['Billetera digital', 'Receta', 'Camino de salud', 'Cancelado', 'Cita cancelada', 'Historial médico', 'Agregue a sus proveedores', true],
    ['Digital Wallet', 'Prescription', 'Health Journey', 'Canceled', 'Appointment canceled', 'Medical History', 'Add your providers', false],
  ]],

  'what is refused in Spanish is said in Spanish, but for what the app recognises by its words': ['ada', async () => {
    // Turns a refusal into its message, status and JSON included, so the comparison is exact to
    // the letter.
    const refusalOf = (call: string, body: object) => askAs('ada', 'es')(call, body).catch(({ message }: Error) => message)
    // The wrong password is answered in Spanish. The reward and the address keep their English
    // words in the same Spanish session, since the app compares these texts.
    return [
      await refusalOf('POST update_password', { current_password: 'other' }),
      await refusalOf('POST reward.target/2', {}),
      await refusalOf('POST login', { username: 'ada@sample.test', password: hashed('Str0ng!pass'), register_data: { zipcode: '00000' } }),
    ]
  }, [
    '400 {"data":{"non_field_errors":["La contraseña actual no es correcta."]}}', '400 "Already achieved this target.You can claim it now."',
    '400 {"registration_data_error":[{"non_field_errors":["Invalid address"]}]}',
  ]],

  // Health records
  'diseases and surgeries are in the summary while the questionnaire has them': ['ada', async (ask) => {
    // Sends the questionnaire and reads the summary back as short texts: diseases with their age,
    // then surgeries.
    const tell = async (diseases: object[], surgeries: object[]) => {
      await ask('POST medical_questionnaire', { diseases, surgeries })
      const { diagnosis, surgeries: operated } = await summaryOf(ask)
      return [...diagnosis!.map(({ diagnosis_age, name }) => `${name} ${diagnosis_age}`), ...operated!.map(({ type }) => type)]
    }
    const [knownDisease, changedDisease, newSurgery] = [{ id: 303, value: 5 }, { id: 104, value: 7 }, { id: 4, value: '2021-03-01' }]
    // The second call leaves out disease 104 and the surgery, and with them High Blood Pressure
    // and Hip Replacement go. The age group sent as 7 reads 60 to 69. Migraine and the wisdom
    // tooth are in both results, although neither call adds them.
    return [await tell([knownDisease, changedDisease], [newSurgery]), await tell([knownDisease], [])]
  }, [
    ['High Blood Pressure 60 to 69', 'Type 2 Diabetes 41', 'Migraine 29', 'Hip Replacement', 'Wisdom Tooth Removal'],
    ['Type 2 Diabetes 41', 'Migraine 29', 'Wisdom Tooth Removal'],
  ]],
  'a diagnosis has the age of its day': ['ada', async (ask) => {
    // The age is counted up to the day given here, which makes 18 a fixed number. Counted up to
    // today, it would grow with each year and the case would fail some day.
    await ask('PUT member_hld_edit/93', { status: 1, severity: 2, diagnosis_end_date: '2003-01-20' })
    return (await summaryOf(ask)).diagnosis!.at(-1)
  }, expect.objectContaining({ name: 'Migraine', diagnosis_age: 18 })],
  'an assessment is completed today in its list and in the timeline, once': ['alma', async (ask) => {
    const answers = { diseases: [], other_diseases: [], detailed_diseases_category: [], surgeries: [], detailed_surgeries: [], detailed_surgeries_category: [], other_surgeries: [] }
    // Sent twice on purpose: the second time must replace the first and not add another entry.
    for (const _ of [1, 2]) await ask('POST medical_questionnaire', answers)
    await ask('POST diabetes_survey_quiz', { 901: 1 })
    const list = await ask<HealthAssessmentItem[]>('GET health_assessment_list?status=1')
    const { medical_history } = await ask<MedicalHistoryPage>('GET medical_history?category=6')
    // Each assessment becomes one text of title and day, from the list and from the timeline.
    const both = [...list.map(({ completed_at, survey_title }) => `${survey_title} ${completed_at}`), ...medical_history.map(({ assessment, date }) => `${assessment} ${date}`)]
    // Three in the list and three in the timeline make six texts, but only three different ones.
    // So each assessment is in both places with the same day, and none stands there twice.
    return [list.length, both.length, new Set(both).size]
  }, [3, 6, 3]],
  'a visit has its place in the timeline, however long ago it was, takes none from others, and is found with its physician': ['ada', async (ask) => {
    const visit = { physician_id: physicians.sloan.id, visit_type: 'Sick Visit', follow_up_instructions: 'Rest', patient_instructions: 'Call' }
    // The count from before the two visits; the last entry of the result must be exactly 2 higher,
    // which would fail if a visit pushed out another record.
    const { count } = await ask<MedicalHistoryPage>('GET medical_history')
    // One visit is recent, the other years back, to see that the timeline sorts by the day of the
    // visit and not by when it was entered.
    for (const date of [day(-3), '2014-03-31']) await ask('POST encounters_add', { ...visit, encounter_date: `${date}T09:00:00` })
    const found = async (query = '') => (await ask<MedicalHistoryPage>(`GET medical_history?${query}`)).medical_history.map(({ description }) => description)
    // The recent visit stands second, behind a newer one. The last filter ends at 23:59:59 on the
    // very day of the old visit, so a last day counts as within the range.
    return [
      (await found()).slice(0, 2), await found(`physician=${physicians.sloan.id}&category=0&from_date=${day(-4)}`),
      await found('from_date=2014-03-01T00:00:00&to_date=2014-03-31T23:59:59'), (await ask<MedicalHistoryPage>('GET medical_history')).count! - count!,
    ]
  }, [['Follow-Up Visit', 'Sick Visit'], ['Sick Visit'], ['Sick Visit'], 2]],
  'an own provider’s new name and phone stand in every record, and stay there once the provider is gone': ['ada', async (ask) => {
    const date = `${day(-1)}T09:00:00`
    // The own provider 901 is put into five kinds of records: a visit, a procedure, a vaccination,
    // a prescription and a refill.
    await ask('POST encounters_add', { encounter_date: date, physician_id: 901, visit_type: 'Sick Visit' })
    await ask('POST add_procedure', { timestamp: date, physician: 901, procedure_id: 700 })
    await ask('POST add_immunization', { immunization: 7, immunization_dates: [date], physician: 901 })
    await ask('POST prescription.update/61', { physician: 901 })
    await ask('POST createPrescriptionFill', { member_pharmaceutical: 61, date: day(), days_supply: 30 })
    // The order matters: renamed after the records were made, then removed. The records must
    // follow the new name and keep it when the provider can no longer be looked up in the member's
    // list.
    await ask('PUT doctor.base/901', { ...byHand, phone: '+12055550199' })
    await ask('DELETE doctor.base/901')
    const { encounters, immunizations, medications, procedures } = await summaryOf(ask)
    const { historical_prescription_fills: fills, physician } = await ask<MemberPharmaceutical>('GET prescription.list/61')
    // The refill made here follows the new name, while the one before it still has the physician
    // who stood there. The new phone is checked in the medicine's physician.
    return [
      physicianName(encounters![0]!.physician), physicianName(procedures![0]!.physician), immunizations!.find(({ name }) => name === 'Shingles')!.provider_name,
      medications!.active_medications[0]!.prescribed_by, fills!.slice(0, 2).map(({ physician_name }) => physician_name), physician!.user,
    ]
  }, ['Ida Moss', 'Ida Moss', 'Ida Moss', 'Ida Moss', ['Ida Moss', 'Dr. Lena Ortiz'], { full_name: 'Ida Moss', phone: '+12055550199' }]],
  'an own provider is found by name among physicians, until it is removed': ['ada', async (ask) => {
    // Searches in small letters for a surname that is stored with a capital, and for physicians
    // only.
    const found = async () => (await ask<{ results: object[] }>('GET doctor_type_ahead_new?content=quill&physician_data_only=true')).results
    const before = await found()
    await ask('DELETE doctor.base/901')
    return [before, await found()]
  }, [[expect.objectContaining({ id: 901, full_name: 'Nora Quill' })], []]],
  'each dose against COVID-19 is in the summary once, with its newest day': ['alma', async (ask) => {
    const give = (date: string) => ask('POST add_immunization', { immunization: 21, immunization_dates: [date] })
    await give('2021-03-01T00:00:00')
    await give('2021-04-01T00:00:00')
    // The doses come oldest first, so the second one is that of April, whose day is then
    // corrected.
    const [, second] = await ask<ImmunizationDose[]>('GET get_immunization_dates?categories=1')
    await ask(`PUT update_immunization/${second!.id}`, { immunization: 21, date: '2021-04-09T00:00:00' })
    // The same day as the first dose at another hour is refused. Doses are told apart by day, not
    // by time, and without this refusal the summary would have three.
    await expect(give('2021-03-01T06:00:00')).rejects.toThrow('400')
    // The summary keeps the doses of one vaccine together in one entry, so they are unfolded and
    // cut to the day. April shows the corrected 9th, not the 1st.
    return (await summaryOf(ask)).immunizations!.flatMap(({ multiple_practitioners }) => multiple_practitioners?.map(({ date }) => date.slice(0, 10)) ?? [])
  }, ['2021-03-01', '2021-04-09']],
  'the medical history has the allergies of their list, and changes there what it asks for alone': ['ada', async (ask) => {
    const told = async () => {
      // Reads the questionnaire and turns it into the form in which answers are sent. Sending this
      // back unchanged must change nothing, which the case checks first.
      const { allergies, other_allergies, other_reactions } = await ask<MedicalHistoryQuestionnaire>('GET medical_questionnaire')
      return {
        allergies: allergies.answer.current_value!.map(({ id, reactions: selected_options }) => ({ id, selected_options })),
        other_allergies: other_allergies.answer.current_value!.map(({ name: id, reactions: value }) => ({ id, value })),
        other_reactions: other_reactions.answer.current_value!.map(({ allergy_id: id, reaction_name: value }) => ({ id, value })),
      }
    }
    // Own allergies have a name of their own, the others take it from the catalog. Name, severity
    // and reaction are joined, so a lost severity is seen as well.
    const listed = async () => (await ask<AllergiesReply>('GET allergies')).allergies
      .map(({ allergy, name, other_reaction, reactions, severity }) => [name ?? allergy.name, severity, other_reaction || reactions].join())
    const before = await listed()
    await ask('DELETE allergies/102')
    // Changes the reaction to Itching, which the questionnaire doesn't have among its options. It
    // is therefore offered with an empty selection and the word among the other reactions.
    await ask('PUT allergies/101', { allergy: 3, severity: 10, reactions: 2, treatment: 2 })
    const offered = await told()
    await ask('POST medical_questionnaire', offered)
    const unchanged = await listed()
    // Options 1 and 2 are Rash and Swelling, and the free text Itching joins them in the list:
    // Rash, Swelling, Itching. The severity stays Severe, because the questionnaire doesn't ask
    // for it.
    const [penicillin, shellfish] = [{ id: 401, selected_options: [1, 2] }, { id: 413, selected_options: [3] }]
    // Latex isn't sent, so it goes. The bee venom in small letters is matched with the existing
    // entry, which keeps its spelling and severity and takes the new reaction. Not known stands
    // for an empty reaction and isn't stored as a word.
    await ask('POST medical_questionnaire', {
      allergies: [penicillin, shellfish], other_reactions: offered.other_reactions, other_allergies: [{ id: 'bee venom', value: 'Swelling' }, { id: 'Pollen', value: 'Not known' }],
    })
    const changed = await listed()
    const again = await told()
    // No allergy fields at all means that nothing was asked, so the four stay.
    await ask('POST medical_questionnaire', { diseases: [], surgeries: [] })
    const unasked = await listed()
    // Empty lists, unlike missing ones, are an answer: they clear the allergies and mark the
    // member as having none.
    await ask('POST medical_questionnaire', { allergies: [], other_allergies: [], other_reactions: [] })
    return { before, offered, unchanged, changed, again, unasked: unasked.length, none: await ask('GET allergies') }
  }, {
    before: ['Penicillin,Severe,Rash', 'Peanuts,Life-Threatening,Trouble Breathing', 'Latex,Mild,Itching', 'Pollen,,', 'Bee Venom,Moderate,The whole arm swells'],
    offered: {
      allergies: [{ id: 401, selected_options: [] }], other_reactions: [{ id: 401, value: 'Itching' }],
      other_allergies: [{ id: 'Latex', value: 'Itching' }, { id: 'Pollen', value: 'Not known' }, { id: 'Bee Venom', value: 'The whole arm swells' }],
    },
    unchanged: ['Penicillin,Severe,Itching', 'Latex,Mild,Itching', 'Pollen,,', 'Bee Venom,Moderate,The whole arm swells'],
    changed: ['Penicillin,Severe,Rash, Swelling, Itching', 'Pollen,,', 'Bee Venom,Moderate,Swelling', 'Shellfish,,Trouble Breathing'],
    again: {
      allergies: [{ id: 401, selected_options: [1, 2] }, { id: 413, selected_options: [3] }], other_reactions: [{ id: 401, value: 'Itching' }],
      other_allergies: [{ id: 'Pollen', value: 'Not known' }, { id: 'Bee Venom', value: 'Swelling' }],
    },
    unasked: 4, none: { allergies: [], has_no_allergies: true },
  }],
  'conditions to manage are those that the member has told of': ['gus', async (ask) => {
    // Reads the options of the question about conditions, not the answers to it.
    const offered = async () => (await ask<QuizDefinition>('GET accountability_survey_quiz')).quiz_data[2601]!.answer.options!.map(({ display_text }) => display_text)
    const before = await offered()
    // One disease from the catalog and one in the member's own words; both must come up as
    // options, the second exactly as typed.
    await ask('POST medical_questionnaire', { diseases: [{ id: 104, value: 4 }], other_diseases: [{ category: 'heart', id: 'Murmur', value: 2 }] })
    return [before, await offered()]
  }, [[], ['High Blood Pressure', 'Murmur']]],
  'a name or an answer that looks like a number or a day stays as it was typed, and an id that comes as a text is one': ['orla', async (ask) => {
    // Both names would pass for a number or a date if texts were converted on the way in. They
    // come back as texts, the newer document first.
    for (const name of ['2024', '2024-05-01']) await ask('POST medical_docs_add', { document: '/letter.pdf', name })
    await ask('POST health_history', { 303: '2024' })
    // The physician's id goes as a text here, and the visit must still find the physician.
    await ask('POST encounters_add', { encounter_date: `${day()}T09:00:00`, physician_id: String(physicians.sloan.id), visit_type: 'Sick Visit' })
    const { quiz_data } = await ask<QuizDefinition>('GET health_history')
    const documents = await ask<MedicalDocument[]>('GET medical_docs_overview?search=2024')
    return [...documents.map(({ name }) => name), quiz_data[303]!.answer.current_value, physicianName((await summaryOf(ask)).encounters![0]!.physician)]
  }, ['2024-05-01', '2024', '2024', 'Dr. GRETA SLOAN']],
  'a relative’s diseases are in the summary as long as the relative is in the tree': ['ada', async (ask) => {
    const entry = { first_name: 'Ida', last_name: 'Fenwick', relation: 3, send_health_questionnaire: false }
    await ask('DELETE family_history_tree.base/2')
    const { family_member_id: id } = await ask<{ family_member_id: number }>('POST invite_family_member.base', entry)
    // A disease by its id and another by name. The relative's page and the member's summary must
    // both have the two, and the summary must lose them with the relative.
    const answers = { diseases: [{ id: 1, value: 8 }], other_diseases: [{ category: 'other', id: 'Gout', value: 5 }] }
    await ask(`POST invite_family_member.invitation_questionnaire/${id}`, answers)
    // Reads the summary's rows for the mother alone, so that other relatives don't matter for the
    // comparison.
    const told = async () => (await summaryOf(ask)).family_health_history!.filter(({ family_member }) => family_member === 'Mother').map(({ diagnosis }) => diagnosis)
    const { conditions } = await ask<FamilyMemberDetail>(`GET family_history_tree.base/${id}`)
    const before = [conditions!.map(({ disease }) => disease), await told()]
    await ask(`DELETE family_history_tree.base/${id}`)
    return [...before, await told()]
  }, [['Dementia', 'Gout'], ['Dementia', 'Gout'], []]],
  'in Spanish a record has the same words in its list, its form and the summary, and a word that is sent back is understood': ['ada', async () => {
    const ask = askAs('ada', 'es')
    const { severity_choices } = await ask<AllergyAddChoices>('GET allergy_add_choices')
    // The form offers Spanish words; the word for severity 10 is picked by its id and then sent
    // back as a word.
    const severity = severity_choices.find(({ id }) => id === 10)!.display_text
    await ask('POST fhir.AddAllergyIntolerance', { variables: { input: { allergy: 'Eggs', severity, reactions: null, treatment: null } } })
    // The new allergy is the last in the list. It must have the Spanish word and the id 10 again,
    // which shows that the word was understood and not just stored.
    const added = (await ask<AllergiesReply>('GET allergies')).allergies.at(-1)!
    const { medical_history } = await ask<MedicalHistoryPage>('GET medical_history?category=6')
    const assessments = await ask<HealthAssessmentItem[]>('GET health_assessment_list?status=1')
    const { alert } = await ask<MemberPharmaceutical>('GET prescription.list/62')
    return [
      severity, added.severity, added.severity_id, (await ask<AllergyDetail>(`GET allergies/${added.id}`)).severity, medical_history[0]!.assessment,
      assessments[0]!.changed_survey_title, (await summaryOf(ask)).family_health_history![0]!.family_member, alert!.alert_info_text,
    ]
  }, ['Grave', 'Grave', 10, 'Grave', 'Historial médico', 'Historial médico', 'Padre', 'Todos los días a las 7:30 AM, 7:00 PM']],
  'a new allergy is an active one, wherever allergies are listed': ['zoe', async (ask) => {
    // The member first states that there are no allergies. The allergy added next has to withdraw
    // that, or the list would say both.
    await ask('POST allergy_mark_none')
    await ask('POST allergy_add', { allergy: 5, severity: null, reactions: 3, treatment: null })
    const { quiz_data } = await ask<QuizDefinition>('GET health_history')
    // The status filter asks for active allergies alone, so an entry without a status would be
    // missing here; the health history has to call it current as well.
    return [await ask('GET allergies?status=1'), quiz_data[318]!.answer.current_value]
  }, [
    { has_no_allergies: false, allergies: [expect.objectContaining({ reactions: 'Rash' })] }, [expect.objectContaining({ name: 'Eggs', reaction: 'Rash', current_allergy: true })],
  ]],
  'whoever has told what they think of the app isn’t asked again': ['nps', async (ask) => {
    await ask('POST nps_quiz', { 1: 9 })
    return ask('GET eligible_nps_events?events=sign_in')
  }, { eligible_event_list: null }],

  // Journeys
  'a completed challenge gives its points once, in each total': ['ada', async (ask) => {
    // Completed twice, to see that the second time gives nothing.
    await ask('PUT journey_challenge.complete_manual/11')
    await ask('PUT journey_challenge.complete_manual/11')
    const { results: [newest] } = await ask<PointsHistoryPage>('GET rewards_timeline')
    const { challenge } = await ask<DashboardDetails>('GET dashboard')
    // Both totals of earned points have risen by 25 to 2475, and the three of points left to spend
    // to 875. The dashboard has moved on to the next challenge, 12.
    return [newest!.note, newest!.points, await pointsOf(ask), challenge!.id]
  }, ['Walk This Week', 25, [2_475, 2_475, 875, 875, 875], 12]],
  'a to-do gives its points once, in each total, and one that isn’t the member’s gives none': ['tom', async (ask) => {
    const before = await pointsOf(ask)
    // Posting a favorite switches the mark. This member has 21 marked at the start, so the first
    // call takes the mark off and the second sets it again; the next line marks another provider.
    // Two marks, but the to-do must pay once.
    for (const _ of 'ab') await ask('POST doctor.favorite/21')
    await ask('POST doctor.favorite/26')
    await ask('POST markViewInsuranceTodoComplete')
    const { results: [newest, next] } = await ask<PointsHistoryPage>('GET rewards_timeline')
    // The difference for each of the five totals is 50: no total misses the points, and the to-do
    // about insurance adds nothing. The second newest entry is one that stood there before.
    return [newest!.note, next!.note, (await pointsOf(ask)).map((points, at) => points! - before[at]!)]
  }, ['Add your providers', 'Completed a challenge', Array(5).fill(50)]],
  'the first challenge wins the first badge, and the others say what leads to them': ['zoe', async (ask) => {
    // A badge counts as won once it has a day on which it was received; the others are left out.
    const badges = async () => (await ask<BadgePage>('GET achievement.badge_section')).results.flatMap(({ received_at, title }) => received_at ? title : [])
    const before = await badges()
    await ask('PUT journey_challenge.complete_manual/905')
    // The app asks for the newly won badge after the challenge, and the answer must name the same
    // badge that the list now has.
    const { newly_unlocked_badges: [won] } = await ask<{ newly_unlocked_badges: UnlockedBadge[] }>('POST achievement.update_member_badge', { badge_ids: [1] })
    const details = await Promise.all([1, 2].map((id) => ask<BadgeDetail>(`GET achievement.badge_detail/${id}`)))
    // For each badge its subtitle and the number of tasks left: none for the first, two for the
    // second.
    return [before, await badges(), won!.title, details.map(({ requirements, sub_title }) => [sub_title, requirements!.remaining_tasks!.length])]
  }, [[], ['First Steps'], 'First Steps', [['You have it!', 0], ['Small steps lead there.', 2]]]],
  'a quarter asks for four challenges, and counts no more of them': ['ada', async (ask) => {
    for (const id of [11, 12, 13, 14]) await ask(`PUT journey_challenge.complete_manual/${id}`)
    const { quarter_challenges_detail } = await ask<WellnessProgramDetail>('GET programs.list/1')
    // Completed less the maximum, for each quarter. A quarter that counted more than it asks for
    // would give a positive number.
    return Object.values(quarter_challenges_detail!).map((one) => one.total_completed_challenge - one.max_completed_challenge_count)
  }, [0, 0, 0, 0]],
  'whoever is new has earned nothing in any program, and a quarter counts the challenges that it lists': ['zoe', async (ask) => {
    const quarter = async () => {
      const { quarter_challenges_detail } = await ask<WellnessProgramDetail>('GET programs.list/1')
      // The fourth entry holds the quarter that this case looks at.
      return quarter_challenges_detail![4]!.total_completed_challenge
    }
    const { programs, total_rewards_earned } = await ask<WellnessProgramList>('GET programs.list')
    // A program counts as begun if it has either a number of completed challenges or a day of
    // completion, so a stray value in one of the two is noticed.
    const before = [total_rewards_earned, programs!.filter((one) => one.completed_challenges_count || one.completed_at).length, await quarter()]
    for (const id of [904, 905]) await ask(`PUT journey_challenge.complete_manual/${id}`)
    await ask('POST physician_affidavit', { affidavit_type: 'physical' })
    return [before, await quarter(), (await ask<WellnessProgramList>('GET programs.list')).total_rewards_earned]
  }, [[0, 0, 0], 2, 100]],
  'whatever was earned is there to spend, or stands among the rewards': ['ada', async (ask) => {
    const missing = async () => {
      // The first entry is what was earned, the last what is left to spend; the three between are
      // skipped.
      const [earned, , , , left] = await pointsOf(ask)
      // Takes the cost of each reward in the history from the difference of earned and left. By
      // the first case of this group the member starts with 2450 earned and 850 left, so the
      // history has to account for 1600.
      return (await ask<RewardOrder[]>('GET reward.history')).reduce((sum, { points }) => sum - points!, earned! - left!)
    }
    const before = await missing()
    await ask('POST reward.claim_confirm/2')
    return [before, await missing()]
  }, [0, 0]],
  'a reward that is claimed is the goal no more, and what it cost was earned all the same': ['ada', async (ask) => {
    // These four challenges bring in enough points for the reward.
    for (const id of [13, 14, 16, 17]) await ask(`PUT journey_challenge.complete_manual/${id}`)
    await ask('POST reward.claim_confirm/1')
    const { member_current_points, rewards } = await ask<RewardList>('GET reward.list')
    const { is_targeted } = await ask<RewardDetail>('GET reward.list/1')
    const { member_info } = await ask<MemberSettings>('GET member_settings')
    const { total_points } = await ask<PointsHistoryPage>('GET rewards_timeline')
    // The earned total grows by 375 to 2825 and isn't lowered by the purchase. To spend there were
    // 850 + 375 = 1225, and 25 are left, so the reward cost 1200. The mark as goal must be gone in
    // list, detail and settings alike.
    return [member_current_points, rewards.some((one) => one.is_targeted), is_targeted, member_info!.is_reward_targeted, total_points]
  }, [25, false, false, false, 2_825]],
  'what is done elsewhere completes the challenge that asks for it': ['ada', async (ask) => {
    await ask('POST complete_demo')
    await ask('POST allergy_add', { allergy: 1, severity: 30, reactions: 1, treatment: 1 })
    await ask('POST health_history', { 305: '2025550177' })
    await ask('POST submit_biometric', { vitals: [{ value: 34 }], test_results: [] })
    // The four challenges are read after all four actions, none of which names a challenge.
    const challenges = await Promise.all([18, 17, 15, 906].map((id) => ask<MemberStageChallenge>(`GET journey_challenge.base/${id}`)))
    // Returns the challenges that aren't completed, so a failure shows at once which one is
    // missing.
    return challenges.filter(({ completed_date }) => !completed_date)
  }, []],
  'a signed visit counts in each program that asks for it': ['ada', async (ask) => {
    await ask('POST physician_affidavit', { affidavit_type: 'physical' })
    const { programs } = await ask<WellnessProgramList>('GET programs.list')
    const { yearly_challenges } = await ask<WellnessProgramDetail>('GET programs.list/1')
    // One affidavit must raise the count in the first two programs, 4 and 3, and also complete the
    // yearly challenges of the first.
    return [programs!.slice(0, 2).map((one) => one.completed_challenges_count), yearly_challenges!.every((one) => one.completed_date)]
  }, [[4, 3], true]],
  'a care need is verified once it is done, and gone once it doesn’t apply': ['ada', async (ask) => {
    // The same care need is answered with two different questionnaires: 8 says that it is done, 9
    // that it doesn't apply.
    const answer = (id: number) => ask(`POST questionnaire.base_care_need_questionnaire/${id}`, { quiz_data: [], care_need_id: 1 })
    await answer(8)
    const { is_verifying } = await ask<CareNeedDetail>('GET care_need_detail/1')
    await answer(9)
    const { summary } = await ask<ClinicalSummary>('GET clinical_summary_overview')
    // After the second answer the need must be gone from both lists of the summary, and its page
    // must be refused. The refusal is turned into a text so that it can stand in the result.
    return [is_verifying, summary.eligible_care_needs, summary.care_needs, await ask('GET care_need_detail/1').catch(String)]
  }, [true, [], { challenges: [] }, 'Error: 404 {}']],

  // Kinfold
  'a child opens as themselves, also the next one after somebody was removed, and ids mean who they meant': ['alma', async (ask) => {
    const choices = () => ask<KinfoldSwitchChoice[]>('GET kinfold_switch_choices')
    // Read before anybody is added or removed, and used only at the end. If ids followed from
    // positions in the list, Dan's would mean somebody else by then.
    const dan = (await choices()).find(({ username }) => username === 'dan')!
    // One child through each of the two ways to add one; they have to get different accounts.
    const mia = await addChild(ask, 'Mia'), lea = await addChild(ask, 'Lea', 'kinfold_add_parent_attestation')
    const opened = [await actFor(ask, mia), await actFor(ask, lea)]
    // Removes the first child, 101, and one of the new ones, which leaves gaps that a count of
    // children would fill wrongly.
    for (const id of [101, mia.kinfold_id]) await ask(`DELETE kinfold_member_remove/${id}`)
    // The new child has the same first name as the removed one and must open as an account of its
    // own, while the removed child's account stays shut.
    opened.push(await actFor(ask, await addChild(ask, 'Ben')), await actFor(ask, mia).catch(() => 'refused'))
    const { teladoc_id } = await ask<{ teladoc_id: string }>(`GET family_member_teladoc_detail/${dan.id}`)
    return [opened, (await choices()).map(({ invitee_first_name }) => invitee_first_name).join(), teladoc_id]
  }, [['Mia', 'Lea', 'Ben', 'refused'], 'Alma,Cora,Dan,Eve,Flo,Ira,Gil,Hal,Lea,Ben', '']],
  'a child who is added lives where the parent does by then, and nothing is planned for them': ['alma', async (ask) => {
    // The parent moves first, so an address copied from the sample instead of the current profile
    // would show here.
    await ask('PUT update_profile', { ...await ask<object>('GET update_profile'), address_line_1: '7 New Road' })
    const { username } = await addChild(ask, 'Mia')
    const { auth_token } = await ask<LoginResponse>('POST kinfold_switch', { username })
    return [(await askWith(auth_token!)<MemberProfile>('GET profile')).address_line_1, await eventDays(askWith(auth_token!))]
  }, ['7 New Road', []]],
  'visits, events and claims name the relatives whom a member has': ['ada', () => Promise.all(['ada', 'orla', 'vic'].map(async (name) => {
    const ask = askAs(name)
    const family = await ask<Choice[]>('GET downward_family_member_choices')
    // One count for each child whom the choices offer. Five follows from the claims: eleven
    // templates in turn over 60 claims, with the child's at index 6, 17, 28, 39 and 50.
    const claims = await Promise.all(family.map(({ id }) => countClaims(ask, `family_member_id=${id}`)))
    // The relative's name comes from visits, registration and choices, each with its own spelling:
    // capitals in one, a straight or a curved apostrophe in the others. The third member has no
    // relatives, so each list must be empty.
    return [
      (await upcoming(ask)).flatMap(({ appointment_for_self, member }) => appointment_for_self ? [] : member), await ask('GET unregistered_family_members'),
      family.map(({ display_text }) => display_text), await ask('GET related_family_member_choices'), claims,
    ]
  })), [
    [['Theo Fenwick'], ['Theo Fenwick'], ['Theo Fenwick'], ['Thomas Fenwick'], [5]],
    [['FINN O\'BRIEN'], ['Finn O\'Brien'], ['Finn O’Brien'], [], [5]], [[], [], [], [], []],
  ]],
  'whoever is suggested, invited and then added as a child stands in the Kinfold once, with what is shared': ['ada', async (ask) => {
    const nells = async () => (await ask<KinfoldMember[]>('GET kinfold_list')).filter(({ first_name }) => first_name === 'Nell')
    const nell = { invitee_first_name: 'Nell', invitee_last_name: 'Fenwick-Delaney', relationship: 'cousin' }
    // The person is already among the suggestions, so this invitation must take the place of the
    // suggestion and not stand beside it.
    await ask('POST kinfold_family_member_invite', { ...nell, invite_permissions: { 14: 1 }, sensitive_data_access: 1 })
    const invited = await nells()
    // The invite id ties this second call to the open invitation. Without it, there would be no
    // telling that the same person is meant.
    await ask('POST kinfold_family_member_invite', { ...nell, invite_id: invited[0]!.invite_id })
    const feed = await ask<KinfoldActivity[]>('GET kinfold_activity_list')
    // Invitation, entry and activity are put into one list, and two objects are expected: one
    // pending, one active. A double entry or an activity about this person that is still open
    // would make the list longer.
    return [...invited, ...await nells(), ...feed.filter(({ text }) => text.includes('Nell'))]
  }, [{ status: 'PENDING', invite_permissions: { 14: 1 }, sensitive_data_access: 1 }, { status: 'ACTIVE' }].map((one) => expect.objectContaining(one) as unknown)],
  'a child takes the account over by the address that the parent gave, and the parent reads so, and may go on there': ['gwen', async (ask) => {
    const iris = async () => (await ask<KinfoldSwitchChoice[]>('GET kinfold_switch_choices')).find(({ username }) => username === 'iris')!.status
    const before = await iris()
    // The address has a capital, and the login below is made without it.
    await ask('PUT kinfold_email_add', { username: 'iris', email: 'Iris@new.test' })
    // This session is opened before the child sets a password. It belongs to the parent's login
    // and must go on afterwards.
    const { auth_token } = await ask<LoginResponse>('POST kinfold_switch', { username: 'iris' })
    await ask('POST minor_set_password', { new_password1: hashed('N3wer!pass') })
    return [before, await iris(), (await signIn(ask, 'iris@new.test', 'N3wer!pass')).username, await goOn(askWith(auth_token!))]
  }, ['PENDING_TRANSFER', 'ACTIVE', 'iris', [true]]],
  'an account that is handed over stays closed until the child accepts, and then the child sees what the parent has shared': ['gwen', async (ask) => {
    const open = () => actFor(ask, { username: 'iris' }).catch(() => 'refused')
    // Inviting an existing child to an address of their own begins the handover; from here until
    // it is accepted the account can't be opened.
    await ask('POST kinfold_family_member_invite', { kinfold_id: 101, invitee_email: 'iris@new.test', invite_permissions: { 14: 1 } })
    const before = await open()
    await ask('POST minor_set_password', { new_password1: hashed('N3wer!pass') })
    // Once the password is set the account opens again, and the entry has the permissions that
    // went with the invitation.
    return [before, await open(), (await ask<KinfoldMember>('GET kinfold/101')).permissions]
  }, ['refused', 'Iris', { 14: 1 }]],
  'relatives who sign in themselves have their own account and nobody else’s; who acts for one goes on to the next with the rights given there, and back': ['alma', async (ask) => {
    // The first two choices show who is at the top and how the others are related; the flag tells
    // whether this session has full access.
    const seenBy = async (one: Ask) => [
      (await one<KinfoldSwitchChoice[]>('GET kinfold_switch_choices')).slice(0, 2).map(({ relationship, username }) => `${username} ${relationship}`),
      (await one<KinfoldPermissionSet>('GET kinfold_permissions')).has_complete_access,
    ]
    // A real login of the relative's own. She is listed as herself, has full access, and can't
    // switch to the member who helps her.
    const cora = askWith((await signIn(ask, 'cora@sample.test')).auth_token!)
    const seen = [await seenBy(cora), await actFor(cora, { username: 'alma' }).catch(() => 'refused')]
    let acting = ask
    // Each switch is made with the session that the last one gave, not with the first. So the path
    // leads from one relative directly to the next and back to the member.
    for (const username of ['cora', 'ben', 'alma']) {
      acting = askWith((await acting<LoginResponse>('POST kinfold_switch', { username })).auth_token!)
      seen.push(await seenBy(acting))
    }
    // The choices stay those of the member who signed in, whoever is open. Access is limited in
    // both relatives' accounts and full again in her own.
    return seen
  }, [[['cora self'], true], 'refused', ...[false, false, true].map((isAll) => [['alma self', 'ben son'], isAll])]],
  'whoever shares sees with whom, changes what it is, and ends it for both': ['cora', async (ask) => {
    const [helper] = await ask<KinfoldMember[]>('GET kinfold_list')
    const alma = askAs('alma')
    // The helper's session in this account is opened before anything changes, to see that the
    // changes reach a session that is already running.
    const inCora = askWith((await alma<LoginResponse>('POST kinfold_switch', { username: 'cora' })).auth_token!)
    // Replaces the helper's permissions, which began as section 15. The running session must now
    // have section 14 alone.
    await ask(`POST kinfold/${helper!.kinfold_id}`, { permissions: { 14: 1 } })
    const { normal_sections } = await inCora<KinfoldPermissionSet>('GET kinfold_permissions')
    // Ends the sharing from the side of the person who is helped. The session dies, and she must
    // also vanish from the helper's list.
    await ask(`DELETE kinfold_member_remove/${helper!.kinfold_id}`)
    const [son] = await askAs('ben')<KinfoldMember[]>('GET kinfold_list')
    // The helper's permissions are those read at the beginning. For the son, the entry of his
    // parent can't be removed.
    return [
      `${helper!.first_name} ${helper!.relationship}`, helper!.permissions, normal_sections, await goOn(inCora),
      (await alma<KinfoldMember[]>('GET kinfold_list')).some(({ first_name }) => first_name === 'Cora'), son!.is_removable,
    ]
  }, ['Alma Daughter', { 15: 1 }, [{ section: 14, permission: 1 }], [false], false, false]],
  'the address of a removed child is free again; an adult who is removed still signs in, and is closed to the family at once': ['alma', async (ask) => {
    const enter = (name: string) => signIn(ask, `${name}@sample.test`).then(({ username }) => username, () => 'refused')
    // Opened before the removal, so that it can be seen to close at once, without waiting for a
    // new login.
    const { auth_token } = await ask<LoginResponse>('POST kinfold_switch', { username: 'cora' })
    for (const id of [101, 102]) await ask(`DELETE kinfold_member_remove/${id}`)
    await expect(askWith(auth_token!)('GET profile')).rejects.toThrow('Invalid token')
    const { username } = await addChild(ask, 'Ben', 'kinfold_add_parent_attestation')
    // Gives the new child the address of the removed one. If it were still taken, this call would
    // be refused and the case would end here.
    await ask('PUT kinfold_email_add', { username, email: 'ben@sample.test' })
    const told = await ask<MemberNotification[]>('GET notifications')
    // The removed child can't sign in, while the adult keeps her own login. No notification may be
    // left that speaks of the removed child, even though a new one has the same name.
    return [await enter('ben'), await enter('cora'), told.some(({ message }) => message.includes('Ben'))]
  }, ['refused', 'cora', false]],
  'whoever is invited stands in the list once they have accepted, and is asked no more': ['kin', async (ask) => {
    // The open invitations, each by the token with which it is answered.
    const open = async () => (await ask<KinfoldActivity[]>('GET kinfold_family_invite_list')).map(({ details }) => details.token)
    const [sister, mother] = await open()
    await ask('POST kinfold_invite_accept', { token: sister })
    await ask('POST kinfold_invite_decline', { token: mother })
    // One was accepted and one declined, so none is open, but only the accepted one stands in the
    // list.
    return [await open(), (await ask<KinfoldMember[]>('GET kinfold_list')).map(({ first_name, relationship }) => `${first_name} ${relationship}`)]
  }, [[], ['Liv Sister']]],
  'the family’s badge counts what waits there until it is looked at, and the summary goes to whoever has joined': ['alma', async (ask) => {
    // Asks for the family's count in the member's session unless another one is given; the second
    // member asked has nothing waiting.
    const count = async (one = ask) => (await one<{ updates_count: number }>('GET kinfold_invite_updates?family=true')).updates_count
    const before = [await count(), await count(askAs('zoe'))]
    await ask('PUT kinfold_invite_updates?family=true')
    const joined = await ask<KinfoldMember[]>('GET kinfold_list?exclude_invites=true')
    // The list without invitations holds those who have joined, which is where the summary may go.
    return [before, await count(), joined.map(({ first_name }) => first_name).join()]
  }, [[2, 0], 0, 'Ben,Cora,Dan,Eve,Flo,Ira,Gil,Jo']],
  'whoever chooses everybody in the filter of the activity misses nothing, also of people without an account here': ['ada', async (ask) => {
    // The same feed twice, once with the filter and once without. An activity of somebody without
    // an account has no username to choose, and it must not be lost through the filter.
    const [chosen, all] = await Promise.all(['?username_list=ada', ''].map((query) => ask<KinfoldActivity[]>(`GET kinfold_activity_list${query}`)))
    return all!.length - chosen!.length
  }, 0],
  'an address is invited once, and the member’s own never; an open invitation goes out again, and a suggestion makes room': ['alma', async (ask) => {
    // A refusal counts as such only if it names the address. Any other error returns its full text
    // and would stand out in the result.
    const invite = (invitee_first_name: string, invitee_email: string) =>
      ask('POST kinfold_family_member_invite', { invitee_first_name, invitee_last_name: 'Grant', relationship: 'friend', invitee_email, invite_permissions: { 14: 1 } })
        .then(() => 'invited', ({ message }: Error) => message.includes('invitee_email') ? 'refused' : message)
    const tried = []
    // The second name differs from the first by a capital alone. Then come relatives, the member's
    // own address and one already invited: five refusals between two successes, of which the last
    // is for somebody merely suggested.
    for (const name of ['vito', 'Vito', 'cora', 'ben', 'alma', 'ida', 'nell']) tried.push(await invite(name, `${name}@sample.test`))
    // The open invitation 202 may go out again to the same address and to a new one. Either would
    // throw if it were refused.
    for (const invitee_email of ['ida@sample.test', 'ida@new.test']) await ask('POST kinfold_re_invite/202', { invitee_email })
    const listed = await ask<KinfoldMember[]>('GET kinfold_list?family=true')
    return [tried, listed.filter(({ email }) => email?.startsWith('nell')), await ask('POST kinfold_re_invite/202', { invitee_email: 'cora@sample.test' }).catch(() => 'refused')]
  }, [['invited', ...Array(5).fill('refused'), 'invited'], [], 'refused']],
  'a portal that is connected after another one was removed has an id of its own': ['ada', async (ask) => {
    const connect = () => ask<MfConnection>('POST mf.createConnection/c/u', { portalId: 1, credentials: { username: 'ada', password: 'right' } })
    // Made one after the other and not at once, so that it is clear which one is removed.
    const [first, second] = [await connect(), await connect()]
    await ask(`DELETE mf.deleteConnection/c/u/71/${first.id}`)
    // An id taken from the length of the list would fail here: two connections, one removed, and
    // the next would again get the number of the second.
    return (await connect()).id === second.id
  }, false],

  // Medicines
  'a medicine keeps whoever prescribes and sells it, and the health summary has it as the cabinet does': ['ada', async (ask) => {
    const entry = { name: 'Corner Pharmacy', address_line_1: '1 Elm Street', city: 'Birmingham', state: 'AL', zipcode: '35205', phone: '2055550190' }
    const { id: pharmacy } = await ask<Pharmacy>('POST pharmacies_add', entry)
    const [loratadine] = await ask<Pharmaceutical[]>('GET prescriptions_dosages?name=Loratadine')
    // Prescribed by an own provider and sold by an own pharmacy, both of which are removed in the
    // next two lines. The medicine must still name them.
    await ask('POST prescription_add', { pharmaceutical: loratadine!.id, physician: 901, pharmacy })
    await ask('DELETE doctor.base/901')
    await ask(`POST pharmacies.favorite/${pharmacy}`, { removeItem: true })
    await ask('POST createPrescriptionFill', { member_pharmaceutical: 65, pharmacy: 520, date: day(), days_supply: 30 })
    // One medicine moves to the history and another is deleted. The first must change sides in the
    // summary, the second must be nowhere.
    await ask('PUT prescription.historical/61')
    await ask('DELETE prescription.remove/62')
    const { medications } = (await ask<ClinicalSummary>('GET clinical_summary_overview')).summary
    const { prescriptions } = await ask<PrescriptionSearchResult>('GET prescription_search')
    // Summary, history, search and filter choices are read together, since they could each keep a
    // list of their own. The choices include the pharmacy that was removed, because a medicine
    // still refers to it.
    return [
      medications!.active_medications.map(({ category, pharmaceutical: { name }, prescribed_by }) => [category, name, prescribed_by]),
      medications!.historical_medications.map(({ id }) => id),
      prescriptions.map(({ prescription_fill }) => prescription_fill?.pharmacy?.name),
      (await ask<PrescriptionFilterChoices>('GET prescription_filter_choices')).pharmacy.map(({ display_text }) => display_text),
    ]
  }, [
    [
      ['otc', 'Vitamin D', undefined], ['prescription', 'Alendronate', 'Dr. Josephine Albright-Castellanos'],
      ['prescription', 'Furosemide', 'Dr. Greta Sloan'], ['otc', 'Loratadine', 'Nora Quill'],
    ],
    [61, 66, 67], [undefined, 'Five Points Pharmacy', 'Ivy Pharmacy', 'Corner Pharmacy'],
    ['Elm Street Pharmacy', 'Five Points Pharmacy', 'Ivy Pharmacy', 'Corner Pharmacy'],
  ]],
  'what isn’t told of a refill stays as it was, and an earlier refill joins the others': ['ada', async (ask) => {
    const report = async (member_pharmaceutical: number, date: string, told = {}) => {
      // The app sends null for what wasn't filled in. The null fields come first, so that what a
      // case does tell replaces them.
      const empty = { pharmacy: null, prescription_number: null, refills_remaining: null }
      await ask('POST createPrescriptionFill', { member_pharmaceutical, date, days_supply: 30, ...empty, ...told })
      const { historical_prescription_fills: fills, prescription_fill: latest } = await ask<MemberPharmaceutical>(`GET prescription.list/${member_pharmaceutical}`)
      // The details of the latest refill, followed by the days of all refills, newest first.
      return [latest!.date, latest!.next_refill_date, latest!.pharmacy!.phone, latest!.refills_remaining, latest!.prescription_number, fills!.map((one) => one.date).join()]
    }
    const seen = [
      await report(62, day()), await report(62, day(-1), { pharmacy: 54, refills_remaining: 9 }), await report(62, day(-10)), await report(65, day(-1), { refills_remaining: 0 }),
    ]
    // A refill on a day that already has one is refused.
    await expect(report(62, day(-1))).rejects.toThrow('400')
    return seen
  }, [
    [day(), day(30), '2055550151', 5, '4480137', [0, -7, -73].map(day).join()],
    [day(), day(30), '2055550151', 5, '4480137', [0, -1, -7, -73].map(day).join()],
    [day(), day(30), '2055550151', 5, '4480137', [0, -1, -7, -10, -73].map(day).join()],
    [day(-1), day(29), '2055550154', 0, '4485520', [-1, -40].map(day).join()],
  ]],
  'a medicine is due once its last refill is used up, whoever told of that': ['gus', async (ask) => {
    // Adds or edits the same medicine with a refill of 30 days made the given number of days ago,
    // and then reads which refills are pending.
    const due = async (refills_remaining: number, ago: number, call = 'prescription_add') => {
      await ask(`POST ${call}`, { pharmaceutical: 700, prescription_fill: { date: day(-ago), days_supply: 30, refills_remaining } })
      return (await ask<PendingRefill[]>('GET pending_prescription_refills')).map(({ timeToRefill }) => timeToRefill)
    }
    const added = await due(0, 30)
    // Read before the edits, so its next refill date is that of the first refill: 30 days ago plus
    // 30 days is today.
    const { prescriptions: [medicine] } = await ask<PrescriptionSearchResult>('GET prescription_search')
    const edit = `prescription.update/${medicine!.id}`
    // Refilled 30 days ago it is due today, and 29 days ago not until tomorrow, which leaves the
    // list empty. With one refill remaining the flag turns true; with none it is false, though the
    // medicine is due.
    return [added, await due(0, 29, edit), await due(1, 40, edit), medicine!.prescription_fill!.next_refill_date]
  }, [[false], [], [true], day()]],
  'questions about medicines offer those of the cabinet, and an answer keeps its words when its medicine is gone': ['ada', async (ask) => {
    await ask('POST prescription_add', { pharmaceutical: 750 })
    // A medicine that is no longer taken must not be offered in the questions below.
    await ask('PUT prescription.historical/61')
    const offered = async (quiz: string, id: number) => (await ask<QuizDefinition>(`GET ${quiz}`)).quiz_data[id]!.answer.options!.map(({ display_text }) => display_text)
    const named = (await ask<QuizDefinition>('GET teladoc_quiz')).quiz_data[319]!.answer.current_value as { name: string }[]
    const { questions: [talk] } = await ask<QuestionnaireDetail>(`GET questionnaire.detail/${QUESTIONNAIRES.medicines}`)
    // The newest medicine is the last answer. It is chosen, and then the medicine itself is
    // deleted.
    const { id } = talk!.answers!.at(-1)!
    await ask('POST questionnaire.attempt/4', { quiz_data: [{ question: talk!.id, answers: [String(id)] }] })
    await ask(`DELETE prescription.remove/${id}`)
    // The answer was given by id, but the words must still be there although the medicine can no
    // longer be looked up.
    const [told] = await ask<QuestionnaireResponseItem[]>(`GET questionnaire.response/${QUESTIONNAIRES.medicines}`)
    // The two surveys are asked last, after the removal, so their options hold neither the deleted
    // medicine nor the historical one.
    return [named.map(({ name }) => name).at(-1), told!.answers[0]!.answer, await offered('diabetes_management_survey', 3602), await offered('dyslipidemia_four_survey', 3702)]
  }, ['Atorvastatin 10 mg', 'Atorvastatin, 10 mg', ...Array(2).fill(['Metformin', 'Vitamin D', 'Alendronate', 'Furosemide'])]],
  'a medicine that is removed and added again has no doses of the one before': ['gus', async (ask) => {
    const alert = { frequency: 3, interval: 1, day_time: ['08:00'], medication_alert: true }
    // The doses come grouped within a day; they are flattened into one list, which is empty for a
    // day without any.
    const dosesOn = async (date: string) => Object.values((await ask<Reminders>(`GET reminders?from_datetime=${date}T00:00:00`)).events?.[date] ?? {}).flat()
    const add = async () => {
      await ask('POST prescription_add', { pharmaceutical: 700, alert })
      return (await dosesOn(day()))[0]!
    }
    // The day's dose, with the time and the id under which its status is set.
    const { event_datetime, event_id } = await add()
    await ask(`PUT medication_alert.update_status/${event_id}`, { event_datetime, status: DoseStatus.Taken })
    await ask(`DELETE prescription.remove/${event_id}`)
    // The new medicine has the same schedule and the same day. A status kept by day and time alone
    // would show the dose as taken. Yesterday has none, since doses begin on the day the medicine
    // is added.
    return [(await add()).status, await dosesOn(day(-1))]
  }, [DoseStatus.NotYetTaken, []]],
  'whoever chooses their pharmacy has one, and may talk to a doctor': ['ben', async (ask) => {
    const has = async () => (await ask<TeladocPrerequisites>('GET teladoc_prerequisites')).have_favourite_pharmacy
    const before = await has()
    await ask('POST pharmacies.favorite/54')
    // The member's own pharmacies, of which only the current ones count; 54 must be there and
    // nowhere twice.
    const own = await ask<Pharmacy[]>('GET pharmacies.base')
    return [before, own.flatMap(({ id, member_pharmacy }) => member_pharmacy?.current ? id : []), await has()]
  }, [false, [54], true]],

  // Connected health
  'a blood pressure keeps both numbers': ['alma', async (ask) => {
    await ask('POST health_id.add/blood-pressure', { systolic: 141, diastolic: 92, timestamp: new Date().toISOString() })
    const { data } = await ask<WellnessOverview>('GET health_id.base')
    const { avg_value, today_value } = await ask<WellnessDetail>('GET blood_pressure_detail')
    const [latest] = await ask<WellnessReading[]>('GET health_id.all/blood-pressure')
    // The overview has the two numbers apart, while page and list join them as 141/92. The average
    // is a single number and goes by the systolic value.
    const { diastolic, systolic } = data['Blood-Pressure']!
    return [systolic, diastolic, today_value, latest!.value, avg_value]
  }, [141, 92, '141/92', '141/92', 141]],
  'what was walked twice on an evening far from here is the sum of that day': ['alma', async (ask) => {
    const start_time = new Date().toISOString()
    for (const steps of [3_000, 500]) {
      // The reading brings its own offset of -600 minutes, which is -10 hours and matches the zone
      // in which the pages are asked below.
      await ask('POST health_id.add/activity', { steps, start_time, end_time: start_time, hapi_data: '{"timezone_offset_minutes":-600}' })
    }
    const { data } = await ask<WellnessOverview>('GET health_id.base?timezone_offset=-10:00')
    const { today_value } = await ask<WellnessDetail>('GET steps_detail?timezone_offset=-10:00')
    // Overview and page add up the day, 3000 + 500 = 3500, while the list keeps the two readings
    // apart.
    return [data.Steps!.steps_today, today_value, (await ask<WellnessReading[]>('GET health_id.all/steps')).length]
  }, [3_500, 3_500, 2]],
  'a night belongs to the day on which it ends, and a nap is added to it': ['alma', async (ask) => {
    for (const [hoursAgo, time_asleep] of [[21, 450], [5, 30]] as const) {
      // The Z is cut off, so the time is sent without a zone. The night begins 21 hours ago and
      // lasts 10 + 450 minutes, so it ended 13 hours and 20 minutes ago.
      const start_time = new Date(Date.now() - hoursAgo * 3_600_000).toISOString().replace('Z', '')
      await ask('POST health_id.add/sleep', { time_to_fall_asleep: 10, time_asleep, time_awake: 0, time_after_wakeup: 0, start_time })
    }
    /** What members see of their sleep in a time zone where it is `hour` o'clock now. */
    const lookAt = async (hour: number) => {
      // Finds the offset, from -12 to 11, at which the clock shows the wanted hour. At 15 o'clock
      // UTC and for hour 20: (20 - 15 + 36) % 24 - 12 = 5, and 15 + 5 is 20. The 36 keeps the
      // remainder from being negative.
      const hours = (hour - new Date().getUTCHours() + 36) % 24 - 12
      // A plus sign in a query would be read as a space, so it is written as %2B.
      const timezone_offset = `${hours < 0 ? '-' : '%2B'}${String(Math.abs(hours)).padStart(2, '0')}:00`
      const { data } = await ask<WellnessOverview>(`GET health_id.base?timezone_offset=${timezone_offset}`)
      const { avg_value, graph, today_value } = await ask<WellnessDetail>(`GET sleep_detail?timezone_offset=${timezone_offset}`)
      return [data.Sleep!.sleep, today_value, avg_value, graph.Sleep!.length]
    }
    // At 20 o'clock the night ended after midnight and the nap in the afternoon, both today: 450 +
    // 30 = 480. Just after midnight both belong to yesterday, so today is null, while average and
    // graph still have that one day.
    return [await lookAt(20), await lookAt(0)]
  }, [[480, 480, 480, 1], [null, null, 480, 1]]],
  'a night that was measured and is entered, too, stands there once': ['ada', async (ask) => {
    const nights = async () => (await ask<WellnessReading[]>('GET health_id.all/sleep')).length
    const before = await nights()
    // Enters a night that the samples have already as measured by a device, so the number of
    // nights must stay the same.
    await ask('POST health_id.add/sleep', { time_asleep: 480, start_time: new Date(`${day(-3)}T23:00:00`).toISOString() })
    return await nights() - before
  }, 0],
  'what a device has yet to tell of today stands on no page, beside what was entered': ['ada', async (ask) => {
    // The same two values from the overview and from their own pages, so both can be compared in
    // one list.
    const today = async () => {
      const { 'Sleep': night, 'Water-Consumption': water } = (await ask<WellnessOverview>('GET health_id.base')).data
      const pages = await Promise.all(['sleep', 'water_consumption'].map((kind) => ask<WellnessDetail>(`GET ${kind}_detail`)))
      return [night!.sleep, water!.water_consumption_today, ...pages.map(({ today_value }) => today_value)]
    }
    const before = await today()
    await ask('POST health_id.add/water-consumption', { value: 12, timestamp: new Date().toISOString() })
    // Null means not yet known, which differs from 0. Entering water must fill in water on both
    // pages and leave sleep as null.
    return [before, await today()]
  }, [[null, null, null, null], [null, 12, null, 12]]],
  'a child without an address has devices of their own': ['alma', async (ask) => {
    // Children added this way have no address, so the device hub needs something else to tell them
    // apart.
    const open = async (name: string) => ask<LoginResponse>('POST kinfold_switch', { username: (await addChild(ask, name)).username })
    // Both children are opened before one of them connects a device, under the name that the login
    // gives for the hub.
    const [mia, lea] = [await open('Mia'), await open('Lea')]
    await askWith(mia.auth_token!)('POST human_api_connect', { sessionToken: 'session-add-3' })
    // The page offers to disconnect what is connected and to connect what isn't. If the two
    // children shared one name at the hub, both would read Disconnect.
    return [mia, lea].map(({ human_api_email }) =>
      /\w+ Tempo Band/.exec(String(aggregator['aggregator/embed']!(new URL(`http://platform.test/?clientUserId=${human_api_email}`), platform)))![0])
  }, ['Disconnect Tempo Band', 'Connect Tempo Band']],
  'a device is disconnected, another one is the primary source, and it comes back once': ['ada', async (ask) => {
    // The names of the sources marked as primary for activity; there should be exactly one.
    const primary = async () => (await ask<WellnessSources>('GET wellness_sources')).Activity!.filter((one) => one.primary).map((one) => one.source_name)
    const lists = async () => {
      const { connected_sources, recently_disconnected_sources, reconnected_sources } = await ask<ConnectedSources>('POST human_api_sources')
      return [connected_sources.map(({ id }) => id), recently_disconnected_sources.map(({ id }) => id), reconnected_sources]
    }
    // Makes the source that is about to go the primary one, so that its removal has to pass the
    // mark on.
    await ask('PUT set_primary_source/100')
    await ask('POST human_api_connect', { sessionToken: 'session-remove-1' })
    const without = [await primary(), await lists()]
    // Connected twice, but it may stand in the list of connected sources and in that of the
    // reconnected ones just once, and no longer among the disconnected.
    for (const _ of 'ab') await ask('POST human_api_connect', { sessionToken: 'session-add-1' })
    return [without, await lists()]
  }, [[['Apple Health (Device)'], [[2], [1], []]], [[2, 1], [], [1]]]],

  // Records of others
  'a connection that was revoked is connected twice more, and listed once, like its portal': ['ada', async (ask) => {
    // Counts the connections of this physician and the connected portals, which must rise and fall
    // together.
    const listed = async () => {
      const { accepted_connections } = await ask<MedicalRecordConnections>('GET medical_record_connection_list?physicians=21')
      return [accepted_connections, (await ask<PortalDoctorList>('GET portal_doctor_list')).connected_portals].map(({ length }) => length)
    }
    // What the physician's own status says, overall and for the first place. It is derived
    // elsewhere than the list, hence the separate look.
    const known = async () => {
      const { accumulated_status, location_mrc_support_map: [place] } = (await ask<ProviderMrcStatus>('GET mrc_status?physician=21')).physicians[21]!
      return [accumulated_status, place!.is_authorized]
    }
    let id = 11
    for (const _ of 'ab') {
      await ask(`POST medical_connection_detail.revoke/${id}`)
      // Checked within the loop, because the state right after the revocation is overwritten by
      // the new connection a few lines on.
      expect([await listed(), await known()]).toEqual([[0, 0], [STATUS.NOT_CONNECTED, false]])
      // The new connection has an id of its own, which is kept so that the next round revokes this
      // one and not the first.
      id = (await ask<ReleaseReply>('POST authorize_location', { location_list: [2132], signature: 'Ada' })).connections_authorized[0]!
      await ask('POST member_portal', { portal: id, username: 'ada' })
      await ask(`GET mrc_automation_status_check/${id}`)
    }
    return [await listed(), await known()]
  }, [[1, 1], [STATUS.ACCEPTED, true]]],
  'a portal whose login is corrected has its connection, though nobody waits for it': ['will', async (ask) => {
    const connections = async () => {
      const { accepted_connections, wrong_credentials } = await ask<MedicalRecordConnections>('GET medical_record_connection_list')
      return [wrong_credentials, accepted_connections].map(({ length }) => length)
    }
    const before = await connections()
    // The portal is corrected without the status check that other cases make afterwards; the
    // connection must be there all the same.
    await ask('POST member_portal', { portal: 4, username: 'will' })
    // The connection has moved from the wrong credentials to the accepted ones, and stands in just
    // one of the two lists.
    return [before, await connections()]
  }, [[1, 0], [0, 1]]],
  'the patient portal is asked for until it is linked again': ['chart', async (ask) => {
    // True if the check is refused, which makes the app ask for the portal, followed by the number
    // of open to-dos.
    const asksForIt = async () => {
      const { incomplete_task } = await ask<{ incomplete_task: OnboardingTodo[] }>('GET onboarding_task_list')
      return [await ask('POST mychart.status_check').then(() => false, () => true), incomplete_task.length]
    }
    // After the reset the only session is that of this case, so the first token is its own.
    const [token] = platform.tokens.keys()
    // The portal's page takes the token encrypted with the public key. Base64 can contain a plus
    // sign, which URLSearchParams escapes for the address.
    const query = new URLSearchParams({ to: '/', token: publicEncrypt({ key: localKeys().publicKey, oaepHash: 'sha256' }, Buffer.from(token!)).toString('base64') })
    // Linking is a page and not a call, so it is opened directly with its address.
    const link = () => pages['patient-portal/']!(new URL(`http://platform.test/patient-portal/linked?${query}`), platform)
    const [earned] = await pointsOf(ask)
    const seen = []
    for (const _ of 'ab') {
      await ask('POST disconnect_mychart')
      seen.push(await asksForIt())
      link()
      seen.push(await asksForIt())
    }
    // Disconnected and linked twice, the to-do comes back each time, but its 50 points are given
    // for the first time only.
    return [seen, (await pointsOf(ask))[0]! - earned!]
  }, [[[true, 1], [false, 0], [true, 1], [false, 0]], 50]],

  // Care
  'a to-do stays until its task is done, and a provider who is no longer marked completes none': ['tom', async (ask) => {
    // The provider is marked at the start, so this takes the mark off. The to-do to add a provider
    // must stay open after it.
    await ask('POST doctor.favorite/21')
    const before = await openTodos(ask)
    await ask('POST id_cards', { card_type: 'State ID' })
    await ask('POST facility.favorite/43')
    // A card and a newly marked facility close one to-do each: the count falls from 5 to 3, and
    // the flag for a first completed to-do turns true.
    return [before, await openTodos(ask)]
  }, [
    [['Add Provider', 'Digital Wallet', 'Communication Preference', 'Confirm Your Provider', 'Go Through Wellness Program'], 5, false],
    [['Communication Preference', 'Confirm Your Provider', 'Go Through Wellness Program'], 3, true],
  ]],
  'whom a member confirms is theirs, whom they decline is not, and neither is asked about again': ['max', async (ask) => {
    // Two physicians are asked about, of whom one is confirmed and one declined, and a practice is
    // confirmed, too.
    await ask('POST confirm_your_doctors', { member_physicians: { 400: true, 401: false }, member_practices: { 402: true } })
    const own = await ownProviders(ask)
    // Of the providers behind these questions 25 and 39 are now the member's and 27 is not. The
    // questions are gone for all three, whatever the answer was.
    return [[25, 27, 39].map((id) => own.includes(id)), await ask('GET confirm_your_doctors')]
  }, [[true, false, true], []]],
  'the hearts of the appointments are those of the providers': ['ada', async (ask) => {
    // The first provider loses the heart and the second gains one, since posting switches it.
    await ask('POST doctor.favorite/21')
    await ask('POST doctor.favorite/26')
    // Collects the physicians with a heart over the visits: 21 is gone and 26 is there. Provider
    // 22 comes up twice, for two visits.
    return (await upcoming(ask)).flatMap(({ physician }) => physician?.favorite ? physician.id : [])
  }, [22, 23, 26, 22]],
  'a provider’s new name stands in their appointments, and whoever was added stays when somebody else is removed': ['manny', async (ask) => {
    const [{ physician }] = await upcoming(ask) as [AppointmentRecord]
    // The physician of the first visit is one whom the member has added, so the member may change
    // the name.
    await ask(`PUT doctor.base/${physician!.id}`, byHand)
    const { provider } = await ask<AppointmentFilterChoices>('GET appointments.appointment_filter_choices')
    // Two providers with the same data, which only their ids tell apart. Removing the first must
    // leave the second under its own id.
    const [first, second] = [await ask<ProviderRecord>('POST doctor_add', byHand), await ask<ProviderRecord>('POST doctor_add', byHand)]
    await ask(`DELETE doctor.base/${first.id}`)
    // Visits and their filter put a title before the name, while the provider's own record has the
    // name as entered.
    return [
      (await upcoming(ask))[0]!.physician!.user!.full_name, provider!.find(({ id }) => id === physician!.id)!.user.full_name,
      (await ask<ProviderRecord>(`GET doctor.base/${second.id}`)).user.full_name,
    ]
  }, ['Dr. Ida Moss', 'Dr. Ida Moss', 'Ida Moss']],
  'an own provider without a heart is still theirs': ['ada', async (ask) => {
    // Takes the heart from the provider whom the member has added. Providers of the directory are
    // hers through the mark, but this one must stay without it.
    await ask('POST doctor.favorite/901')
    return (await ownProviders(ask)).sort()
  }, [21, 22, 23, 901]],
  'a time that is booked is free once more when the visit is moved or canceled': ['ada', async (ask) => {
    const [, second, third] = await timesOf(ask, 24) as [string, string, string]
    // Counts how many of the two times are offered, out of a fresh list each time.
    const isFree = async () => (await timesOf(ask, 24)).filter((time) => [second, third].includes(time)).length
    const { id } = await book(ask, second)
    const seen = [await isFree(), await book(ask, second).catch(({ message }: Error) => message.slice(0, 3))]
    const { new_appointment_id } = await ask<{ new_appointment_id: number }>(`PUT appointments.reschedule/${id}`, { appt_datetime: third })
    seen.push(await isFree())
    await ask(`PATCH appointments.cancel/${new_appointment_id}`)
    // The first booking leaves one of the two times free, and booking it again is refused with
    // 400. The move frees the second time and takes the third, so it is still one; canceling makes
    // it two.
    return [...seen, await isFree()]
  }, [1, '400', 1, 2]],
  'a visit that the practice has bumped is like any other once it is moved': ['ada', async (ask) => {
    const isBumped = ({ appt_status }: AppointmentRecord) => !!appt_status?.status?.startsWith('Bumped')
    const { id } = (await upcoming(ask)).find(isBumped)!
    const [, appt_datetime] = await timesOf(ask, 26)
    // Moving a visit gives it a new id, under which it is looked up below.
    const { new_appointment_id } = await ask<{ new_appointment_id: number }>(`PUT appointments.reschedule/${id}`, { appt_datetime })
    const moved = (await upcoming(ask)).find((one) => one.id === new_appointment_id)!
    // The reason for the visit comes along, but the mark of having been bumped doesn't.
    return [moved.visit_reason_text, isBumped(moved)]
  }, ['New Patient Visit', false]],
  'a second dose can be canceled and booked anew, and its visit says where, also when it is moved': ['kin', async (ask) => {
    const [, slot, later] = await timesOf(ask, 24) as [string, string, string]
    const doseTwo = async () => (await ask<VaccineStatus>('GET appointments.vaccine_status')).dose_two
    // How and where a visit takes place, read from its details.
    const where = async (id: number) => {
      const { appointment_modality, practice_location } = await ask<AppointmentRecord>(`GET appointments.details/${id}`)
      return [appointment_modality, practice_location!.address_line_1]
    }
    const { id } = await book(ask, slot, { appointment_type: 'COVID-19' })
    const { new_appointment_id } = await ask<{ new_appointment_id: number }>(`PUT appointments.reschedule/${id}`, { appt_datetime: later })
    // Both the visit as booked and the one it was moved to must say where. The address follows
    // from the practice, since the booking only gives its id.
    const seen = [await where(id), await where(new_appointment_id), (await doseTwo())?.vaccine_cancellation_allowed]
    await ask(`PATCH appointments.cancel/${new_appointment_id}`)
    seen.push(!!await doseTwo())
    await book(ask, slot, { appointment_type: 'COVID-19' })
    // After canceling there is no second dose any more, and the same slot can be booked for it
    // again; a dose still counted as planned would stand in the way.
    return [...seen, !!await doseTwo()]
  }, [...Array<unknown>(2).fill(['in_person', '1914 11th Avenue South']), true, false, true]],
  'tracker, summary and appointments tell of the same doses against COVID-19': ['ada', () => Promise.all(
    ['ada', 'kin', 'rosa', 'uma', 'alma', 'zoe'].map(async (name) => `${name}: ${await dosesTold(askAs(name))}`),
  ), [
    'ada: 1 1 arrived confirmed', 'kin: 1 1 arrived', 'rosa: 0 0 no_show', 'uma: 0 0 ', 'alma: 0 0 confirmed', 'zoe: 0 0 ',
  ]],
  'a dose that is entered comes before the one that is booked, and one that is corrected has its day at its visit': ['kin', async (ask) => {
    const alma = askAs('alma')
    await alma('POST add_immunization', { immunization: 21, immunization_dates: [`${day(-9)}T00:00:00`], physician_location: 'Corner Drugstore' })
    // The member had only a booked visit. The dose entered for nine days ago must come first, and
    // its visit is opened by the id that the status gives.
    const { dose_one } = await alma<VaccineStatus>('GET appointments.vaccine_status')
    const { practice_location } = await alma<AppointmentRecord>(`GET appointments.details/${dose_one!.id}`)
    const [dose] = await ask<ImmunizationDose[]>('GET get_immunization_dates?categories=1')
    // The dose came from a visit and shares its id, so the corrected day must appear at that
    // visit, too.
    await ask(`PUT update_immunization/${dose!.id}`, { immunization: 21, date: `${day(-28)}T00:00:00` })
    const visit = await ask<AppointmentRecord>(`GET appointments.details/${dose!.id}`)
    return [await dosesTold(alma), practice_location!.practice_name, visit.slot.slice(0, 10)]
  }, ['1 1 arrived confirmed', 'Corner Drugstore', day(-28)]],
  'the questions before a virtual visit begin with the diseases of the medical history': ['max', async (ask) => {
    const begin = async () => {
      // The diseases lie deep within a single answer that holds the medical history as a quiz of
      // its own.
      const { hld_data } = (await ask<QuizDefinition>('GET teladoc_quiz')).quiz_data
      return (hld_data!.answer.current_value as { diseases: { answer: { current_value: object[] } } }).diseases.answer.current_value
    }
    const before = await begin()
    await ask('POST medical_questionnaire', { diseases: [{ id: 104, value: 5 }] })
    return [before, await begin()]
  }, [[], [{ id: 104, value: 5 }]]],

  // Insurance
  'a plan is current everywhere or nowhere: replaced, archived, and back again': ['ada', async (ask) => {
    const { id } = await ask<{ id: number }>('POST add_member_payor', gold)
    const replaced = await currentPlans(ask)
    // The same call archives a plan and brings it back.
    await ask(`POST plan.toggle_archive/${id}`)
    const archived = await currentPlans(ask)
    await ask(`POST plan.toggle_archive/${id}`)
    const back = await currentPlans(ask)
    await ask('PUT payor.base/31', { plan: { insurance_status: 1 } })
    // The former plan is made current again by its status alone. Its card is still in the wallet
    // and becomes active with it, whereas the added plan never had one.
    return [replaced, archived, back, await currentPlans(ask)]
  }, [only('Corwen Health Gold'), [false, [], [], [], []], only('Corwen Health Gold'), only('Orvia Choice PPO', 'Orvia Choice PPO')]],
  'claims are counted as their list has them: for each plan, for the past months, and for the member alone': ['ada', () => Promise.all(['ada', 'kin', 'manny'].map(async (name) => {
    const ask = askAs(name)
    const plans = (await ask<MemberInsurance[]>('GET insurance_payors_list')).filter(({ total_claims }) => total_claims)
    // Adds up the claims of the given plans; those without claims were left out before, so no plan
    // is missing its number.
    const countOf = (all: MemberInsurance[]) => all.reduce((sum, { total_claims }) => sum + total_claims!, 0)
    const { effective_date, end_date } = plans.at(-1)!
    const { total_claims_in_past_months, total_individual_claims_in_past_months } = await ask<ClaimsAndFinancials>('GET claims')
    // Pairs of the number that is told and the number counted in the list: over the plans
    // together, for the last plan's period, for a year, and for the member alone within that year.
    const counts = [
      [countOf(plans), await countClaims(ask)], [countOf(plans.slice(-1)), await countClaims(ask, `from_date=${effective_date}&to_date=${end_date}`)],
      [total_claims_in_past_months, await countClaims(ask, `from_date=${day(-365)}`)],
      [total_individual_claims_in_past_months, await countClaims(ask, `from_date=${day(-365)}&family_member_id=1`)],
    ]
    // Keeps the pairs that don't agree. An empty list is a pass, and a failure shows both numbers.
    return counts.filter(([told, listed]) => told !== listed)
  })), [[], [], []]],
  'a secondary plan that becomes the primary one is what the figures are about': ['kin', async (ask) => {
    // The dental plan was the second one. Status and tier are changed together, and each of the
    // five places must then name it.
    await ask('PUT payor.base/36', { plan: { insurance_status: 1, tier: 0 } })
    return currentPlans(ask)
  }, only('Orvia Dental')],
  'dashboard and health summary know of a first plan, until it is archived': ['saml', async (ask) => {
    // Two answers that each work out for themselves whether there is a plan; they must change
    // together, both when it is added and when it is archived.
    const known = async () => [
      !!(await ask<DashboardDetails>('GET dashboard')).has_current_plan,
      (await ask<ClinicalSummary>('GET clinical_summary_overview')).extra_data.has_insurance_or_medical_connection,
    ]
    const before = await known()
    const { id } = await ask<{ id: number }>('POST add_member_payor', gold)
    const added = await known()
    await ask(`POST plan.toggle_archive/${id}`)
    return [before, added, await known()]
  }, [[false, false], [true, true], [false, false]]],
  'whoever has added a plan may change its member ID, and finds the name of its login': ['saml', async (ask) => {
    const { id } = await ask<{ id: number }>('POST add_member_payor', gold)
    await ask(`PUT payor.base/${id}`, { member_insurance_id: 'CW9999' })
    const { member_insurance_id, plan, username } = await ask<MemberPayor>(`GET payor.base/${id}`)
    // The new member ID is there, the login's name from the time of adding is kept, and the plan
    // still counts as entered by hand.
    return [member_insurance_id, username, plan!.is_manually_added_or_has_errors]
  }, ['CW9999', 'ada77', true]],
  'an insurer that is connected twice, at its own page or a hub, is listed once': ['saml', async (ask) => {
    // Connected twice with different codes, as after two visits to the insurer's page; the insurer
    // must still be listed once.
    for (const code of ['a', 'b']) await ask('POST oauth_callback', { code, payor_slug: 'linden-valley' })
    // The second insurer is connected through the hub, twice as well.
    for (const payor of [76, 76]) await ask('POST payor.oauth_connections', { payor })
    const { has_member_plan, member_payor } = await ask<MemberProfile>('GET profile')
    const { payor } = await ask<MemberPayor>(`GET payor.base/${member_payor!.id}`)
    // The profile names the member's insurer by an id, which must lead to the first one connected.
    return [(await ask<MemberInsurance[]>('GET payor.oauth_connections')).map((one) => one.payor), has_member_plan, payor]
  }, [['Linden Valley Health', 'Southline Insurance'], true, 'Linden Valley Health']],
  'a visit and a dose have their cards as the wallet has them': ['ada', async (ask) => {
    const { id } = await ask<IdCard>('POST id_cards', { name: 'Old', card_type: 'State ID', front_image: 'A' })
    // Attaches the card to the visit by its id, so that a later change of the card's name has to
    // show there.
    await ask('PUT appointments.registerAppointmentMember', { documents: [{ document_type: 'id_card', member_card_id: id }] })
    // The second image must replace the first on the dose's card and not make another card.
    for (const front_image of ['B', 'C']) await ask('PUT update_immunization/1', { immunization: 21, front_image })
    await ask(`PATCH id_cards/${id}`, { name: 'New' })
    const look = async () => {
      const { registration_data } = await ask<{ registration_data: PreVisitRegistration }>('GET registration_data/401')
      const [dose] = await ask<ImmunizationDose[]>('GET get_immunization_dates?categories=1')
      return [registration_data.documents!.map(({ card_label }) => card_label), dose!.card?.front_image?.at(-1)]
    }
    const before = await look()
    // The wallet has six cards at the start, so what follows was added here: the new one and the
    // dose's. A third would mean that the two images became two cards.
    const added = (await ask<IdCard[]>('GET id_cards')).slice(6)
    for (const card of added) await ask(`DELETE id_cards/${card.id}`)
    // Once the cards are deleted the visit has no documents and the dose has no card, although
    // neither was changed itself.
    return [before, added.length, await look()]
  }, [[['New'], 'C'], 2, [[], undefined]]],
}

// Each case becomes a test of its own, named by its title. The member is signed in within the test
// and thus after the reset, so the session belongs to the fresh platform.
test.each(Object.entries(cases))('%s', async (_, [name, does, shows]) => {
  expect(await does(askAs(name))).toEqual(shows)
})
