/*
 * Checks which insurers and plans stay on offer beside the entries already chosen.
 */
import { expect, test } from 'vitest'
import { payorsFor, plansFor } from './choices'

const choices = [
  { id: 1, insurance_payor: 'Aetna', insurance_plan: 'Gold' },
  { id: 2, insurance_payor: 'Aetna', insurance_plan: 'Silver' },
  { id: 3, insurance_payor: 'Cigna', insurance_plan: 'Open Access' },
]
const [gold, , cigna] = choices

test('an insurer is offered as long as one of its plans is left for the entry', () => {
  const empty = {}
  // Aetna has 2 plans and loses one to `gold`, which leaves 1. Cigna's single plan is taken, which
  // leaves 0.
  expect(payorsFor(empty, [gold!, cigna!, empty], choices)).toEqual(['Aetna'])
  expect(payorsFor(cigna!, [gold!, cigna!], choices)).toEqual(['Aetna', 'Cigna'])
  expect(plansFor({ insurance_payor: 'Aetna' }, [gold!], choices)).toEqual([choices[1]])
})
