import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { runController } from '@/core/screens'
import '@/services'
import '@/shared/filters/dates'
import '../connected_health/healthIDService'
import '../connected_health/iOSHealthService'
import '../myHealthService'
import { HealthTimelineCtrl } from './HealthTimelineCtrl'

vi.mock('@/core/noteInAddress', () => ({ noteInAddress: () => {} }))
vi.stubGlobal('fetch', () => new Promise(() => {}))

test.each([
  ['known', () => Promise.resolve([{ id: 3, display_text: 'Dental' }]), [3]],
  ['not to be had', () => Promise.reject(new Error('out of order')), undefined],
])('the address limits the timeline to days, and to types that members can see and take away: these are %s', async (_, ask, category) => {
  const { healthIDService, iOSHealthService, myHealthService } = Orvia.services
  const read = { read: true, all: true }
  Orvia.rootScope.kinfoldSectionPermissions = { healthTimeline: read, claims: read } as never
  vi.spyOn(iOSHealthService, 'updateAppleHealthData').mockResolvedValue(undefined as never)
  vi.spyOn(healthIDService, 'getMedicalHistoryCategoryChoices').mockImplementation(ask)
  const asked = vi.spyOn(myHealthService, 'getMedicalHistory').mockResolvedValue({ count: 0, medical_history: [] })
  const { scope } = runController(HealthTimelineCtrl, { params: { category: ['3', '99'], from: '2026-12-01' } })
  await vi.waitFor(() => expect(asked.mock.lastCall?.[0]).toMatchObject({ category, from_date: new Date(2026, 11, 1).toISOString().slice(0, 19) }))
  scope.stop()
})

test('the timeline goes on behind a page that is short of an entry', async () => {
  const { iOSHealthService, myHealthService } = Orvia.services
  vi.spyOn(iOSHealthService, 'updateAppleHealthData').mockResolvedValue(undefined as never)
  const page = (length: number, first = 0) => ({ count: 30, medical_history: Array.from({ length }, (_, at) => ({ id: first + at })) as never })
  vi.spyOn(myHealthService, 'getMedicalHistory').mockResolvedValueOnce(page(24)).mockResolvedValueOnce(page(5, 24))
  const { scope, vm } = runController(HealthTimelineCtrl, { params: { category: [] } })
  const { history } = vm as HealthTimelineCtrl
  await vi.waitFor(() => expect(history!.rows).toHaveLength(24))
  await history!.more()
  expect([history!.rows.length, history!.isComplete]).toEqual([29, true])
  scope.stop()
})

test('a member without any history reads so, though the platform has no first page for them', async () => {
  const { iOSHealthService, myHealthService } = Orvia.services
  vi.spyOn(iOSHealthService, 'updateAppleHealthData').mockResolvedValue(undefined as never)
  vi.spyOn(myHealthService, 'getMedicalHistory').mockRejectedValue(new ApiError(404, { data: {}, config: {} } as never))
  const { scope, vm } = runController(HealthTimelineCtrl, { params: { category: [] } })
  const { history } = vm as HealthTimelineCtrl
  await vi.waitFor(() => expect(history!.isLoading).toBe(false))
  expect([history!.error, history!.isComplete]).toEqual([undefined, true])
  scope.stop()
})
