/*
 * Answers the app's requests about health quizzes, surveys, assessments and ratings. Small
 * builders turn short calls into question definitions, which `quizzes` holds once for all members
 * and which no handler changes. What a member has answered lives apart from them, in one object
 * per member and quiz that `keptBy` fetches: POST merges answers and a completion date into it,
 * and GET lays the answers over a copy of the definition. The same objects feed the list of
 * assessments, the entries of `assessmentsDone` and the check whether to ask for an opinion, so a
 * submission shows there without further steps.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { QuizCondition, QuizDefinition, QuizKind, QuizOption, QuizQuestion } from '@/modules/health_journey/quiz_base/quiz'
import type { HealthAssessmentItem } from '@/modules/health_journey/quizService'
import { strengthOf } from '@/modules/medications_pharmacies/medicineRecords'
import { everybody, nameOf } from '../careDirectory'
import { ownOf } from '../careRecords'
import { extentOf } from '../members'
import { wordFor } from '../platform'
import type { Asked, Handlers } from '../platform'
import { at } from '../world'
import { allergiesInQuiz } from './allergies'
import { doneAt } from './journeys'
import { historyToldBy, withToday } from './medical_questionnaire'
import { currentMedicines } from './medicines'
import { diagnosesOf } from './records'

/**
 * These question ids serve as keys in `quizzes`, and `ownOptions` recognises two of the questions
 * by them. Use the constant in both places, or such a question loses the options that come from
 * the member's records.
 */
const {
  CONDITION_MANAGEMENT_QUESTION_ID, HEALTH_FOLLOW_UP_SURVEY_SECOND_QUESTION_ID, HEALTH_FOLLOW_UP_SURVEY_THIRD_QUESTION_ID,
  MEDICATION_QUESTION_ID, NPS_RATING_QUESTION_ID, PRE_FILL_SURVEY: { PRE_FILL_ALL_QUESTIONS },
} = OV_CONSTANTS

/**
 * `answer` may be partial because `question` adds its `type`.
 */
type Extra = Partial<Omit<QuizQuestion, 'answer'>> & { answer?: Partial<QuizQuestion['answer']> }
/**
 * The defaults come before `extra`, so a caller can override them, as `display_page: 2` does.
 * `answer` is taken out first so that its fields join the kind in one object: 'integer' with `min:
 * 50, max: 700` gives `{ type: 'integer', min: 50, max: 700 }`. Left inside `extra`, it would be
 * overwritten by the last property.
 */
const question = (type: QuizKind, text: string, { answer, ...extra }: Extra = {}): QuizQuestion =>
  ({ text, required: true, display_page: 1, ...extra, answer: { type, ...answer } })
/** Answers to choose from, numbered from 1 or with ids of their own. */
const options = (...texts: (string | [id: string | number, text: string])[]): { answer: { options: QuizOption[] } } => ({
  answer: { options: texts.map((text, place) => Array.isArray(text) ? { id: text[0], display_text: text[1] } : { id: place + 1, display_text: text }) },
})
/**
 * Ties a question to an earlier answer. The given values are the stored ones, not the texts:
 * `after(101, 2, 3)` names the second and third options of question 101, and `after(203, true)` a
 * yes to a boolean question.
 */
const after = (question_id: string | number, ...given: (string | number | boolean)[]): QuizCondition =>
  ({ is_dependency: true, question_id, value: { type: 'multiple', options: given } })
/**
 * One field of an answer that consists of several numbers. The lower bound is 0 for every part, so
 * `max` is the highest value before the next larger unit begins: 11 for inches, 59 for minutes.
 */
const part = (field: string, placeholder: string, max: number, priority: number): QuizOption =>
  ({ id: field, display_text: placeholder, field, placeholder, min: 0, max, priority })
const HEIGHT = { answer: { options: [part('feet', 'Feet', 8, 1), part('inches', 'Inches', 11, 2)] } }
/**
 * The ids start at 0 here instead of the usual 1, hence the pairs. As 0 is a real answer, code
 * that reads it has to test for undefined rather than for a falsy value.
 */
const LEVELS = options([0, 'Not at all'], [1, 'Several days'], [2, 'More than half the days'], [3, 'Nearly every day'])
/**
 * Ids whose values GET takes from the member's current records instead of from the saved answers.
 */
