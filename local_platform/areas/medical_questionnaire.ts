/*
 * Serves the medical history questionnaire with its options and the member's current answers, and
 * takes in new answers. Diseases and surgeries are kept per member by `historyToldBy`, and
 * `diagnosesTold` and `surgeriesTold` turn them into entries for the health summary. Allergies
 * aren't kept here: `allergyAnswers` translates the member's allergy list into questionnaire
 * answers on each read, and `allergiesTold` translates submitted answers back before
 * `reportAllergies` gets them. The two translations must stay each other's reverse, or an
 * unchanged form would alter the allergies.
 */
import moment from 'moment-timezone'
import { OV_CONSTANTS } from '@/core/constants'
import type { MedicalHistoryPayload, MedicalHistoryQuestionnaire } from '@/modules/health_journey/quiz_forms/records'
import type { SummaryDiagnosis, SummaryTreatment } from '@/modules/my_health/clinical_summary/clinicalSummary'
import { choices } from '../choices'
import { extentOf } from '../members'
import type { Asked, Handlers } from '../platform'
import { at } from '../world'
import { allergiesInQuiz, isSameName, reportAllergies } from './allergies'
import type { ToldAllergy } from './allergies'
import { diagnosisAges, diseaseOptions, diseasesIn } from './family_history'

const { OTHER_ALLERGY_TEXT, OTHER_REACTION_ID } = OV_CONSTANTS
const SURGERIES = choices('Appendectomy', 'Cesarean Section', 'Gallbladder Removal', 'Hip Replacement', 'Knee Replacement')
const DETAILED = [{ id: 21, display_text: 'Broken Bone Repair' }]
/**
 * Names the extra text field of option 21 and also the property under which its answer is stored,
 * so the questionnaire can read back what was submitted.
 */
const DETAIL = 'which_bone'
const option = (id: string | number, display_text: string) => ({ id, display_text })
const ALLERGIES = {
  medicines: { display_name: 'Medicines', options: [option(401, 'Penicillin'), option(402, 'Aspirin'), option(OTHER_ALLERGY_TEXT, 'Another medicine')] },
  food: { display_name: 'Food', options: [option(411, 'Peanuts'), option(412, 'Milk'), option(413, 'Shellfish')] },
}
const REACTIONS = [option(1, 'Rash'), option(2, 'Swelling'), option(3, 'Trouble breathing'), option(OTHER_REACTION_ID, 'Other')]

type AllergyAnswers = Required<Pick<MedicalHistoryPayload, 'allergies' | 'other_allergies' | 'other_reactions'>>
/**
 * The allergy fields are left out because they are worked out from the allergy list each time; a
 * second copy here could disagree with it.
 */
type Answers = Omit<MedicalHistoryPayload, keyof AllergyAnswers>
/** Earlier answers; the health summary takes diseases and surgeries from them. */
const earlier = (): Answers => ({
  diseases: [{ id: 104, value: 4 }, { id: 303, value: 5 }], other_diseases: [],
  detailed_diseases_category: [{ id: 303, selected_options: [3032] }],
  surgeries: [{ id: 1, value: '2009-08-01' }], detailed_surgeries: [], detailed_surgeries_category: [],
  other_surgeries: [{ id: 'Wisdom Tooth Removal', value: '2004-06-01' }],
})
/** Adds today, newest first. Several times on one day count as one. */
export const withToday = (completed: string[]) =>
  [new Date().toISOString(), ...completed.filter((one) => !moment(one).isSame(moment(), 'day'))]
/** Only members with full records have answered already. */
export const historyToldBy = ({ member, platform }: Asked) => platform.own<{ answers?: Answers, completed: string[] }>(
  member, 'medical questionnaire', () => extentOf(member) === 'full' ? { answers: earlier(), completed: [at(-27)] } : { completed: [] })

export const diagnosesTold = (asked: Asked) => diseasesIn(historyToldBy(asked).answers).map(({ diagnosis_age, disease }, index): SummaryDiagnosis =>
  ({ id: index + 1, name: disease, diagnosis_age, self_reported: false }))
/**
 * Builds summary entries from the kept answers. For listed surgeries the id is looked up to get
 * the name, while for other surgeries the id is the typed name itself, such as 'Wisdom Tooth
 * Removal'. A member without answers gets an empty list.
 */
export function surgeriesTold(asked: Asked): SummaryTreatment[] {
  const { detailed_surgeries = [], other_surgeries = [], surgeries = [] } = historyToldBy(asked).answers ?? {}
  // `Number(id)` lets ids that were submitted as text match too. An id in neither list makes the
  // lookup throw, so an option can't be dropped from the lists while kept answers still use it.
  return [
    ...[...surgeries, ...detailed_surgeries].map(({ id, value: date }) =>
      ({ type: [...SURGERIES, ...DETAILED].find((one) => one.id === Number(id))!.display_text, date })),
    ...other_surgeries.map(({ id: type, value: date }) => ({ type, date })),
  ]
}

