/*
 * Runs the allergy form's controller without a page, over stubbed service methods, and checks what
 * ends up in the form, in the success toast and in the update request. The stubs must be in place
 * before `runController`, because the controller starts to load as soon as it is created. Tests
 * that pass an `allergyId` edit an allergy and first wait with `flushPromises` until the answers
 * have filled the form. The test without an id adds one and fills the form by hand.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { runController } from '@/core/screens'
import '@/services'
import '@/modules/my_health/healthDataService'
import './allergiesService'
import { AddEditAllergyCtrl } from './AddEditAllergyCtrl'

const { REACTION_OTHER_ID } = OV_CONSTANTS
const { allergiesService, commonUtils, throttle } = Orvia.services
/**
 * Stands for a request whose answer never arrived, so it stays open whether the allergy was saved.
 */
const cut = new ApiError(-1, { status: -1, data: {}, config: { url: '', method: 'POST', params: {} } })

test.each([
  ['has it with its severity', 'Severe', [], 1],
  ['writes it with other letters', 'SEVERE', [], 1],
  ['has it with another severity', 'Mild', [], 0],
  ['had it before', 'Severe', [1], 0],
])('an allergy whose answer got lost counts as saved only when it is new in the list, which %s', async (_, severity, before, times) => {
  vi.spyOn(throttle, 'countFailedStatus').mockImplementation(() => {})
  // The choices fail to load as well. Saving a new allergy works without them, as it reads just
  // the form that is filled in below.
  vi.spyOn(allergiesService, 'getAllergyAddChoices').mockRejectedValue(cut)
  vi.spyOn(allergiesService, 'addAllergy').mockRejectedValue(cut)
  const listOf = (ids: number[]) => ({ allergies: ids.map((id) => ({ id, allergy: { name: 'Latex' }, severity })) }) as never
  // The first call answers with the list from before the attempt, later calls with one that has
  // allergy 1. If `before` is [1] already, nothing is new, so no success may be told.
  vi.spyOn(allergiesService, 'getAllergies').mockResolvedValueOnce(listOf(before)).mockResolvedValue(listOf([1]))
  const told = commonUtils.showSuccessToast = vi.fn()
  const { scope, vm } = runController(AddEditAllergyCtrl, { params: {} })
  const { form, saveData } = vm as AddEditAllergyCtrl
  Object.assign(form, { allergy: { id: 9, name: 'Latex' }, severity: { id: 50, display_text: 'Severe' } })
  await saveData()
  expect(told).toHaveBeenCalledTimes(times)
  scope.stop()
})

// The severity is 'Mild' on the server. Filling the form again from the second answer would
// replace the 'Severe' that was chosen while that answer was on its way.
test('what is chosen while the allergy is read anew stays', async () => {
  const severities = ['Mild', 'Severe'].map((display_text, id) => ({ id, display_text }))
  vi.spyOn(allergiesService, 'getAllergyAddChoices').mockResolvedValue({
    allergy_name_choices: [], severity_choices: severities, status_choices: [], reaction_choices: [], treatment_choices: [],
  })
  vi.spyOn(allergiesService, 'getAllergyDetail').mockResolvedValue({ allergy: { name: 'Latex' }, severity: 'Mild' })
  const { scope, vm } = runController(AddEditAllergyCtrl, { params: { allergyId: 1 } })
  const { check, form } = vm as AddEditAllergyCtrl
  await flushPromises()
  // Makes the controller read the allergy again, as when the member returns to the tab. The choice
  // below is made before that answer is handled.
  document.dispatchEvent(new Event('visibilitychange'))
  form.severity = severities[1]
  // No fields are rendered here, so a joined field with `dirty: true` makes the form count as
  // changed. The controller checks this when the answer arrives and then drops the answer.
  check.join({ name: 'severity', errors: [], valid: true, touched: false, dirty: true, refusal: '', element: () => null })
  await flushPromises()
  expect(form.severity).toEqual(severities[1])
  scope.stop()
})

