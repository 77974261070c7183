import { expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { runController } from '@/core/screens'
import '@/services'
import '@/shared/filters/dates'
import '../connected_health/healthIDService'
import '../myHealthService'
import { LabDetailCtrl } from './LabDetailCtrl'
import { labItem } from './labList'
import type { LabListItem } from './labList'
import { LabsCtrl } from './LabsCtrl'

const { KINFOLD_ALL_PERMISSION: ALL, KINFOLD_READ_PERMISSION: READ, SECTIONS_MAP } = OV_CONSTANTS
const lab = { id: 7, name: 'Iron', most_recent_value: 12, reference_low: 0, reference_high: 10, test_results: [{ result_date: '2026-02-01', value: 12 }] }

test.each([
  ['no record at all', null, []],
  ['a record without its other lists, of tests of which one has no name', { test_results: [lab, { ...lab, id: 9, name: null }], lab_data: null, pending_lab_connections_list: ['Southside'] }, ['Iron', '']],
])('%s is no failure, and the link to abnormal results always shows them', async (_, record, names) => {
  const { healthIDService } = Orvia.services
  Orvia.rootScope.kinfoldSectionPermissions = { labs: { read: true, all: true } } as never
  vi.spyOn(healthIDService, 'getLabTestsDetail').mockResolvedValue(record as never)
  const elsewhere = { ...lab, id: 8, name: 'Zinc' }
  vi.spyOn(healthIDService, 'getLabPanels').mockResolvedValue([{ id: 1, name: 'Metals', result_date: '2026-02-01', status: '', lab_data: [elsewhere] }])
  vi.spyOn(healthIDService, 'getLabTestTypeChoices').mockResolvedValue([])
  vi.spyOn(healthIDService, 'getLabListDropDown').mockReturnValue(new Promise(() => {}))
  const { scope, vm } = runController(LabsCtrl, { params: {} })
  const labs = vm as LabsCtrl
  await vi.waitFor(() => expect(labs.records?.data).toBeDefined())
  labs.filters.isAbnormal = false
  labs.showOnlyAbnormalLabs()
  expect(labs.labs.map(({ report }) => report.name)).toEqual(names)
  // These tests are in no panel.
  expect(labs.isPanelView).toBe(!names.length)
  // This member has no right to providers, which connections need.
  expect([labs.mayConnect, labs.isWaiting]).toEqual([false, false])
  scope.stop()
})

test('the graph draws a result beyond what was measured at its limit, and leaves out those without a date or a single number', () => {
  const test_results = [
    { result_date: '2026-02-01', value: 12 }, { result_date: '2026-01-01', value: '<0.04 DETECTED' }, { result_date: null, value: 9 },
    ...['1.2 x 10^6', '5 - 10', '5 to 10', '1 : 40'].map((value) => ({ result_date: '2025-12-01', value })),
  ]
  const { graph } = LabDetailCtrl({
    dynamicSettingsService: { clientFeatures: async () => ({}) },
  } as never, { params: { report: { ...lab, graph_low: 0, graph_high: 20, test_results } } }) as LabDetailCtrl
  expect(graph!.dateSeries).toMatchObject([{ date: '2026-01-01', value: 0.04 }, { date: '2026-02-01', value: 12 }])
})

test.each([
  ['is older', '2025-06-01', [12, 4]], ['lacks the corrected value', '2026-02-01', [4, 12]],
])('the panel view lists a test whose panel %s, and both open with all results', async (_, result_date, values) => {
  const { healthIDService, orviaValues } = Orvia.services
  orviaValues.testResults = []
  const old = { ...lab, most_recent_value: 4, test_results: [{ result_date, value: 4 }] }
  vi.spyOn(healthIDService, 'getLabTestsDetail').mockResolvedValue({ test_results: [lab] } as never)
  vi.spyOn(healthIDService, 'getLabPanels').mockResolvedValue([{ id: 1, name: 'Metals', result_date, status: '', lab_data: [old] }])
  const go = vi.spyOn(router.stateService, 'go').mockReturnValue(undefined as never)
  const { scope, vm } = runController(LabsCtrl, { params: {} })
  const labs = vm as LabsCtrl
  await vi.waitFor(() => expect(labs.records?.data).toBeDefined())
  expect([labs.isPanelView, labs.labs.length]).toEqual([true, 1])
  await labs.labDetail(labs.panels[0]!.labs[0]!, 1)
  expect(go.mock.lastCall![1]).toMatchObject({ report: { test_results: values.map((value) => ({ value })) } })
  scope.stop()
})

test.each([[true, false, 0, 1], [false, false, READ, 0], [false, true, 0, 1], [false, false, ALL, 1]])(
  'results count as seen by their member (%s), or by a helper with complete access (%s) or a grant for all sections (%i)', (isOriginalUser, hasKFCompleteAccess, grant, times) => {
    const markLabsVisited = vi.fn(async () => {})
    vi.spyOn(Orvia.services.kinfoldService, 'isOriginalUser').mockReturnValue(isOriginalUser)
    vi.spyOn(Orvia.services.kinfoldService, 'getPermissions').mockReturnValue({ [SECTIONS_MAP.all]: grant })
    Object.assign(Orvia.rootScope, { hasKFCompleteAccess })
    LabDetailCtrl({
      dynamicSettingsService: { clientFeatures: async () => ({}) }, myHealthService: { markLabsVisited }, orviaValues: { panelResults: [], testResults: [] },
    } as never, { params: { report: { ...lab, test_results: [{ value: 12, visited: false }] } } })
    expect(markLabsVisited).toHaveBeenCalledTimes(times)
  })

test('who opens a test in one unit has not seen it in the other', async () => {
  const inUnit = (unit: string, value: number) => labItem({ ...lab, unit, most_recent_value: value, test_results: [{ result_date: '2026-02-01', value, visited: false }] })
  const testResults = [inUnit('%', 12), inUnit('% of total Hgb', 6.1), inUnit('', 12)]
  vi.spyOn(Orvia.services.kinfoldService, 'isOriginalUser').mockReturnValue(true)
  const open = async ({ report }: LabListItem) => {
    LabDetailCtrl({
      dynamicSettingsService: { clientFeatures: async () => ({}) }, myHealthService: { markLabsVisited: async () => {} },
      orviaValues: { panelResults: [], testResults },
    } as never, { params: { report } })
    await new Promise((done) => setTimeout(done))
    return testResults.map(({ recent }) => recent)
  }
  expect(await open(testResults[0]!)).toEqual([false, true, false])
  expect(await open(testResults[1]!)).toEqual([false, false, false])
})

test('results show though their panels and kinds can\'t be read, which are then asked for alone', async () => {
  const { healthIDService, orviaValues } = Orvia.services
  orviaValues.testResults = []
  const getTests = vi.spyOn(healthIDService, 'getLabTestsDetail').mockReset().mockResolvedValue({ test_results: [lab] } as never)
  vi.spyOn(healthIDService, 'getLabPanels').mockRejectedValueOnce(new Error('lost')).mockResolvedValue([])
  vi.spyOn(healthIDService, 'getLabTestTypeChoices').mockRejectedValueOnce(new Error('lost')).mockResolvedValue([{ id: 1, display_text: 'Blood' }])
  const { scope, vm } = runController(LabsCtrl, { params: {} })
  const labs = vm as LabsCtrl
  await vi.waitFor(() => expect(labs.records?.data).toBeDefined())
  expect([labs.labs.length, !!labs.missing]).toEqual([1, true])
  labs.askForMissing()
  await vi.waitFor(() => expect(labs.records?.data?.testTypes).toHaveLength(1))
  expect([labs.labs.length, !!labs.missing, getTests.mock.calls.length]).toEqual([1, false, 1])
  scope.stop()
})
