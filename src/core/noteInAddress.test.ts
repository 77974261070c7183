/*
 * Runs `noteInAddress` against the real router, counting entries into a screen and reading the
 * browser's address and history.
 */
import { expect, test, vi } from 'vitest'
import { noteInAddress } from './noteInAddress'
import { registerStates, router } from './router'

test('what a screen notes in its own address leaves it alone; a link to another value enters it anew', async () => {
  registerStates([{ name: 'labs', url: '/labs/?search&page' }, { name: 'home', url: '/' }])
  const entered = vi.fn()
  router.transitionService.onSuccess({ entering: 'labs' }, entered)
  await router.stateService.go('labs', { search: 'iron' })
  // Taken once the screen is open, so an equal length later proves that the entry was replaced.
  const before = history.length

  await noteInAddress({ search: 'zinc' })
  expect(entered).toHaveBeenCalledTimes(1)
  expect([location.hash, history.length]).toEqual(['#/labs/?search=zinc', before])
  // The address now says "zinc", so "iron" is a change. Were `search` still dynamic, the screen
  // wouldn't be entered again.
  await router.stateService.go('labs', { search: 'iron' })
  expect(entered).toHaveBeenCalledTimes(2)
})

test('what is noted on the way out holds nobody back', async () => {
  const leaving = router.stateService.go('home')
  void noteInAddress({ search: 'gold' })
  await leaving
  expect(location.hash).toBe('#/')
})
