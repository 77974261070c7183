/*
 * Serves questionnaires, takes the member's answers and reports what follows from them. The
 * samples are static; detailOf completes them with defaults and with the member's medicines or
 * allergies, and detail adds earlier answers and a response token. Sending answers goes through
 * take, which wants that token back, stores the answers with readable texts and, by way of submit,
 * may complete a challenge or settle a care need. A questionnaire is fetched by its identity but
 * answered by a number, which is its place among the samples.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { strengthOf } from '@/modules/medications_pharmacies/medicineRecords'
import type {
  LinkedSection, QuestionnaireAnswerOption, QuestionnaireAnswersBody, QuestionnaireDetail, QuestionnaireQuestion,
  QuestionnaireResponseItem, QuestionnaireResultContent, SubmittedQuestionnaire,
} from '@/shared/questionnaire/records'
import { Refusal, Whole } from '../platform'
import type { Asked, Handlers } from '../platform'
import { questionnaireConstants } from '../questionnaire_constants'
import { day } from '../world'
import { allergiesInQuiz } from './allergies'
import { answerCareNeed, completing, openChallenges, QUESTIONNAIRES } from './journeys'
import { currentMedicines } from './medicines'

const { QUESTIONNAIRE_ARCHIVED_RESPONSE_STATUS, QUIZ_COMPLETION_PROCESS } = OV_CONSTANTS
const { dependency_operators: OPERATORS, member_question_types: TYPES } = questionnaireConstants

/**
 * Each pair in `after` names an earlier question and the answer to it that this question depends
 * on.
 */
type Extra = Partial<QuestionnaireQuestion> & { after?: [question: number, answer: number][] }
/**
 * An option is a plain text, or a text with further fields such as a message or `is_exclusive`.
 */
type Option = string | [text: string | string[], more: Partial<QuestionnaireAnswerOption>]

/** Answers are numbered after their question: those of question 12 are 121, 122 ... */
const question = (
  id: number, kind: keyof typeof TYPES, question_text: string, options: Option[] = [], { after = [], ...extra }: Extra = {},
): QuestionnaireQuestion => ({
  id, question_type: TYPES[kind], question_text, is_optional: false,
  answers: options.map((option, place) => {
    const [answer, more] = Array.isArray(option) ? option : [option, {}]
    // The numbers leave room for ten options. The eleventh of question 12 would be 131, which is
    // also the first of question 13. Fields in `more` come last, so they override the defaults.
    return { id: id * 10 + place + 1, answer, is_exclusive: false, ...more }
  }),
  questions_dependent_on: after.map(([asked, answer]) => ({ subsisting_question: { id: asked }, dependent_answer: { id: answer } })),
  dependent_operator: OPERATORS.AND, ...extra,
})
/**
 * The id doubles as the priority, so a section's number also settles its place among the others.
 */
const section = (id: number, description: string): LinkedSection => ({ section: { id, description }, priority: id })

const YES_NO = ['Yes', 'No']
/**
 * Being exclusive, this option isn't meant to be combined with the others of its question.
 */
const NONE: Option = ['None of these', { is_exclusive: true }]
/**
 * The name is more than a label: ownRecords files the member's medicines under it, and detailOf
 * finds them by the name of a question's resource. The same goes for ALLERGY.
 */
const MEDICINE = { name: 'Medicine', redirect_state: 'medicines', redirect_params: '{}' }
const ALLERGY = { name: 'New Allergy', redirect_state: 'allergies', redirect_params: '{}' }
/** The member's own records as answers. The question also lets them add one. */
const ownRecords = (asked: Asked): Record<string, QuestionnaireAnswerOption[]> => ({
  [MEDICINE.name]: currentMedicines(asked).map(({ id, instructions_for_use: directions, pharmaceutical: drug }) =>
    ({ id, answer: [drug.name, strengthOf(drug), ...directions ? [directions] : []] })),
  [ALLERGY.name]: allergiesInQuiz(asked).map(({ id, name, reaction }) => ({ id, answer: [name, ...reaction ? [reaction] : []] })),
})

