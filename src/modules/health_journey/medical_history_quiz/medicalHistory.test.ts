import { expect, test } from 'vitest'
import type { MedicalHistoryPayload, MedicalHistoryQuestionnaire } from '../quiz_forms'
import { hasAllergy, medicalHistoryOf, overRecord, payloadOf, withNewest } from './medicalHistory'
import type { MedicalHistory } from './medicalHistory'

test('whoever is new here has told nothing, whatever the platform leaves empty', () => {
  const question = (answer = {}) => ({ answer: { current_value: null, dependent_field_options: null, dependent_field_type: null, ...answer } })
  const category = (id: number, display_text: string) => ({
    options: { one: { display_name: 'One', options: [{ id, display_text }] }, two: { display_name: 'Two', options: null } },
  })
  const told = {
    diseases: question(category(1, 'Gout')), other_diseases: question(), detailed_diseases_category: question(),
    surgeries: question({ options: null }), detailed_surgeries: question({ options: null, dependent_field_type: { 7: { value: null, which_bone: null }, 8: null } }), detailed_surgeries_category: question(), other_surgeries: question(),
    allergies: question(category(2, 'Milk')), other_reactions: question(), other_allergies: null, validation_rules: null, completed_medical_quiz: null,
  } as unknown as MedicalHistoryQuestionnaire
  const history = medicalHistoryOf(told)
  expect(history).toMatchObject({ isKnown: false, hadSurgery: undefined, hasAllergies: undefined, surgeryDetails: { 7: 'which_bone' } })
  expect(Object.values(payloadOf(history)).flat()).toEqual([])
  // The dialog doesn't ask for allergies, so it sends none and removes none.
  expect(payloadOf(history)).not.toHaveProperty('allergies')
  // An allergy without reactions to tick is complete.
  const [type] = Object.values(history.allergies)
  type!.selected = type!.allergies[0]!.selected = true
  expect(hasAllergy(history)).toBe(true)
  // Allergies on record preselect "Yes", even for new members.
  const allergies = question({ ...category(2, 'Milk'), current_value: [{ id: 2, reactions: [] }] })
  expect(medicalHistoryOf({ ...told, allergies } as unknown as MedicalHistoryQuestionnaire).hasAllergies).toBe(true)
})

test('what the lists no longer offer, and a second surgery of one kind, are sent as they came', () => {
  const list = (...ids: number[]) => ids.map((id) => ({ id, display_text: `${id}` }))
  const group = { one: { display_name: 'One', options: list(1) } }
  const told = {
    diseases: { answer: { options: group, current_value: [{ id: 9, value: 4 }] } },
    other_diseases: { answer: { current_value: [{ category: 'gone', id: 'Ague', value: 4 }] } },
    surgeries: { answer: { options: list(2), current_value: [{ id: 2, value: '2009-08-14' }, { id: 2, value: '2012-05-01' }, { id: 9, value: '1999-01-09' }] } },
    allergies: { answer: { options: group, dependent_field_options: list(3), current_value: [{ id: 1, reactions: [3, 9] }, { id: 9, reactions: [3] }] } },
    other_reactions: { answer: { current_value: [{ allergy_id: 9, reaction_name: 'Cough' }] } },
  } as unknown as MedicalHistoryQuestionnaire
  const history = medicalHistoryOf(told)
  expect(payloadOf(history)).toMatchObject({
    diseases: [{ id: 9, value: 4 }], other_diseases: [{ category: 'gone', id: 'Ague', value: 4 }],
    surgeries: [{ id: 2, value: '2009-08-14' }, { id: 2, value: '2012-05-01' }, { id: 9, value: '1999-01-09' }],
    allergies: [{ id: 1, selected_options: [3, 9] }, { id: 9, selected_options: [3] }], other_reactions: [{ id: 9, value: 'Cough' }],
  })
  // Another month begins with its first day, and a "No" leaves nothing.
  Object.assign(history.surgeries[2]!.model, { month: 9 })
  expect(payloadOf(history).surgeries[0]).toEqual({ id: 2, value: '2009-09-01' })
  expect(payloadOf({ ...history, hadSurgery: false }).surgeries).toEqual([])
})

test('an allergy that was told elsewhere stays, and one that is taken out here goes with all that is known of it', async () => {
  const allergies = (...ids: number[]) => ({
    allergies: ids.map((id) => ({ id, selected_options: [] })), other_reactions: ids.map((id) => ({ id, value: 'Rash' })),
  }) as unknown as MedicalHistoryPayload
  expect(await withNewest([allergies(1, 2)], allergies(2), async () => allergies(1, 2, 3))).toEqual(allergies(2, 3))
  // Lists that the form doesn't ask for aren't sent.
  expect(await withNewest([{} as never], { surgeries: [] } as never, async () => allergies(1))).toEqual({ surgeries: [] })
})

test('begun answers show what was told elsewhere, and are still compared with their own beginning where something was changed', () => {
  const history = (hadSurgery: boolean, ...names: string[]) =>
    ({ hadSurgery, otherAllergies: names.map((name, id) => ({ id, model: { name } })) }) as unknown as MedicalHistory
  expect(overRecord(history(false, 'Wasps', 'Milk'), { before: [history(true, 'Wasps')], history: history(true, 'Wasps', 'Latex') }))
    .toEqual({ before: [history(false, 'Wasps')], history: history(false, 'Wasps', 'Latex') })
})
