import { expect, test } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import * as forms from '.'
import type { MedicalHistoryQuestionnaire } from '.'

const choice = (id: number, display_text: string) => ({ id, display_text })
const { OTHER_REACTION_ID } = OV_CONSTANTS

/** Everything that the questionnaire can hold, once. */
const questionnaire: MedicalHistoryQuestionnaire = {
  diseases: {
    answer: {
      options: {
        heart: { display_name: 'Heart', options: [{ ...choice(1, 'Arrhythmia'), choices: [] }, choice(2, 'Heart attack')] },
        blood: { display_name: 'blood', options: [choice(3, 'Anemia')] },
      },
      dependent_field_options: [choice(4, '30 to 39'), choice(5, '40 to 49')],
      current_value: [{ id: 1, value: 4 }, { id: 2, value: 5 }, { id: 99, value: 5 }],
    },
  },
  other_diseases: {
    answer: { current_value: [{ category: 'heart', id: 'Murmur', value: 4 }, { category: 'other', id: 'Gout', value: 5 }] },
  },
  detailed_diseases_category: {
    answer: {
      dependent_field_type: { 2: [choice(21, 'Mild'), choice(22, 'Severe')], 3: [choice(31, 'Iron')] },
      current_value: [{ id: 2, diagnosis_options: [22, 23] }],
    },
  },
  surgeries: { answer: { options: [choice(6, 'Knee')], current_value: [{ id: 6, value: '2019-12-01' }] } },
  detailed_surgeries: {
    answer: {
      options: [choice(7, 'Fracture')], dependent_field_type: { 7: { value: 'date', which_bone: 'text' } },
      current_value: [{ id: 7, value: '2021-03-01', detail_description: 'which_bone', detail: 'Wrist' }],
    },
  },
  detailed_surgeries_category: { answer: { dependent_field_type: { 6: [choice(61, 'Left')] } } },
  other_surgeries: { answer: { current_value: [{ id: 'Tonsils', value: '1992-12-01' }] } },
  allergies: {
    answer: {
      options: { food: { display_name: 'Food', options: [choice(8, 'Peanuts'), choice(9, 'Milk')] } },
      dependent_field_options: [choice(81, 'Rash'), choice(OTHER_REACTION_ID, 'Other')],
      current_value: [{ id: 8, reactions: [81] }, { id: 9, reactions: [] }],
    },
  },
  other_reactions: { answer: { current_value: [{ allergy_id: 8, reaction_name: 'Cough' }] } },
  other_allergies: { answer: { current_value: [{ name: 'Dust', reactions: 'Sneezing' }] } },
}

function build(asked = questionnaire) {
  forms.createDiseaseFieldsMap(asked.diseases)
  forms.createDependentFieldsMap(asked.diseases.answer.dependent_field_options)
  const flag = () => ({ selected: false })
  const [otherDiseases, hasOtherDiseases] = forms.getOtherDiseaseFieldsCurrentValues(asked.other_diseases)
  const [otherSurgeries, hasOtherSurgeries] = forms.getOtherSurgeryFieldsCurrentValues(asked.other_surgeries, flag())
  const [otherAllergies, hasOtherAllergies] = forms.getOtherAllergyFieldsCurrentValues(asked.other_allergies, flag())
  const allergies = forms.getAllergyFieldsCurrentValues(
    asked.allergies, forms.fetchAllergyIds(asked.allergies.answer.current_value), asked.other_reactions.answer.current_value)
  return {
    conditions: forms.getDiseaseFieldsCurrentValues(asked.diseases, asked.other_diseases),
    diseaseKinds: forms.getDiseaseSubcategories(asked.detailed_diseases_category),
    otherDiseases, hasOtherDiseases,
    surgeries: forms.getSurgeryFieldsCurrentValues(asked.surgeries, asked.detailed_surgeries),
    surgeryDetails: forms.createDetailedSurgeryMapping(asked.detailed_surgeries.answer.dependent_field_type),
    surgeryKinds: forms.getSurgerySubcategories(asked.detailed_surgeries_category), otherSurgeries, hasOtherSurgeries,
    allergies, reactions: forms.createAllergyReactionMapping(asked.allergies.answer, allergies), otherAllergies, hasOtherAllergies,
  }
}

const asTexts = (_: string, value: unknown) => (typeof value === 'number' ? String(value) : value)
/** The same record with ids as texts in its answers. Options keep numbers. */
const inTexts = JSON.parse(JSON.stringify(questionnaire), (key, value: unknown) =>
  key === 'current_value' ? JSON.parse(JSON.stringify(value), asTexts) as unknown : value) as MedicalHistoryQuestionnaire