/**
 * Sections are constants so that `linked_sections` and the questions in a section hold the same id
 * and description.
 */
const NUMBERS = section(1, '<h2>What the numbers mean</h2><p>You find yours under <a href="/health-id/labs/">Labs</a>.</p>')
const REASON = section(3, '')
const HELP = section(4, '')
const HABITS = section(2, '<h2>What you do already</h2>')

/**
 * The order of the entries matters, as it gives each questionnaire its number. Dependencies and
 * preset values use the computed answer ids: question 12 depends on 111, the Yes of question 11,
 * and in the preferences 1222 is the second option of question 122. Several dependencies are
 * joined by AND unless a question says otherwise, as question 22 does: any one of 211, 212 or 213
 * is enough there. Questions with a resource have no options here.
 */
const samples: Record<string, Partial<QuestionnaireDetail>> = {
  [QUESTIONNAIRES.bloodPressure]: {
    title: 'Blood Pressure', max_questions_per_page: 2, questions: [
      question(11, 'boolean', 'Do you have a blood pressure monitor at home?', [
        ['Yes', { message: 'Bring it to your next visit. Your care team checks that it measures right.' }], 'No',
      ]),
      question(12, 'multi_select', 'When do you usually measure?', [
        'In the morning, before my medicines', 'In the evening', 'When I feel unwell', ['I don’t measure yet', { is_exclusive: true }],
      ], { after: [[11, 111]] }),
      question(13, 'numeric', 'What was your last upper number?', [], {
        user_instructions: 'The first of the two, such as 128 in 128/82.', min_value: 50, max_value: 250, is_optional: true,
      }),
      question(14, 'multi_choice', 'What should you do before you measure?', ['Sit quietly for five minutes', 'Climb the stairs', 'Drink a coffee']),
      question(15, 'multi_select', 'Which of these can raise your blood pressure for an hour?', ['Coffee', 'A cigarette', 'A hurry', NONE]),
    ],
  },
  [QUESTIONNAIRES.everyKind]: {
    title: 'Every Kind of Question', max_questions_per_page: 5, start_button_text: 'Start',
    user_instructions: '<p>Have your list of <a href="/health-id/allergies/">allergies</a> at hand. Your answers stay when you look something up.</p>',
    questions: [
      question(21, 'multi_select', 'What are you allergic to?', ['Medicines', 'Food', 'Animals', NONE]),
      question(22, 'multi_choice', 'How strong was the worst reaction?', ['Mild', 'Strong', ['I needed a doctor', { message: 'Ask your care team whether you should carry an injection.' }]], {
        after: [[21, 211], [21, 212], [21, 213]], dependent_operator: OPERATORS.OR,
      }),
      question(23, 'boolean', 'Do you carry medicine for an emergency?', YES_NO),
      question(24, 'single_line_text', 'What is it called?', [], { after: [[23, 231]], min_value: 2, max_value: 50 }),
      question(25, 'phone', 'Whom should we call?', [], { is_optional: true }),
      question(26, 'email', 'Where can we write to?'),
      question(27, 'multi_line_text', 'What else should we know?', [], { is_optional: true, max_value: 500 }),
      question(28, 'date', 'When was the last reaction?'),
      question(29, 'datetime', 'When did you last talk to a doctor about it?', [], { is_optional: true }),
      question(30, 'numeric', 'How many reactions did you have this year?', [], { min_value: 0, max_value: 365 }),
      question(31, 'decimal', 'How much do you weigh, in pounds?', [], { min_value: 50, max_value: 700 }),
      question(32, 'time', 'At what time of day do you take your medicine?'),
      question(33, 'ref_multi_choice', 'Which medicine helps you most?', [], { resource: MEDICINE }),
      question(34, 'ref_multi_select', 'Which of your allergies are new?', [], {
        resource: ALLERGY, is_optional: true,
      }),
    ],
  },
  [QUESTIONNAIRES.sections]: {
    title: 'Know Your Numbers', sections_applied: true, linked_sections: [NUMBERS, HABITS], questions: [
      question(41, 'multi_choice', 'Which number says how hard your heart pushes when it beats?', ['The first one', 'The second one'], { section: NUMBERS }),
      question(42, 'multi_choice', 'How often should an adult with healthy values have the blood pressure checked?', [
        'Once a year', 'Every ten years',
      ], { section: NUMBERS }),
      question(43, 'multi_select', 'What do you do for your heart?', ['I walk', 'I eat less salt', 'I sleep enough', NONE], { section: HABITS }),
      question(44, 'single_line_text', 'What would you like to try next?', [], { section: HABITS, is_optional: true }),
    ],
  },
  [QUESTIONNAIRES.medicines]: {
    title: 'Your Medicines', questions: [
      question(51, 'ref_multi_select', 'Which medicines did you talk about?', [], { resource: MEDICINE }),
      question(52, 'boolean', 'Did anything change?', YES_NO),
    ],
  },
  [QUESTIONNAIRES.archived]: { title: 'Last Year’s Survey', questions: [question(61, 'boolean', 'Did you like last year’s program?', YES_NO)] },
  [QUESTIONNAIRES.checkIn]: {
    title: 'Daily Check-In', has_result_content: true, questions: [
      question(71, 'boolean', 'Do you feel well today?', YES_NO),
      question(72, 'multi_select', 'Which of these do you have?', ['Fever', 'Cough', 'Sore throat', NONE], { after: [[71, 712]] }),
    ],
  },
  [QUESTIONNAIRES.notice]: { title: 'Check-In Paused', has_result_content: true, exclude_questionnaire: true, questions: [] },
  [QUESTIONNAIRES.completion]: {
    title: 'Flu Shot', questions: [
      question(81, 'date', 'When did you have your flu shot?'),
      question(82, 'single_line_text', 'Where did you have it?', [], { is_optional: true }),
    ],
  },
  [QUESTIONNAIRES.dismissal]: {
    title: 'Flu Shot', questions: [
      question(91, 'multi_choice', 'Why doesn’t this apply to you?', ['I am allergic to it', 'My doctor advised against it', 'I don’t want it']),
      question(92, 'multi_line_text', 'Would you like to tell us more?', [], { is_optional: true }),
    ],
  },
  [QUESTIONNAIRES.skippedDose]: {
    title: 'Skipped Dose', sections_applied: true, linked_sections: [REASON, HELP], questions: [
      question(101, 'multi_select', 'Why did you skip this dose?', ['I forgot it', 'I felt unwell after the last one', 'I ran out of it', 'It costs too much'], { section: REASON }),
      question(102, 'multi_select', 'What would help you?', ['A reminder at another time', 'A call from a pharmacist', NONE], { section: HELP }),
    ],
  },
  [QUESTIONNAIRES.assessment]: {
    title: 'How Do You Sleep?', questions: [
      question(111, 'multi_choice', 'How many hours do you sleep?', ['Less than six', 'Six to eight', 'More than eight']),
      question(112, 'time', 'When do you go to bed?'),
    ],
  },
  preferences: {
    title: 'Notification Settings', questions: [
      question(121, 'multi_select', 'How should we remind you of your Daily Check-In?', ['Email', 'Text message', 'App notification', NONE], { current_value: ['1211'] }),
      question(122, 'multi_choice', 'On which days?', ['Every day', ['On workdays', { message: 'Holidays count as free days.' }]], { current_value: ['1222'] }),
      question(123, 'time', 'At what time?', [], { current_value: ['07:30:00'] }),
    ],
  },
}
/** Right answers, by question id. Questions that aren't listed have none. */
const RIGHT: Record<number, number[]> = { 14: [141], 15: [151, 152, 153], 41: [411], 42: [421] }