/** Replaces a missing reaction, as the questionnaire requires one. */
const UNKNOWN = 'Not known'
const allergyOptions = [...ALLERGIES.medicines.options, ...ALLERGIES.food.options]
const isCalled = (wanted: string) => ({ display_text }: { display_text: string }) => isSameName(display_text, wanted)
/** The member's current allergies, as answers of this questionnaire. */
function allergyAnswers(asked: Asked): AllergyAnswers {
  const answers: AllergyAnswers = { allergies: [], other_allergies: [], other_reactions: [] }
  // Past allergies are left out, so the form shows current ones only.
  for (const { name, reaction } of allergiesInQuiz(asked).filter(({ current_allergy }) => current_allergy)) {
    const id = allergyOptions.find(isCalled(name))?.id
    // Splits the reaction text into single reactions. Penicillin with 'Rash, hives' becomes option
    // 401 with reaction 1 ticked, and 'hives' goes to `other_reactions` under the same id 401.
    const words = (reaction || UNKNOWN).split(', ')
    // "Another medicine" has no reactions to tick.
    const ticked = id === OTHER_ALLERGY_TEXT ? [] : REACTIONS.filter((one) => words.some((word) => isCalled(word)(one)))
    const typed = words.filter((word) => !ticked.some(isCalled(word)))
    // An allergy that isn't among the options is stored under its own name, with all its reactions
    // as one text; nothing is ticked for it.
    if (!id) answers.other_allergies.push({ id: name, value: words.join(', ') })
    else {
      answers.allergies.push({ id, selected_options: ticked.map((one) => one.id) })
      // A missing reaction arrives here as 'Not known', which no option matches, so the form shows
      // it as typed text.
      if (typed.length) answers.other_reactions.push({ id, value: typed.join(', ') })
    }
  }
  return answers
}
function allergiesTold({ allergies, other_allergies, other_reactions }: AllergyAnswers): ToldAllergy[] {
  // Compares as text because option ids are a mix of numbers and words, and submitted ids may be
  // either. An unknown id gives an empty name.
  const textOf = (list: ReturnType<typeof option>[], wanted: string | number) => list.find(({ id }) => String(id) === String(wanted))?.display_text ?? ''
  // Drops the filler text again, so that it doesn't end up in the allergy list as a real reaction.
  const known = (reactions: string[]) => reactions.filter((one) => one !== UNKNOWN).join(', ')
  return [
    ...allergies.map(({ id, selected_options }) => ({
      name: textOf(allergyOptions, id),
      reaction: known([
        ...selected_options.map((one) => textOf(REACTIONS, one)),
        ...other_reactions.filter((one) => String(one.id) === String(id)).map(({ value }) => value),
      ]),
    })),
    ...other_allergies.map(({ id: name, value }) => ({ name, reaction: known([value]) })),
  ]
}

/**
 * The kept answers use the names of the submitted form, and the questionnaire wants others:
 * `selected_options` becomes `diagnosis_options`, `surgery_options` or `reactions`, depending on
 * the question.
 */
function questionnaire(asked: Asked): MedicalHistoryQuestionnaire {
  // Before the first submission `answers` is undefined, so those questions have no current value
  // and `completed_medical_quiz` is false. Allergies can still be filled in, as they come from the
  // allergy list.
  const { answers } = historyToldBy(asked)
  const { allergies, other_allergies, other_reactions } = allergyAnswers(asked)
  return {
    diseases: { answer: { options: diseaseOptions(), dependent_field_options: diagnosisAges(), current_value: answers?.diseases } },
    other_diseases: { answer: { current_value: answers?.other_diseases } },
    detailed_diseases_category: {
      answer: {
        dependent_field_type: { 303: [option(3031, 'With insulin'), option(3032, 'Without insulin')] },
        current_value: answers?.detailed_diseases_category.map(({ id, selected_options }) => ({ id, diagnosis_options: selected_options })),
      },
    },
    surgeries: { answer: { options: SURGERIES, current_value: answers?.surgeries } },
    detailed_surgeries: {
      answer: {
        options: DETAILED, dependent_field_type: { 21: { value: 'date', [DETAIL]: 'text' } },
        current_value: answers?.detailed_surgeries.map(({ id, value, [DETAIL]: detail }) => ({ id, value, detail_description: String(DETAIL), detail: String(detail) })),
      },
    },
    detailed_surgeries_category: {
      answer: {
        dependent_field_type: { 5: [option(51, 'Left'), option(52, 'Right')] },
        current_value: answers?.detailed_surgeries_category.map(({ id, selected_options }) => ({ id, surgery_options: selected_options })),
      },
    },
    other_surgeries: { answer: { current_value: answers?.other_surgeries } },
    allergies: {
      answer: {
        options: ALLERGIES, dependent_field_options: REACTIONS,
        current_value: allergies.map(({ id, selected_options }) => ({ id, reactions: selected_options })),
      },
    },
    other_reactions: { answer: { current_value: other_reactions.map(({ id, value }) => ({ allergy_id: id, reaction_name: value })) } },
    other_allergies: { answer: { current_value: other_allergies.map(({ id, value }) => ({ name: id, reactions: value })) } },
    validation_rules: {
      allowed_characters_regex: '^[A-Za-zÀ-ÿ’\' -]*$', allowed_characters_regex_error: 'Please use letters only.',
      pattern_regex: '^[^-]+(-[^-]+)*$', pattern_regex_error: 'Dashes must have letters on either side.',
    },
    completed_medical_quiz: !!answers,
  }
}

export const medicalQuestionnaire: Handlers = {
  medical_questionnaire: {
    GET: questionnaire,
    POST: (asked) => {
      const kept = historyToldBy(asked)
      const told = asked.body as unknown as MedicalHistoryPayload
      // Submitted fields win over the current allergies, so an allergy field that is missing from
      // the body keeps its present value. The three allergy fields are split off here and don't
      // reach `kept.answers`.
      const { allergies, other_allergies, other_reactions, ...answers } = { ...allergyAnswers(asked), ...told }
      // Merges by field: a question that wasn't sent keeps its earlier answer, and one that was
      // sent is replaced as a whole.
      kept.answers = { ...kept.answers, ...answers }
      kept.completed = withToday(kept.completed)
      // The shorter form doesn't ask about allergies.
      if (asked.body.allergies) reportAllergies(asked, allergiesTold({ allergies, other_allergies, other_reactions }))
    },
  },
}
