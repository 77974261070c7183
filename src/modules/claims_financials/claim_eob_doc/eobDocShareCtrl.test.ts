/*
 * Checks how a claim is named in a share request: only bare digits without the flag become numeric
 * ids.
 */
import { expect, it } from 'vitest'
import { claimOf } from './eobDocShareCtrl'

it.each([
  ['5120', false, 5120, null],
  ['5120', true, '5120', true],
  ['CLM-88', false, 'CLM-88', true],
])('sends %s, known as a number of its own: %s', (claimID, isClaimNumber, claim, is_claim_number) => {
  expect(claimOf({ claimID, isClaimNumber })).toEqual({ claim, is_claim_number })
})