/**
 * A questionnaire's number is its index here plus one. Inserting one between the others shifts the
 * numbers after it, and with them the tokens and the keys under which answers are stored.
 */
const identities = Object.keys(samples)
function detailOf(asked: Asked, identity = ''): QuestionnaireDetail {
  const sample = samples[identity]
  // An unknown or missing identity ends here, so callers can pass on whatever they looked up
  // without checking it first.
  if (!sample) throw new Refusal(404, { detail: 'There is no such questionnaire.' })
  const records = ownRecords(asked)
  // The member's records take the place of the answers in a copy of the question. The samples are
  // shared by all members and must not be changed.
  const questions = sample.questions!.map((one) => one.resource ? { ...one, answers: records[one.resource.name] } : one)
  // Defaults stand before the sample, so a sample can set its own page size or sections. The
  // questions stand after it, or the ones without the member's records would win.
  return { id: identities.indexOf(identity) + 1, linked_sections: [], max_questions_per_page: 10, ...sample, questions }
}
/**
 * The token is derived from the number alone. `detail` hands it out and `take` compares it, so
 * both have to go through this function.
 */
const tokenOf = (id: number) => `answers-${id}`

type Given = QuestionnaireAnswersBody['quiz_data']
/** Answers by questionnaire. Their texts are kept, too, as a medicine may be gone later. */
const givenBy = ({ member, platform }: Asked) =>
  platform.own<Record<number, { given: Given, response: QuestionnaireResponseItem[] }>>(member, 'questionnaires', () => ({}))