const [ALLERGIES, MEDICINES] = [318, 319]
/**
 * The ids are words, so a condition on such a question names 'no', where one on a boolean question
 * would name false.
 */
const YES_NO = options(['yes', 'Yes'], ['no', 'No'])

/**
 * `more` is spread last, so a quiz can add its own texts and flags, or replace the settings for
 * pre-filling.
 */
const plain = (quiz_data: QuizDefinition['quiz_data'], more: Partial<QuizDefinition> = {}): QuizDefinition =>
  ({ quiz_data, pre_fill_answers: PRE_FILL_ALL_QUESTIONS, pre_fill_via_challenge: PRE_FILL_ALL_QUESTIONS, ...more })
/** The questions of most quizzes. */
const short = (subject: string, choice: string[]) => plain({
  101: question('choice', `How happy are you with ${subject}?`, options('Very happy', 'It could be better', 'Not happy')),
  102: question('multi-choice', 'What would you like to work on?', { ...options(...choice, 'None of these'), answer: {
    ...options(...choice, 'None of these').answer, exclusive_option: choice.length + 1,
  } }),
  103: question('text', 'What gets in your way?', { required: false, dependent_on: [after(101, 2, 3)], answer: { min: 2, max: 200 } }),
})

/**
 * JavaScript lists keys that are whole numbers in ascending order, wherever they are written, and
 * other keys in written order. A new numbered question thus takes its place by its number. Where
 * `options` is spread beside an `answer`, the later one replaces the whole object, which is why
 * `short` repeats the options inside `answer`. 'None of these' comes last there, so with three
 * choices its id is `choice.length + 1`, or 4.
 */