test.each([['numbers', questionnaire], ['texts', inTexts]])('what the member has answered, its ids as %s, goes back as it was, and the record itself stays as it is', (_, asked) => {
  const before = structuredClone(asked)
  const form = build(asked)
  const unlisted = asked.detailed_diseases_category.answer.current_value![0]!.diagnosis_options![1]
  expect({
    ...forms.getDiseasesPayload(form.conditions, form.diseaseKinds, form.otherDiseases, form.hasOtherDiseases),
    ...forms.getSurgeryPayload(form.surgeries, form.surgeryDetails, form.surgeryKinds),
    other_surgeries: forms.getOtherSurgeryPayload(form.otherSurgeries, form.hasOtherSurgeries),
    ...forms.getAllergyPayload(form.allergies, form.reactions),
    other_allergies: forms.getOtherAllergyPayload(form.otherAllergies, form.hasOtherAllergies),
  }).toEqual({
    diseases: [{ id: 1, value: 4 }, { id: 2, value: 5 }],
    other_diseases: [{ category: 'heart', id: 'Murmur', value: 4 }, { category: 'other', id: 'Gout', value: 5 }],
    detailed_diseases_category: [{ id: 2, selected_options: [22, unlisted] }],
    surgeries: [{ id: 6, value: '2019-12-01' }],
    detailed_surgeries: [{ id: 7, value: '2021-03-01', which_bone: 'Wrist' }],
    detailed_surgeries_category: [{ id: 6, selected_options: [] }],
    other_surgeries: [{ id: 'Tonsils', value: '1992-12-01' }],
    allergies: [{ id: 8, selected_options: [81] }, { id: 9, selected_options: [] }], other_reactions: [{ id: 8, value: 'Cough' }],
    other_allergies: [{ id: 'Dust', value: 'Sneezing' }],
  })
  expect(asked).toEqual(before)
  expect(form.otherDiseases[0]!.id).toBe(2)
})

test('members read their answers in words', () => {
  expect(forms.getAnswers(build())).toEqual({
    diseases: [
      { medicalCondition: 'Heart', disease: 'Arrhythmia', onsetAge: '30 to 39', type: '' },
      { medicalCondition: 'Heart', disease: 'Heart attack', onsetAge: '40 to 49', type: ' - Severe - Other (23)' },
      { medicalCondition: 'Heart', disease: 'Other - Murmur', onsetAge: '30 to 39', type: '' },
      { medicalCondition: 'Other', disease: 'Gout', onsetAge: '40 to 49' },
    ],
    surgeries: [
      { surgery: 'Fracture', onsetAge: '03-2021', detail: 'Wrist' }, { surgery: 'Knee', onsetAge: '12-2019', type: '' },
      { surgery: 'Tonsils', onsetAge: '1992-12-01' },
    ],
    allergies: [
      { Type: 'Food', Allergy: 'Peanuts', Reaction: 'Cough' }, { Type: 'Food', Allergy: 'Peanuts', Reaction: 'Rash' },
      { Type: 'Food', Allergy: 'Milk', Reaction: '' },
      { Type: 'Other', Allergy: 'Dust', Reaction: 'Sneezing' },
    ],
  })
})

test('a member without any answers has empty rows to fill', () => {
  const { conditions, diseaseKinds } = build({
    ...questionnaire, diseases: { answer: { ...questionnaire.diseases.answer, current_value: [] } }, other_diseases: { answer: {} },
  })
  expect(conditions.Heart).toMatchObject({ selected: false, currentValues: [{ id: 1, model: {} }] })
  expect(forms.getAnswers({ conditions, surgeries: {} }).diseases).toEqual([])
  expect(forms.getDiseasesPayload(conditions, diseaseKinds).detailed_diseases_category).toEqual([])
  expect(forms.getMedicalCondition(questionnaire.diseases)).toEqual(['blood', 'Heart'])
  expect([1, 2].map(forms.getFurtherChoiceOfDisease)).toEqual([false, 'text'])

  const rows = forms.getTeladocDiseaseFieldsCurrentValues([])
  forms.addModelToObject(rows, { id: 1, model: { id: 1, value: 4 } })
  expect(forms.getTeladocDiseasesPayload(rows)).toEqual({ diseases: [{ id: 1, value: 4 }] })
  expect(forms.getTeladocDiseaseAnswers(rows)).toEqual({ diseases: [{ disease: 'Arrhythmia', onsetAge: '30 to 39' }] })
})
