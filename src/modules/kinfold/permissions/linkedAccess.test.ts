/*
 * Runs `showPermissionDependencyModal` with a mocked dialog service that records each question and
 * answers it from a prepared list. The tests then compare the result, the questions and the
 * grants, which the function changes in place.
 */
import { expect, test } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/core/constants/orvia_values'
import type { InfoModalContent } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import { EDIT, VIEW } from './grants'
import type { Grants } from './grants'
import { showPermissionDependencyModal } from './linkedAccess'

const [LABS, PROVIDERS, VITALS, VISITS] = [14, 19, 13, 30]
const asked: string[] = []
let answers: boolean[] = []
Orvia.service('kinfoldService', () => ({ getKinfoldTerm: async () => 'Circle' }) as never)
Orvia.service('modalService', () => ({
  open({ resolve }: { resolve: InfoModalContent }) {
    asked.push(`${resolve.heading}: ${resolve.paragraphs}`)
    // An empty list refuses as well, since `shift` then gives undefined. The rejection carries an
    // Error and not the reason of the No button, so it counts as closing without an answer; the
    // tests therefore look at `accepted` alone.
    return { result: answers.shift() ? Promise.resolve() : Promise.reject(new Error('No')) }
  },
}) as never)

const needs = (...ids: [id: number, permission: number, display_text: string][]) =>
  ids.map(([id, permission, display_text]) => ({ id, permission, display_text }))
const vitals = { id: VITALS, display_text: 'Vitals', dependency: { [VIEW]: needs([LABS, VIEW, 'Labs']) } }
/**
 * Viewing needs Labs alone. Editing needs three sections, and editing Providers is what brings up
 * the second question.
 */
const visits = {
  id: VISITS, display_text: 'Visits', sub_categories: [vitals],
  dependency: { [VIEW]: needs([LABS, VIEW, 'Labs']), [EDIT]: needs([LABS, VIEW, 'Labs'], [PROVIDERS, EDIT, 'Providers'], [2, VIEW, 'Claims']) },
}

// In the last case the first yes shares Labs, Providers and Claims. The no to the second question
// then restores all three: Providers falls back from EDIT to VIEW, the other two to nothing, and
// Visits is switched off.
test.each<[string, Grants, boolean[], asked: string[], accepted: boolean, after: Grants]>([
  ['nothing is asked where the needed one is shared already', { [VISITS]: VIEW, [LABS]: EDIT }, [], [], true, { [VISITS]: VIEW, [LABS]: EDIT }],
  ['whoever agrees shares it', { [VISITS]: VIEW }, [true], ['access to Labs.'], true, { [VISITS]: VIEW, [LABS]: VIEW }],
  ['whoever refuses keeps both', { [VISITS]: VIEW }, [false], ['access to Labs.'], false, {}],
  ['a right that reaches further is asked for by itself, and what stood there before comes back', { [VISITS]: EDIT, [PROVIDERS]: VIEW },
    [true, false], ['access to Labs, Providers and Claims.', 'Do you want to proceed?'], false, { [PROVIDERS]: VIEW }],
])('%s', async (_, selected, given, questions, accepted, after) => {
  asked.length = 0
  // Copied, because the mocked service empties the list as it answers.
  answers = [...given]
  expect(await showPermissionDependencyModal(selected, visits)).toMatchObject({ accepted })
  expect(asked).toEqual(questions.map((text) => expect.stringContaining(text)))
  // `toEqual` treats an undefined entry like a missing one, so `{}` also matches grants that were
  // switched off.
  expect(selected).toEqual(after)
})

test('one that several need is given as far as the most demanding of them needs it', async () => {
  const selected: Grants = { [VISITS]: VIEW }
  answers = [true]
  // Visits needs Labs for viewing and Vitals needs it for editing. The one question covers both,
  // and Labs gets EDIT.
  await showPermissionDependencyModal(selected, visits, [{ ...vitals, dependency: { [VIEW]: needs([LABS, EDIT, 'Labs']) } }])
  expect(selected).toEqual({ [VISITS]: VIEW, [VITALS]: VIEW, [LABS]: EDIT })
})

test('parts take the permission along, and keep it unless they need more themselves', async () => {
  const plain = { id: 4, display_text: 'Allergies' }
  const selected: Grants = { [VISITS]: VIEW }
  answers = [false]
  // Vitals needs Labs, so the refusal switches it off together with Visits. Allergies needs
  // nothing and keeps VIEW.
  await showPermissionDependencyModal(selected, { ...visits, dependency: {} }, [plain, vitals])
  expect(selected).toEqual({ 4: VIEW })
})