const quizzes: Record<string, QuizDefinition> = {
  base_health_quiz: plain({
    201: question('integer', 'How tall are you?', { is_height_question: true }),
    202: question('integer', 'What do you weigh?', { is_weight_question: true, answer: { min: 50, max: 700 } }),
    203: question('boolean', 'Do you smoke?'),
    204: question('integer', 'How many cigarettes do you smoke a day?', { dependent_on: [after(203, true)], placeholder: 'Cigarettes', answer: { min: 1, max: 100 } }),
    205: question('decimal', 'How many servings of vegetables do you eat a day?', { placeholder: 'Servings', answer: { min: 0, max: 20 } }),
    206: question('choice', 'What keeps you from eating vegetables?', { ...options('The taste', 'The price', 'The time it takes'), dependent_on: [after(205, 0)] }),
  }),
  health_history: plain({
    301: question('date', 'When was your last checkup?', { section_text: 'Your checkups' }),
    302: question('boolean', 'Did your doctor find anything new?'),
    303: question('text', 'What was it?', { dependent_on: [after(302, true)], answer: { min: 2, max: 200 } }),
    304: question('integer', 'At what age did you first wear glasses?', {
      display_page: 2, required: false, placeholder: 'Age', max_age_validation_required: true, answer: { min: 0, max: 44 },
    }),
    305: question('phone', 'Who can we call in an emergency?', { display_page: 2 }),
    306: question('email', 'Where can they be written to?', { display_page: 3, required: false }),
    307: question('slider-widget', 'How healthy do you feel?', {
      display_page: 3, slider_options: { options: { floor: 0, ceil: 10 }, leftLabel: 'Not at all', rightLabel: 'Very' },
    }),
    [ALLERGIES]: question('data', 'Allergies', { display_page: 3, editable: false }),
  }),
  general_health_hra_quiz: short('your health', ['More rest', 'More exercise', 'Less pain']),
  nutrition_quiz: short('what you eat', ['More vegetables', 'Less sugar', 'Smaller meals']),
  lifestyle_habits_quiz: short('your habits', ['Less alcohol', 'No cigarettes', 'More time outdoors']),
  emotional_wellbeing_quiz: short('how you feel', ['Less worry', 'Better sleep', 'More time with friends']),
  women_health_quiz: short('your checkups', ['A mammogram', 'A Pap test', 'Bone health']),
  help_survey_quiz: short('our app', ['Finding a doctor', 'Understanding bills', 'Reading my records']),
  whats_your_plan_survey_quiz: short('your nights', ['A regular bedtime', 'My CPAP machine', 'A quieter room']),
  financial_wellness_survey: short('your finances', ['A budget', 'Less debt', 'Savings']),
  nutrition_preferences_survey: short('your meals', ['Cooking more', 'Eating out less', 'More water']),
  coping_with_stress_survey: short('how you rest', ['Breathing exercises', 'Walks', 'Talking to somebody']),
  nutrition_check_in_two_survey: short('your new meals', ['More fruit', 'Less salt', 'Regular times']),
  wellness_program_health_follow_up_survey: short('your program', ['More challenges', 'More time', 'A coach']),
  user_expert_recruitment_survey: short('new features', ['Testing them early', 'An interview', 'Short surveys']),

  sleep_apnea_quiz: plain({
    1701: question('boolean', 'Do you snore?', { category_number: 1, risk_answers: [true], scores: 1 }),
    1702: question('choice', 'How often are you tired after sleeping?', { ...options('Nearly every day', 'Sometimes', 'Never'), category_number: 1, risk_answers: [1], scores: 1 }),
    1703: question('boolean', 'Have you ever fallen asleep while driving?', { category_number: 2, risk_answers: [true], scores: 2 }),
    1704: question('boolean', 'Do you have high blood pressure?', { category_number: 3, risk_answers: [true], scores: 1 }),
    1712: question('integer', 'How tall are you?', { required: false, is_height_question: true }),
    1713: question('integer', 'What do you weigh?', { required: false, is_weight_question: true, answer: { min: 50, max: 700 } }),
  }),
  diabetes_survey_quiz: plain({
    901: question('choice', 'How old are you?', { answer: { ...options('Under 40', '40 to 49', '50 to 59', '60 or older').answer, scores: { 1: 0, 2: 1, 3: 2, 4: 3 } } }),
    902: question('boolean', 'Does a parent, sister or brother have diabetes?', { answer: { scores: { true: 1, false: 0 } } }),
    903: question('boolean', 'Do you have high blood pressure?', { answer: { scores: { true: 1, false: 0 } } }),
    904: question('boolean', 'Are you physically active?', { answer: { scores: { true: 0, false: 1 } } }),
  }, { survey_description: '<h2>Find out where you stand</h2><p>Four questions about your risk for Type 2 Diabetes. It takes a minute.</p>' }),
  depression_screening_quiz: plain({
    '00e3a33e-a03a-11ea-93d9-485f9982f5ab': question('choice', 'Over the last two weeks, how often have you had little interest or pleasure in doing things?', LEVELS),
    '7c583dfa-a039-11ea-93d9-485f9982f5ab': question('choice', 'How often have you felt down, depressed or hopeless?', LEVELS),
  }, { survey_name: 'How Have You Been?', has_unique_question_ids: true }),
  accountability_survey_quiz: plain({
    [CONDITION_MANAGEMENT_QUESTION_ID]: question('multi-choice', 'Which conditions do you manage?'),
    2602: question('choice', 'Who helps you with your health?', options('My family', 'A friend', 'Nobody yet')),
  }),
  diabetes_management_survey: plain({
    3601: question('boolean', 'Do you measure your blood sugar at home?'),
    [MEDICATION_QUESTION_ID]: question('multi-choice', 'Which of your medicines are for diabetes?'),
    3603: question('choice', 'Who looks after your diabetes?', { show_add_doctor: true }),
  }),
  dyslipidemia_four_survey: plain({
    3701: question('boolean', 'Do you take medicine to lower your cholesterol?'),
    3702: question('multi-choice', 'Which one?', { add_medication: true, dependent_on: [after(3701, true)] }),
  }),
  daily_sleep_check_in_survey: plain({
    3902: question('time', 'When did you fall asleep?'),
    3903: question('time', 'When did you wake up?'),
    3905: question('drop-down', 'How long were you in bed?', {
      is_duration_question: true, answer: { options: [part('hours', 'Hours', 16, 1), part('minutes', 'Minutes', 59, 2)] },
    }),
  }),
  prediabetes_survey: plain({
    4001: question('drop-down', 'How tall are you?', { ...HEIGHT, is_height_dropdown: true, max: 100 }),
    4002: question('single-drop-down', 'How active are you?', { ...options('Every day', 'Once a week', 'Rarely'), placeholder: 'Choose one' }),
  }),
  social_determinants_survey: plain({
    4109: question('boolean', 'Do you worry about food, housing or safety?'),
    4110: question('boolean', 'Would you like help with that?', { required: false }),
  }),
  satisfaction_survey: plain({
    'b93f6b2d-1954-43b8-9f51-f1d60a68ee1d': question('choice', 'The app helps me look after my health.', options(
      ['strongly_agree', 'Strongly agree'], ['agree', 'Agree'], ['disagree', 'Disagree'], ['strongly_disagree', 'Strongly disagree'])),
  }, { has_unique_question_ids: true, survey_footer_text: 'Your answers go to our support team alone.' }),
  health_follow_up_survey: plain({
    [HEALTH_FOLLOW_UP_SURVEY_SECOND_QUESTION_ID]: question('choice', 'Do you still need help?', YES_NO),
    [HEALTH_FOLLOW_UP_SURVEY_THIRD_QUESTION_ID]: question('choice', 'Should we send you the list of places once more?', {
      ...YES_NO, dependent_on: { dependent_on_operator: 'and', dependency_data: [after(HEALTH_FOLLOW_UP_SURVEY_SECOND_QUESTION_ID, 'no')] },
    }),
  }, { has_unique_question_ids: true }),
  covid19_symptom_checker_survey: plain({
    '58f2aa8e-77ea-11ea-b804-485f9982f5ab': question('multi-choice', 'Were you near somebody who has COVID-19?', options([133, 'Yes, for longer than 15 minutes'], [134, 'Not that I know of'])),
    '5f603606-7a43-11ea-8d46-485f9982f5ab': question('multi-choice', 'Which of these do you have?', { ...options([135, 'Fever'], [136, 'A cough'], [137, 'Trouble breathing'], [138, 'None of these']), display_page: 2 }),
    'aa70c590-780c-11ea-b804-485f9982f5ab': question('choice', 'How bad is it?', {
      ...options(['can_talk_but_feel_winded_activity', 'I can talk, but feel winded'], ['trouble_in_breathing', 'I have trouble breathing'], ['cannot_talk', 'I can hardly talk']),
      display_page: 3, dependent_on: { dependency_data: [after('5f603606-7a43-11ea-8d46-485f9982f5ab', 137)] },
    }),
    '70840134-77ea-11ea-b804-485f9982f5ab': question('choice', 'Do you have one of these conditions?', { ...options(['lungs', 'A disease of the lungs'], ['heart', 'A disease of the heart'], ['none_of_the_above', 'None of the above']), display_page: 4 }),
  }, { has_unique_question_ids: true, survey_description: '<p>This checker doesn’t replace a doctor. In an emergency call 911.</p>' }),
  nps_quiz: plain({
    [NPS_RATING_QUESTION_ID]: question('slider-widget', 'How likely are you to recommend the app to a friend?', {
      slider_options: { options: { floor: 0, ceil: 10 }, leftLabel: 'Not likely', rightLabel: 'Very likely' },
    }),
    'b1d3cd1a-5f2b-47f2-9b97-cb483155f907': question('choice', 'Is there anything we can help you with?', { ...YES_NO, display_page: 2 }),
  }, { has_unique_question_ids: true }),
}

