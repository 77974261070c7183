/*
 * Checks what `explainChild` returns when no dialog opens: it depends on whether the member is
 * still heading for the same page.
 */
import { expect, test, vi } from 'vitest'
import { setOut } from '@/core/guard/wantedPage'
import { Orvia } from '@/core/orvia'
import '@/services'
import { explainChild } from './explainChild'

test.each([
  ['goes on where it was read before', 'add_kinfold_member', true],
  ['ends for whoever is on the way to another page by then', 'dashboard', false],
])('without its explanation, adding a child %s', async (_, target, goesOn) => {
  setOut('add_kinfold_member', {})
  // Changes the target during the call, after `explainChild` has noted its page, and returns
  // `null` for "no dialog".
  vi.spyOn(Orvia.services.userInteractionService, 'openExplainerModal').mockImplementation(async () => {
    setOut(target, {})
    return null
  })
  expect(await explainChild('minor', 13)).toBe(goesOn)
})