test('an allergy keeps its reaction and treatment, though their ids come as texts', async () => {
  const choices = [{ id: 3, display_text: 'Rash' }]
  vi.spyOn(allergiesService, 'getAllergyAddChoices').mockResolvedValue({
    allergy_name_choices: [], severity_choices: [], status_choices: [], reaction_choices: choices, treatment_choices: choices,
  })
  // The reaction's id is the text '3', the treatment's the number 3. Both must find the choice
  // with id 3, or the form would open with an empty reaction.
  vi.spyOn(allergiesService, 'getAllergyDetail').mockResolvedValue({ allergy: { name: 'Latex' }, reactions: '3' as never, treatment: 3 })
  const { scope, vm } = runController(AddEditAllergyCtrl, { params: { allergyId: 1 } })
  await flushPromises()
  expect((vm as AddEditAllergyCtrl).form).toMatchObject({ reactions: choices[0], treatment: choices[0] })
  scope.stop()
})

test('what was told in one\'s own words stays when something else is changed, also by somebody else meanwhile', async () => {
  const choices = [{ id: 3, display_text: 'Cream' }, { id: REACTION_OTHER_ID, display_text: 'Other' }]
  vi.spyOn(allergiesService, 'getAllergyAddChoices').mockResolvedValue({
    allergy_name_choices: [{ id: 9, name: 'Latex', is_other_allergy: false }], severity_choices: [{ id: 10, display_text: 'Severe' }],
    status_choices: [], reaction_choices: choices, treatment_choices: choices,
  })
  // 'Deadly' is not among the severities on offer, and the detail has neither reaction nor
  // treatment. The form has to take these from the list entry.
  vi.spyOn(allergiesService, 'getAllergyDetail').mockResolvedValue({ allergy: { name: 'Latex' }, severity: 'Deadly' })
  const told = (reactions: string) => ({ allergies: [{ id: 1, severity: 'Deadly', severity_id: 70, reactions, treatment: 'Cream' }] }) as never
  // The `Once` answer comes first although it is set last: the form opens with 'Throat swells',
  // and the read before saving finds the longer text that somebody else has entered.
  vi.spyOn(allergiesService, 'getAllergies').mockResolvedValue(told('Throat swells, cannot breathe')).mockResolvedValueOnce(told('Throat swells'))
  const update = vi.spyOn(allergiesService, 'updateAllergy').mockResolvedValue(undefined)
  const { scope, vm } = runController(AddEditAllergyCtrl, { params: { allergyId: 1 } })
  await flushPromises()
  const { choices: { data }, form, saveData } = vm as AddEditAllergyCtrl
  // The reaction matches no choice, so it becomes the own text. The two severities are 'Severe'
  // from the choices and 'Deadly', which is kept.
  expect([form.otherReaction, data!.severity_choices.length]).toEqual(['Throat swells', 2])
  await saveData()
  // Nothing was changed in this form, so the newer reaction text wins over the one it opened with.
  // Treatment 3 was found by its word 'Cream', and severity 70 comes from the list entry.
  expect(update).toHaveBeenCalledExactlyOnceWith(1, expect.objectContaining({
    severity: 70, reactions: REACTION_OTHER_ID, other_reaction: 'Throat swells, cannot breathe', treatment: 3,
  }))
  scope.stop()
})

test.each([
  ['is no longer on offer', { allergy: { name: 'Latex' } }], ['was never given', { allergy: null, name: 'Latex' }],
])('an allergy whose kind %s can still be changed', async (_, detail) => {
  // The single kind on offer is "Other", so 'Latex' matches nothing. In both cases the form falls
  // back to this kind and keeps 'Latex' as the member's own name, which leaves the kind open to
  // change.
  const own = { id: 9, name: 'Other', is_other_allergy: true }
  vi.spyOn(allergiesService, 'getAllergyAddChoices').mockResolvedValue({
    allergy_name_choices: [own], severity_choices: [], status_choices: [], reaction_choices: [], treatment_choices: [],
  })
  vi.spyOn(allergiesService, 'getAllergyDetail').mockResolvedValue(detail)
  const { scope, vm } = runController(AddEditAllergyCtrl, { params: { allergyId: 1 } })
  await flushPromises()
  expect(vm).toMatchObject({ isKindFixed: false, form: { allergy: own, name: 'Latex' } })
  scope.stop()
})
