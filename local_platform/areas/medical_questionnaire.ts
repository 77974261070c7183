import moment from 'moment-timezone'
import { OV_CONSTANTS } from '@/core/constants'
import type { MedicalHistoryPayload, MedicalHistoryQuestionnaire } from '@/modules/health_journey/quiz_forms/records'
import type { SummaryDiagnosis, SummaryTreatment } from '@/modules/my_health/clinical_summary/clinicalSummary'
import { choices } from '../choices'
import { extentOf } from '../members'
import type { Asked, Handlers } from '../platform'
import { at } from '../world'
import { reportAllergies } from './allergies'
import type { ToldAllergy } from './allergies'
import { diagnosisAges, diseaseOptions, diseasesIn } from './family_history'

const { OTHER_ALLERGY_TEXT, OTHER_REACTION_ID } = OV_CONSTANTS
const SURGERIES = choices('Appendectomy', 'Cesarean Section', 'Gallbladder Removal', 'Hip Replacement', 'Knee Replacement')
const DETAILED = [{ id: 21, display_text: 'Broken Bone Repair' }]
const DETAIL = 'which_bone'
const RASH = 1
const option = (id: string | number, display_text: string) => ({ id, display_text })
const ALLERGIES = {
  medicines: { display_name: 'Medicines', options: [option(401, 'Penicillin'), option(402, 'Aspirin'), option(OTHER_ALLERGY_TEXT, 'Another medicine')] },
  food: { display_name: 'Food', options: [option(411, 'Peanuts'), option(412, 'Milk'), option(413, 'Shellfish')] },
}
const REACTIONS = [option(RASH, 'Rash'), option(2, 'Swelling'), option(3, 'Trouble breathing'), option(OTHER_REACTION_ID, 'Other')]

/** The health summary has the same diseases and surgeries. */
const earlier = (): MedicalHistoryPayload => ({
  diseases: [{ id: 104, value: 4 }, { id: 303, value: 5 }], other_diseases: [],
  detailed_diseases_category: [{ id: 303, selected_options: [3032] }],
  surgeries: [{ id: 1, value: '2009-08-01' }], detailed_surgeries: [], detailed_surgeries_category: [],
  other_surgeries: [{ id: 'Wisdom Tooth Removal', value: '2004-06-01' }],
  allergies: [{ id: 401, selected_options: [RASH] }], other_reactions: [{ id: 401, value: 'Dizziness' }],
  other_allergies: [{ id: 'Wasps', value: 'Swelling' }],
})
/** The latest first. Whoever goes over their answers on the same day has completed them once. */
export const withToday = (completed: string[]) =>
  [new Date().toISOString(), ...completed.filter((one) => !moment(one).isSame(moment(), 'day'))]
/** Who is new here hasn't answered yet. */
export const historyToldBy = ({ member, platform }: Asked) => platform.own<{ answers?: MedicalHistoryPayload, completed: string[] }>(
  member, 'medical questionnaire', () => extentOf(member) === 'full' ? { answers: earlier(), completed: [at(-27)] } : { completed: [] })

export const diagnosesTold = (asked: Asked) => diseasesIn(historyToldBy(asked).answers).map(({ diagnosis_age, disease }, index): SummaryDiagnosis =>
  ({ id: index + 1, name: disease, diagnosis_age, self_reported: false }))
export function surgeriesTold(asked: Asked): SummaryTreatment[] {
  const { detailed_surgeries = [], other_surgeries = [], surgeries = [] } = historyToldBy(asked).answers ?? {}
  return [
    ...[...surgeries, ...detailed_surgeries].map(({ id, value: date }) =>
      ({ type: [...SURGERIES, ...DETAILED].find((one) => one.id === Number(id))!.display_text, date })),
    ...other_surgeries.map(({ id: type, value: date }) => ({ type, date })),
  ]
}

function allergiesTold({ allergies = [], other_allergies = [], other_reactions = [] }: Partial<MedicalHistoryPayload> = {}): ToldAllergy[] {
  const textOf = (list: ReturnType<typeof option>[], wanted: string | number) => list.find(({ id }) => String(id) === String(wanted))?.display_text ?? ''
  return [
    ...allergies.map(({ id, selected_options }) => ({
      name: textOf([...ALLERGIES.medicines.options, ...ALLERGIES.food.options], id),
      reaction: [
        ...selected_options.map((one) => textOf(REACTIONS, one)),
        ...other_reactions.filter((one) => String(one.id) === String(id)).map(({ value }) => value),
      ].join(', '),
    })),
    ...other_allergies.map(({ id: name, value: reaction }) => ({ name, reaction })),
  ]
}

function questionnaire(asked: Asked): MedicalHistoryQuestionnaire {
  const { answers } = historyToldBy(asked)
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
        current_value: answers?.allergies?.map(({ id, selected_options }) => ({ id, reactions: selected_options })),
      },
    },
    other_reactions: { answer: { current_value: answers?.other_reactions?.map(({ id, value }) => ({ allergy_id: id, reaction_name: value })) } },
    other_allergies: { answer: { current_value: answers?.other_allergies?.map(({ id, value }) => ({ name: id, reactions: value })) } },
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
      const before = allergiesTold(kept.answers)
      kept.answers = { ...kept.answers, ...asked.body as unknown as MedicalHistoryPayload }
      kept.completed = withToday(kept.completed)
      reportAllergies(asked, before, allergiesTold(kept.answers))
    },
  },
}