/** The questionnaire with the member's earlier answers. */
function detail(asked: Asked, identity = asked.ids[0] ?? 'preferences') {
  const questionnaire = detailOf(asked, identity)
  // With nothing stored for this questionnaire, `given` is undefined and the questions stay as
  // detailOf made them.
  const { given } = givenBy(asked)[questionnaire.id] ?? {}
  const questions = questionnaire.questions.map((one) => {
    // Stored answers replace a preset `current_value`; a question without any keeps its preset.
    // They are turned into text, the form that the presets have.
    const answers = given?.find(({ question: id }) => id === one.id)?.answers
    return answers ? { ...one, current_value: answers.map(String) } : one
  })
  // Presets count as filled in, too, so the preferences are marked as pre-filled even before the
  // member has saved anything.
  return new Whole(
    { data: { ...questionnaire, questions, is_pre_filled: questions.some(({ current_value }) => current_value) } }, 200,
    { RESPONSE_TOKEN: tokenOf(questionnaire.id) })
}

function take(asked: Asked) {
  const [id] = asked.ids.map(Number)
  // The number from the path is turned back into an identity. Something that is no number, or one
  // out of range, gives undefined and is refused below.
  const identity = identities[id! - 1]
  // An archived questionnaire can still be opened, but its answers are refused. This comes before
  // the token check, so the member learns that the survey has ended whatever the token is.
  if (identity === QUESTIONNAIRES.archived) {
    throw new Refusal(QUESTIONNAIRE_ARCHIVED_RESPONSE_STATUS, { data: { detail: 'This survey has ended. Thank you for your interest.' } })
  }
  if (!identity || asked.headers['response-token'] !== tokenOf(id!)) throw new Refusal(400, { detail: 'The answers belong to no questionnaire.' })
  const { quiz_data } = asked.body as unknown as QuestionnaireAnswersBody
  // The response is built before anything is stored, so a failure in building it leaves the
  // earlier answers as they were.
  const response = responseOf(detailOf(asked, identity), quiz_data)
  // The new answers replace the earlier ones as a whole; questions left out this time are not
  // carried over.
  givenBy(asked)[id!] = { given: quiz_data, response }
  return response
}