/**
 * Answers by question id. The keys are text at run time even where they are written as numbers, so
 * ids from `Object.entries` find them.
 */
type Kept = Record<string, unknown>
/**
 * The sample has to fit its quiz: 101 is 2, 'It could be better', which is one of the two answers
 * that question 103 depends on, and so 103 has a text. Under 102, '1' and '3' are 'Cooking more'
 * and 'More water'.
 */
const earlier: Record<string, Kept | undefined> = { nutrition_preferences_survey: { 101: 2, 102: ['1', '3'], 103: 'Late evenings at work' } }
/**
 * Callers change the returned object in place and store nothing back, so they rely on `own` giving
 * the same object for the same member and name. `answers` is undefined until something is
 * submitted, and this alone marks a quiz as unanswered. `completed` is read as a list with the
 * latest date first.
 */
const keptBy = ({ member, platform }: Asked, key: string) => platform.own<{ answers?: Kept, completed: string[] }>(member, `quiz ${key}`, () => {
  const answers = extentOf(member) === 'none' ? undefined : earlier[key]
  // Sample answers come with a completion date, so that the quiz and the list of assessments
  // agree.
  return { answers, completed: answers ? [at(-54)] : [] }
})

/**
 * Lists the favorites first, in the order of `everybody`, and then the doctors that the member has
 * added.
 */
