import { expect, test, vi } from 'vitest'
import type { Services } from '@/core/orvia'
import { registerStates, router } from '@/core/router'
import { OnboardingFactory } from './onboardingFactory'

registerStates([{ name: 'dashboard', url: '/dashboard/' }, { name: 'labs', url: '/labs/' }])

test('the dashboard goes on after the welcome video, but fetches nobody back who has left', async () => {
  let seen = () => {}
  const getInviteeList = vi.fn(() => Promise.resolve())
  const factory = new OnboardingFactory({
    commonUtils: { asyncModal: () => Promise.resolve() }, loginFactory: { getInviteeList },
    profileService: { completeDemo: () => new Promise<void>((answer) => { seen = answer }) },
  } as unknown as Services)
  for (const next of ['dashboard', 'labs']) {
    await router.stateService.go('dashboard')
    const shown = factory.openDemoModal('dashboard')
    await router.stateService.go(next)
    seen()
    await shown
  }
  expect(getInviteeList).toHaveBeenCalledOnce()
})
