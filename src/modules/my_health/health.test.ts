import { flushPromises } from '@vue/test-utils'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { configurePlatformClient } from '@/core/rest/platformClient'
import { refusalsOf } from '@/core/rest/refusals'
import { forgetMember } from '@/core/storage/forgetWithMember'
import '@/services'
import './clinicalSummaryService'
import './healthDataService'
import './medical_documents/medicalDocsService'
import './myHealthService'
import type { SummaryAllergy, SummaryDiagnosis, SummaryVital } from './clinical_summary/clinicalSummary'

configurePlatformClient()
const { $featureFlags, appStorage, clinicalSummaryService, Divurodarez, kinfoldService, medicalDocsService, myHealthService } = Orvia.services
const asked = vi.fn<(path: string) => unknown>()
vi.stubGlobal('fetch', async (address: string) => {
  const { pathname, search } = new URL(address)
  return new Response(JSON.stringify(await asked(pathname + search)), { status: 200 })
})
const healthData = Orvia.services['HealthData/HealthDataService']
const health = vi.spyOn(healthData, 'getHealthSummary')
const useNewer = (isOn: boolean) =>
  vi.spyOn($featureFlags, 'fetchedFeatureFlags', 'get').mockReturnValue({ useFHIRHealthData: isOn })

beforeEach(() => {
  vi.clearAllMocks()
  Divurodarez.emptyHttpCache()
  appStorage.set('auth_token', 'ada')
  useNewer(false)
})

test('what the newer service refuses fails like a refusal of the platform, with its reason', async () => {
  asked.mockReturnValue({ errors: [{ message: 'Latex is already reported.' }] })
  const refused = await healthData.addAllergyIntolerance({} as never).catch((error: unknown) => error)
  expect(refusalsOf(refused)).toEqual({ '': 'Latex is already reported.' })
})

describe('the health summary', () => {
  const [allergy, vital, diagnosis] = [{}, {}, {}] as [SummaryAllergy, SummaryVital, SummaryDiagnosis]
  const own = { summary: { allergies: [allergy], vitals: [vital] }, use_care_need_old_flow: true }

  test('is read whether or not it comes in a second envelope', async () => {
    asked.mockReturnValueOnce(own).mockReturnValueOnce({ data: own })
    expect(await clinicalSummaryService.getClinicalSummaryOverview()).toEqual(own)
    expect(await clinicalSummaryService.getClinicalSummaryOverview()).toEqual(own)
    expect(health).not.toHaveBeenCalled()
  })

  test('takes from the newer service what that knows, though it be an empty list, and fails with either of the two', async () => {
    useNewer(true)
    const medications = { active_medications: [{}], historical_medications: [{}] }
    asked.mockReturnValue({ ...own, summary: { ...own.summary, medications } })
    health.mockResolvedValueOnce({ data: { summary: {
      allergies: [], diagnosis: [diagnosis], vitals: null, medications: { active_medications: null, historical_medications: [] },
    } as never } })
    expect(await clinicalSummaryService.getClinicalSummaryOverview()).toEqual({ ...own, summary: {
      allergies: [], vitals: [vital], diagnosis: [diagnosis], medications: { active_medications: [{}], historical_medications: [] },
    } })
    health.mockRejectedValueOnce({ status: 503 })
    await expect(clinicalSummaryService.getClinicalSummaryOverview()).rejects.toEqual({ status: 503 })
  })

  test.each([
    ['hidden, for who may see it', true, { all: true }, true],
    ['hidden, for who may not', true, { all: false }, false],
    ['hidden, before the rights are there', true, undefined, null],
    ['shown', false, { all: true }, false],
    ['undecided', null, { all: true }, null],
  ])('sensitive data: %s', (_, isHidden, restrictedSection, flag) => {
    vi.spyOn(kinfoldService, 'getKinfoldSectionPermissions').mockReturnValue({ restrictedSection } as never)
    clinicalSummaryService.setSensitiveDataHiddenBannerFlag(isHidden)
    expect(clinicalSummaryService.getSensitiveDataHiddenBannerFlag()).toBe(flag)
  })
})

test('the same page of the medical history is asked for once', async () => {
  asked.mockReturnValue({ count: 0, medical_history: [] })
  for (const page of [1, 1, 2]) await myHealthService.getMedicalHistory({ page, category: [3, 4] })
  expect(asked.mock.calls.flat()).toEqual([1, 2].map((page) =>
    `/v1.1/api/member/medical-history/new/?page=${page}&category=3&category=4`))
})

test('members without any records get empty lists', async () => {
  asked.mockReturnValue(null)
  expect(await Promise.all([medicalDocsService.getMedicalDocsOverview(), myHealthService.searchHLD()])).toEqual([[], []])
  asked.mockReturnValue({ count: 0, medical_history: null })
  expect(await myHealthService.getMedicalHistory()).toEqual({ count: 0, medical_history: [] })
  asked.mockReturnValue({ summary: null })
  expect(await clinicalSummaryService.getClinicalSummaryOverview()).toEqual({ summary: {} })
})

test('the next member sees no devices of the last one, not even those that come late', async () => {
  asked.mockReturnValue({ source_count: 2 })
  await myHealthService.getHealthDetails({ timezone_offset: '-06:00' })
  expect(myHealthService.dataModel.fitnessInfo).toEqual({ source_count: 2 })

  let answer!: (devices: object) => void
  asked.mockReturnValue(new Promise((resolve) => { answer = resolve }))
  void myHealthService.getWellnessDevices()
  forgetMember('switch')
  appStorage.set('auth_token', 'ben')
  answer({ Sleep: [] })
  await flushPromises()
  expect(Object.values(myHealthService.dataModel).filter(Boolean)).toEqual([])
})
