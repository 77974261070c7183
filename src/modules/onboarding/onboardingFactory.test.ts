/*
 * Checks what follows the welcome video, depending on where the member is by then and whether the
 * video could load. The router is real, while the services and the screen files are stubs. A call
 * of `getInviteeList` shows that the dashboard went on.
 */
import { expect, test, vi } from 'vitest'
import type { Services } from '@/core/orvia'
import { registerStates, router } from '@/core/router'
import { provideFiles } from '@/core/screens'
import { OnboardingFactory } from './onboardingFactory'

registerStates([{ name: 'dashboard', url: '/dashboard/' }, { name: 'labs', url: '/labs/' }])

function factoryWith(completeDemo: () => Promise<void>) {
  const getInviteeList = vi.fn(() => Promise.resolve())
  const factory = new OnboardingFactory({
    commonUtils: { asyncModal: () => Promise.resolve() }, loginFactory: { getInviteeList }, profileService: { completeDemo },
  } as unknown as Services)
  return { factory, getInviteeList }
}

test('the dashboard goes on after the welcome video, but fetches nobody back who has left', async () => {
  provideFiles({ template: () => async () => ({ default: {} }), controller: () => async () => ({}) })
  // Replaced by the function that answers `completeDemo`, so the test decides when the request
  // ends.
  let seen = () => {}
  const completeDemo = vi.fn(() => new Promise<void>((answer) => { seen = answer }))
  const { factory, getInviteeList } = factoryWith(completeDemo)
  // In the first round the member stays on the dashboard, in the second they leave for another
  // page.
  for (const next of ['dashboard', 'labs']) {
    await router.stateService.go('dashboard')
    // Without this, the second round would find the first round's call and not wait for its own.
    completeDemo.mockClear()
    const shown = factory.openDemoModal('dashboard')
    await vi.waitFor(() => expect(completeDemo).toHaveBeenCalled())
    // The member moves while `completeDemo` is still unanswered.
    await router.stateService.go(next)
    seen()
    await shown
  }
  // One call for two rounds: the one in which the member stayed.
  expect(getInviteeList).toHaveBeenCalledOnce()
})

test('a video whose files do not arrive does not count as seen', async () => {
  provideFiles({ template: () => () => Promise.reject(new Error('offline')), controller: () => async () => ({}) })
  const completeDemo = vi.fn(() => Promise.resolve())
  const { factory, getInviteeList } = factoryWith(completeDemo)
  await router.stateService.go('dashboard')
  await factory.openDemoModal('dashboard')
  // Nothing is marked as seen, yet the dashboard still goes on.
  expect([completeDemo.mock.calls, getInviteeList.mock.calls.length]).toEqual([[], 1])
})
