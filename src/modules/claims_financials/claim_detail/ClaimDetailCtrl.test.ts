import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import '@/services'
import { Orvia } from '@/core/orvia'
import '@/shared/commonUtils/later'
import '../claimsFinancialsService'
import type { Claim } from '../claimsFinancialsService'
import { ClaimDetailCtrl } from './ClaimDetailCtrl'

vi.mock('@/core/guard/mayChange', () => ({ mayChange: () => true }))

test.each([
  ['is shared once', false, 1],
  ['stays shared when another tab has done so', true, 0],
])('a claim %s', async (_, isShared, turns) => {
  const { claimsFinancialsService, commonUtils } = Orvia.services
  vi.spyOn(claimsFinancialsService, 'getClaimsDetail').mockResolvedValue({ results: [{ id: 5, sharing_with_company: isShared } as Claim] })
  const turnOver = vi.spyOn(claimsFinancialsService, 'toggleClaimSharingWithCompany').mockReset().mockResolvedValue(undefined)
  const never = () => new Promise<never>(() => {})
  vi.spyOn(window, 'fetch').mockImplementation(never)
  const vm = effectScope().run(() => ClaimDetailCtrl({
    claimsFinancialsService, commonUtils, $featureFlags: { fetchedFeatureFlags: {} }, mixPanelService: { trackEvent() {} },
    dynamicSettingsService: { memberDynamicSettings: never }, profileService: { getProfile: never },
  } as never, { params: {} } as never))!
  const claim = { id: 5, sharing_with_company: false } as Claim
  await vm.toggleSharing(claim)
  expect([turnOver.mock.calls.length, claim.sharing_with_company]).toEqual([turns, true])
})
