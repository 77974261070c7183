import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import '@/services'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import '@/shared/commonUtils/later'
import '../claimsFinancialsService'
import type { Claim } from '../claimsFinancialsService'
import { ClaimDetailCtrl } from './ClaimDetailCtrl'

vi.mock('@/core/guard/mayChange', () => ({ mayChange: () => true }))
vi.mock('@/core/noteInAddress', () => ({ noteInAddress: async () => {} }))
vi.mock('@/core/wayBack', async (original) => ({
  ...await original<object>(), readWayBack: () => ({ back: 'health_timeline', params: { claimId: '8' } }),
}))

const never = () => new Promise<never>(() => {})
function open(params = {}, profileService: object = { getProfile: never }) {
  const { claimsFinancialsService, commonUtils } = Orvia.services
  return effectScope().run(() => ClaimDetailCtrl({
    claimsFinancialsService, commonUtils, $featureFlags: { fetchedFeatureFlags: {} }, mixPanelService: { trackEvent() {} },
    dynamicSettingsService: { memberDynamicSettings: never }, profileService, clientConfigService: { isEnabled: async () => false },
  } as never, { params } as never))!
}

test.each([
  ['is shared once', false, 1],
  ['stays shared when another tab has done so', true, 0],
])('a claim %s', async (_, isShared, turns) => {
  const { claimsFinancialsService } = Orvia.services
  vi.spyOn(claimsFinancialsService, 'getClaimsDetail').mockResolvedValue({ results: [{ id: 5, sharing_with_company: isShared } as Claim] })
  const turnOver = vi.spyOn(claimsFinancialsService, 'toggleClaimSharingWithCompany').mockReset().mockResolvedValue(undefined)
  vi.spyOn(window, 'fetch').mockImplementation(never)
  const vm = open()
  const claim = { id: 5, sharing_with_company: false } as Claim
  await vm.toggleSharing(claim)
  expect([turnOver.mock.calls.length, claim.sharing_with_company]).toEqual([turns, true])
})

test('a claim that a filter brings anew while it is being shared shows that it is', async () => {
  const { claimsFinancialsService } = Orvia.services
  vi.spyOn(claimsFinancialsService, 'getClaimsDetail').mockResolvedValue({ results: [] })
  const vm = open()
  vi.spyOn(claimsFinancialsService, 'toggleClaimSharingWithCompany').mockImplementation(async () => {
    vm.claims = { rows: [{ id: 5, sharing_with_company: false }] } as typeof vm.claims
  })
  await vm.toggleSharing({ id: 5, sharing_with_company: false } as Claim)
  expect(vm.claims!.rows[0]!.sharing_with_company).toBe(true)
})

test('a claim that a visit leads to opens, though it is dated later and its id comes as a text', async () => {
  const { claimsFinancialsService } = Orvia.services
  for (const name of ['relatedPatientNameChoices', 'downwardFamilyMemberChoices', 'getClaimTypeChoices'] as const) {
    vi.spyOn(claimsFinancialsService, name).mockResolvedValue([])
  }
  const ask = vi.spyOn(claimsFinancialsService, 'getClaimsDetail').mockReset().mockResolvedValue({ results: [{ id: '9' }] as never })
  const vm = open({ claimIds: '9', date: '2026-01-05' }, { getProfile: async () => ({ id: 1 }), getPayor: () => true })
  await vi.waitFor(() => expect([...vm.opened]).toEqual(['9']))
  expect(ask).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ from_date: undefined, to_date: undefined }))
})

test('claims show where nobody else is on the plan', async () => {
  vi.restoreAllMocks()
  vi.spyOn(window, 'fetch').mockImplementation(async () => new Response('null'))
  const { claimsFinancialsService } = Orvia.services
  expect(await Promise.all([
    claimsFinancialsService.relatedPatientNameChoices(), claimsFinancialsService.downwardFamilyMemberChoices(), claimsFinancialsService.getClaimTypeChoices(),
  ])).toEqual([[], [], []])
})

test.each([
  ['begins at the claim that was opened from there', 8, '5'],
  ['looks for any other, also for one whose document was read', 9, undefined],
])('the timeline %s', async (_, id, medicalHistoryIndex) => {
  vi.spyOn(window, 'fetch').mockImplementation(never)
  const go = vi.spyOn(router.stateService, 'go').mockReset().mockImplementation(() => undefined as never)
  open({ claimIds: ['9'], medicalHistoryIndex: '5' }).openTimeline({ id } as Claim)
  await vi.waitFor(() => expect(go).toHaveBeenCalled())
  expect(go.mock.lastCall![1]).toMatchObject({ claimId: id, medicalHistoryIndex })
})