function ownDoctors({ member, platform }: Asked): QuizOption[] {
  const { added, favorites } = ownOf(platform, member)
  // The shown name comes from `user`, so added records without one can't become options. Removed
  // ones are left out too.
  const written = added.flatMap(({ isRemoved, record }) => 'user' in record && !isRemoved ? { id: record.id, display_text: record.user.full_name } : [])
  return everybody().flatMap((one) => one.provider && favorites.has(one.provider.id) ? { id: one.provider.id, display_text: nameOf(one) } : [])
    .concat(written)
}

const ownMedicines = (asked: Asked): QuizOption[] =>
  currentMedicines(asked).map(({ id, pharmaceutical }) => ({ id, display_text: pharmaceutical.name }))
/**
 * The name is also the id. Without the Set, two diagnoses of the same name would become two
 * options with one id.
 */
const ownConditions = (asked: Asked): QuizOption[] =>
  [...new Set(diagnosesOf(asked).map(({ name }) => name))].map((name) => ({ id: name, display_text: name }))
/**
 * Finds the options that depend on the member, and the first match wins: conditions, then doctors,
 * then medicines. For other questions the result is false or undefined; spreading that adds
 * nothing, so the options of the definition stay.
 */
function ownOptions(asked: Asked, id: string, { add_medication, show_add_doctor }: QuizQuestion) {
  if (id === CONDITION_MANAGEMENT_QUESTION_ID) return { options: ownConditions(asked) }
  return show_add_doctor ? { options: ownDoctors(asked) } : (add_medication || id === MEDICATION_QUESTION_ID) && { options: ownMedicines(asked) }
}

/**
 * Makes both handlers of one quiz. `key` names the kept state and, with dashes, the page;
 * `definition` is shared by all members, so what belongs to one of them must not be written to it.
 */
export const quizHandlers = (key: string, definition: QuizDefinition): Handlers[string] => ({
  GET: (asked): QuizDefinition => {
    const { answers } = keptBy(asked, key)
    // The two lists come after the saved answers and so win over a value saved under the same id.
    // A quiz that was answered long ago still shows the present allergies.
    const known: Kept = {
      ...answers, [ALLERGIES]: allergiesInQuiz(asked),
      [MEDICINES]: currentMedicines(asked).map(({ pharmaceutical: drug }) => ({ name: `${drug.name} ${strengthOf(drug)}`, actively_taking: true })),
    }
    // Copies each level down to `answer`, where the member's options replace those of the
    // definition and the known value comes last. The test against undefined matters: 0, false and
    // an empty text are answers as well, and a no to 'Do you smoke?' would otherwise come back as
    // unanswered.
    return {
      ...definition, completed: !!answers, quiz_data: Object.fromEntries(Object.entries(definition.quiz_data).map(([id, one]) =>
        [id, { ...one, answer: { ...one.answer, ...ownOptions(asked, id, one), ...known[id] !== undefined && { current_value: known[id] } } }])),
    }
  },
  POST: (asked) => {
    const kept = keptBy(asked, key)
    // The ids become text because they are compared with object keys: 103 would never equal '103'.
    const gone = (asked.body.reset_list as (string | number)[] | undefined ?? []).map(String)
    // What was sent is laid over what was saved, so questions that the body leaves out keep their
    // answers. The reset follows the merge: with 103 in the list, its answer goes even if the same
    // body has a new one. An empty body still leaves an object here, and the quiz counts as
    // completed.
    kept.answers = Object.fromEntries(Object.entries({ ...kept.answers, ...asked.body }).filter(([id]) => !gone.includes(id)))
    kept.completed = withToday(kept.completed)
    // 'nutrition_preferences_survey' leads to '/quiz/nutrition-preferences-survey/'.
    return doneAt(asked, `/quiz/${key.replaceAll('_', '-')}/`)
  },
})