function responseOf({ questions }: QuestionnaireDetail, given: Given): QuestionnaireResponseItem[] {
  return given.map(({ question: id, answers }) => {
    // Each answer has to belong to a question of this questionnaire: `!` takes it for granted, and
    // an unknown id would throw here.
    const { answers: options = [], question_text } = questions.find((one) => one.id === id)!
    const right = RIGHT[id]
    const ids = answers.map(Number)
    // The answer is right only if the sets match in full. For question 15, the answers 151 and 152
    // are wrong, as two ids don't make up the three right ones; with 153 added they are right.
    // Questions without a right answer report false, which means something only together with
    // `has_correct_answer`.
    return {
      question_text, has_correct_answer: !!right, correctly_responded: right?.length === ids.length && right.every((one) => ids.includes(one)),
      answers: (right ?? answers).map((answer) => {
        // If there are right answers, their texts are listed instead of those the member chose.
        // Both sides are compared as text because ids may be numbers or strings.
        const option = options.find((one) => String(one.id) === String(answer))
        // Typed answers match no option and are shown as they are, except that the T between date
        // and time becomes a space. A medicine's answer is a list of name, strength and perhaps
        // directions, which is joined with commas.
        return { answer: [option?.answer ?? String(answer).replace(/^([\d-]+)T/, '$1 ')].flat().join(', '), message: option?.message }
      }),
    }
  })
}

function submit(asked: Asked) {
  const { member_stage_challenge_id: challenge } = asked.body
  // `take` runs first, so refused answers throw before any challenge is touched. The current
  // challenge isn't completed yet at this point and has to be left out of the remaining ones by
  // hand.
  const answer: SubmittedQuestionnaire = {
    response_data: take(asked), remaining_challenges_count: openChallenges(asked).filter(({ id }) => id !== Number(challenge)).length,
  }
  // Without a challenge in the body, the answers are stored and returned, and nothing else is
  // completed.
  return challenge ? completing(asked, challenge, QUIZ_COMPLETION_PROCESS, answer) : answer
}

function resultContent(asked: Asked): QuestionnaireResultContent {
  const { quiz_data } = asked.body as unknown as QuestionnaireAnswersBody
  // For an excluded questionnaire the content is the same whatever was sent. A number that fits no
  // questionnaire is refused by detailOf.
  if (detailOf(asked, identities[Number(asked.ids[0]) - 1]).exclude_questionnaire) {
    return { content: `<p>There is no check-in until ${day(3)}. Your <a href="/appointments/upcoming/">appointments</a> take place.</p>`, button_text: 'Got It', score: 1 }
  }
  // 711 is the Yes of question 71, from 71 × 10 + 0 + 1. Renumbering that question or putting
  // another option first means changing this, too. The comparison is strict, so the id has to
  // arrive as a number.
  const feelsWell = quiz_data.some(({ answers }) => answers.includes(711))
  // Nothing is stored here; the result depends only on the answers sent along. Without a Yes, the
  // score is 0 and links to the symptom checkers are added.
  return feelsWell
    ? { content: '<h2>Have a good day at work!</h2><p>See you again tomorrow.</p>', button_text: 'Done', score: 1 }
    : {
      content: '<h2>Please stay at home today.</h2><p>Tell your manager, and have your <a href="/health-id/labs/">test results</a> at hand when you call us.</p>',
      button_text: 'Done', score: 0,
      button_urls: { mychart_symptom_checker_url: '/mychart/?tileState=symptomchecker&iframeKey=2w3e', tidra_symptom_checker_url: '/find-care/symptom-checker/' },
    }
}

export const questionnaires: Handlers = {
  'questionnaire.detail': { GET: (asked) => detail(asked) },
  'questionnaire.response': {
    // Returns the texts kept when the answers were sent, not fresh ones. A questionnaire that
    // exists but wasn't answered gives an empty list, an unknown one a refusal.
    GET: (asked) => givenBy(asked)[detailOf(asked, asked.ids[0]).id]?.response ?? [],
  },
  'questionnaire.base_journeys_questionnaire': { POST: submit },
  'questionnaire.base_care_need_questionnaire': {
    POST: (asked) => {
      // The answers have to be accepted before the care need is settled; if submit throws, it
      // stays as it was.
      const answer = submit(asked)
      // Two questionnaires can answer a care need. The one for completion passes true, while any
      // other, such as the one for dismissal, passes false.
      answerCareNeed(asked, asked.body.care_need_id, identities[Number(asked.ids[0]) - 1] === QUESTIONNAIRES.completion)
      return answer
    },
  },
  'questionnaire.attempt': { POST: submit },
  'questionnaire.result_content': { POST: resultContent },
  submit_notification_questionnaire: { POST: submit },
}