/** Assessments have another id in the health timeline. Medical History has its own questionnaire, and so no `key`. */
const listed: [survey_id: number, timeline_id: number, survey_title: string, key?: string, more?: Partial<HealthAssessmentItem>][] = [
  [2, 8, 'Base Health Assessment', 'base_health_quiz'], [3, 1, 'Medical History'], [4, 2, 'Health History', 'health_history'],
  [17, 16, 'Nutrition Goals', 'nutrition_preferences_survey'], [10, 9, 'Diabetes', 'diabetes_survey_quiz'],
  [11, 10, 'Sleep Apnea', 'sleep_apnea_quiz', { is_challenge_eligible: true }], [1, 0, 'Teladoc', 'teladoc'],
]
/**
 * Without a `key`, the dates come from the medical questionnaire. A key needn't be in `quizzes`:
 * 'teladoc' isn't, and its state starts without dates.
 */
const completedBy = (asked: Asked, key?: string) => (key ? keptBy(asked, key) : historyToldBy(asked)).completed
/**
 * Gives each completion an id that stays the same when a later one is put before it. With the
 * timeline id 16, a single completion is 100 * 17 + 1 - 0 = 1701; after a second, the new one is
 * 1702 and the old one is still 1701. Up to 100 completions fit before the ids reach those of the
 * next timeline id.
 */
export const assessmentsDone = (asked: Asked) => listed.flatMap(([, assessment_id, assessment, key]) =>
  completedBy(asked, key).map((date, place, { length }) => ({ id: 100 * (assessment_id + 1) + length - place, assessment, assessment_id, date })))
function assessments(asked: Asked): HealthAssessmentItem[] {
  // Both filters are optional and compare text. `status` is '1' or '0'. `until` is compared with
  // the first ten characters, the day, so a completion on that very day counts. An assessment
  // without a date is treated as '9999', later than the usual dates, and so drops out once `until`
  // is given.
  const { completed_at: until, status } = asked.query
  return listed.map(([survey_id, , survey_title, key, more]) => {
    // The first date is the latest. An empty list gives null, and with it the status 0.
    const [completed_at = null] = completedBy(asked, key)
    return { survey_id, survey_title, changed_survey_title: wordFor(asked, survey_title), status: completed_at ? 1 : 0, completed_at, ...more }
  }).filter((one) => (!status || String(one.status) === status) && (!until || (one.completed_at ?? '9999').slice(0, 10) <= until))
}

// Members who have answered the survey, or rated the app, aren't asked again.
const hasOpinion = (asked: Asked) => !!keptBy(asked, 'nps_quiz').answers
/**
 * The prompt is allowed until `keepRating` changes this object in place.
 */
const ratingOf = ({ member, platform }: Asked) => platform.own(member, 'app rating', () => ({ show_app_rating_prompt: true }))
/**
 * No handler here sets the flag back, so one call ends the prompt for this member. The braces keep
 * the false from becoming the handler's result.
 */
const keepRating = (asked: Asked) => { ratingOf(asked).show_app_rating_prompt = false }

/**
 * The `nps_v2` handlers share the state of the quiz 'nps_quiz', so an answer by either way stops
 * the asking in both. Unlike a quiz's POST, the submission here replaces the earlier answers as a
 * whole and adds no completion date.
 */
export const quizHandlersByKey: Handlers = {
  ...Object.fromEntries(Object.entries(quizzes).map(([key, definition]) => [key, quizHandlers(key, definition)])),
  health_assessment_list: { GET: assessments },
  send_support_email: { POST: () => ({}) },
  eligible_nps_events: { GET: (asked) => ({ eligible_event_list: hasOpinion(asked) ? null : asked.every('events') }) },
  check_app_rating_trigger: {
    GET: (asked) => ({ ...ratingOf(asked), android_allowed: true, store_details: { ios_app_id: '1000000001', play_store_url: 'https://play.example/orvia' } }),
  },
  update_app_rating_activity: { POST: keepRating },
  'nps_v2.get_questionnaire': {
    // Asks only if the request names at least one event. The definition goes out as it stands,
    // which is enough because a member with saved answers gets null.
    GET: (asked) => ({ questionnaire: asked.every('event_names').length && !hasOpinion(asked) ? quizzes.nps_quiz : null }),
  },
  'nps_v2.submit_questionnaire': { POST: (asked) => { keptBy(asked, 'nps_quiz').answers = asked.body } },
  'nps_v2.get_app_rating_eligibility': { GET: ratingOf },
  'nps_v2.event_log': { POST: keepRating },
}
