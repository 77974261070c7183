import { flushPromises, shallowMount } from '@vue/test-utils'
import moment from 'moment-timezone'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { HealthQuery, HealthSample, NativeShell } from '@/core/native/bridge'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { runController } from '@/core/screens'
import { forgetMember } from '@/core/storage/forgetWithMember'
import '@/services'
import '@/shared/commonUtils/later'
import '@/shared/filters/numbers'
import LineGraph from '@/shared/graphs/line_graph.vue'
import LinePlot from '@/shared/graphs/line_plot.vue'
import { isHealthy } from '@/shared/graphs/series'
import { calls } from '../../../../local_platform/calls'
import { AddDataPointModalCtrl } from '../modals/connected_health/AddDataPointModalCtrl'
import { dataPoint, timeProblems } from '../modals/connected_health/dataPoint'
import type { PointEntry, PointForm } from '../modals/connected_health/dataPoint'
import '../myHealthService'
import './dodirUPIService'
import { monthsSince, uploadAppleHealth } from './uploadAppleHealth'
import type { WellnessDetail, WellnessDeviceEntry, WellnessSummary } from './wellness'
import { formatDate, wellnessCards } from './wellnessCards'
import { inCelsius, outside, shownDetail, written } from './wellnessDetail'
import { WellnessDetailCtrl } from './WellnessDetailCtrl'
import { hasReadings, sourcesOf, WELLNESS_KINDS } from './wellnessKinds'
import { shownReading } from './wellnessReadings'

const NOW = '2024-03-05T20:00:00Z'
beforeEach(() => {
  vi.stubEnv('TZ', 'America/New_York')
  vi.useFakeTimers({ now: new Date(NOW), toFake: ['Date'] })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

test.each<[string, Partial<WellnessSummary>, mayAdd: boolean, object]>([
  ['a value of 0 is one', { heart_rate: 0 }, true, { value: '0' }],
  ['decimals may come as texts', { heart_rate: '72.50' as never }, true, { value: '72.5' }],
  ['a sensor is at its limit', { heart_rate: 'LOW' as never }, true, { value: 'Low', unit: undefined, isOutside: true }],
  ['in touch 59 minutes ago', { last_sync: '2024-03-05T19:01:00' }, true, { text: 'No data for today.' }],
  ['60 minutes ago', { last_sync: '2024-03-05T19:00:00' }, true, { state: 'syncing' }],
  ['long ago, and no source counts', { last_sync: '2024-03-01T19:00:00', primary_source: false }, true, { state: undefined, text: undefined }],
  ['long ago, and nothing came', { last_sync: '2024-03-01T19:00:00', wellness_data_exists: false }, true, { state: 'add' }],
  ['never in touch', { last_sync: 'never' }, true, { state: 'add', note: undefined }],
  ['a reader adds nothing', {}, false, { state: undefined, text: undefined }],
])('a card without a value says why: %s', (_, summary, mayAdd, expected) => {
  const whole = { wellness_type: 6, last_sync: null, primary_source: true, source_member_created_at: null, wellness_data_exists: true, ...summary }
  expect(wellnessCards({ 'Heart-Rate': whole }, mayAdd)).toMatchObject([expected])
})

test.each([
  ['Temperature', { temperature: 98.60000000000001 }, '98.6'], ['Temperature', { temperature: 98.6 }, '98.6'],
  ['Temperature', { temperature: 99 }, '99'], ['Temperature', { temperature: 37 }, '98.6'],
  ['Blood-Pressure', { systolic: '128.00', diastolic: '82.00' }, '128/82'], ['Blood-Pressure', { systolic: 128, diastolic: 'LOW' }, '128/LOW'],
])('the card writes a %s of %o as %s', (name, today, value) => {
  expect(wellnessCards({ [name]: { ...today, wellness_data_exists: true } as unknown as WellnessSummary }, true)).toMatchObject([{ value }])
})

test('the local platform answers for every kind', () => {
  const { health_id } = OV_CONSTANTS.APIUrls.endpoints
  const answered = new Set(calls.map(([, , path]) => path))
  expect(Object.values(WELLNESS_KINDS).map((kind) => `${health_id.base}${kind!.path}/`).filter((path) => !answered.has(path))).toEqual([])
})

test.each([
  ['2024-03-04T20:05:00', 'Yesterday 3:05PM'], ['2024-03-05T13:10:00', 'Today 8:10AM'], ['2024-02-26T14:00:00', 'Feb 26 - 9:00AM'],
])('%s was %s', (utc, text) => { expect(formatDate(utc).replaceAll('\u00A0', ' ')).toBe(text) })

const day = '2024-03-05'
const at = (clock?: string) => clock ? new Date(`2024-01-01T${clock}:00`) : undefined
interface Typed extends Omit<Partial<PointEntry>, 'time' | 'endTime'> { time?: string, endTime?: string }
test.each<[string, PointForm, Typed, object]>([
  ['Celsius goes out as Fahrenheit', 'temperature', { value: 37.5, measure: 'Celsius', time: '09:30' }, { value: 99.5, timestamp: '2024-03-05T14:30:00.000' }],
  ['feet and inches as inches', 'height', { feet: 5, inches: 11, time: '09:30' }, { value: 71 }],
  ['an activity without times', 'activity', { activity: 3, steps: '1,234' }, {
    steps: 1234, start_time: '2024-03-05T00:00:00', end_time: '2024-03-05T00:00:01', hapi_data: '{"timezone_offset_minutes":0}',
  }],
  ['an activity with times', 'activity', { activity: 3, calories: 90, time: '09:00', endTime: '10:00', distance: 2, distanceUnit: 1 }, {
    calories: 90, start_time: '2024-03-05T14:00:00', end_time: '2024-03-05T15:00:00', hapi_data: '{"timezone_offset_minutes":-300}',
    distance: 2, unit: 1,
  }],
  ['an activity of which only the end is known', 'activity', { activity: 3, endTime: '15:00' }, { start_time: '2024-03-05T19:59:59', end_time: '2024-03-05T20:00:00' }],
  ['a distance of 0', 'activity', { activity: 3, distance: 0, distanceUnit: 1 }, { distance: 0, unit: 1 }],
])('what is sent: %s', (_, form, { endTime, time, ...entry }, expected) => {
  expect(dataPoint(form, { date: day, measure: 'Farenheit', isMainSleep: false, ...entry, time: at(time), endTime: at(endTime) })).toMatchObject(expected)
})

test.each([
  ['16:00', undefined, 'Start time can\'t be future time.', ''], ['09:00', '16:00', '', 'End time can\'t be future time'],
  ['09:00', '08:00', '', 'End time can\'t be less than start time'], ['09:00', '10:00', '', ''],
])('at 3 PM, from %s to %s', (time, endTime, start_time, end_time) => {
  expect(timeProblems({ date: day, time: at(time), endTime: at(endTime), measure: 'Farenheit', isMainSleep: false })).toEqual({ start_time, end_time })
})

test.each<[string, Partial<WellnessSummary>, isOpen: boolean]>([
  ['temperature', { temperature: null, wellness_data_exists: true }, true], ['temperature', { temperature: null }, false],
  ['calories', { calories_burned: 0 }, true], ['steps', { steps_today: 0 }, false], ['steps', { steps_today: 9 }, true],
])('%s with %o opens: %s', (view, known, isOpen) => {
  const none = { wellness_type: 1, last_sync: null, primary_source: false, source_member_created_at: null, wellness_data_exists: false }
  expect(hasReadings(view, { ...none, ...known })).toBe(isOpen)
})

test('sources are found however the platform writes their kind', () => {
  const watch = [{ id: 4, source_name: 'Watch' }] as WellnessDeviceEntry[]
  expect([sourcesOf({ 'BMI': [], 'Blood-oxygen': watch }, 'Blood-Oxygen'), sourcesOf({ 'Sleep': watch })]).toEqual([watch, []])
})

test('a link opens its dialog once, and later readings keep the chosen unit', async () => {
  const { dodirUPIService, myHealthService } = Orvia.services
  vi.spyOn(dodirUPIService, 'getDodirUPISources').mockResolvedValue({} as never)
  const read = vi.spyOn(myHealthService, 'getTemperatureDetail').mockResolvedValue({ unit: 'Farenheit', values: [] } as never)
  vi.spyOn(myHealthService, 'getWellnessDevices').mockResolvedValue({})
  const addDataPoint = vi.fn()
  const screen = reactive({
    activeView: 'temperature', mayAdd: true, params: { isOpenAddDataPointModal: 'true' }, addDataPoint, overview: { data: {} },
  })
  const vm = runController(WellnessDetailCtrl, { params: {}, screen }).vm as WellnessDetailCtrl
  await flushPromises()
  vm.toggleTemperatureUnit()
  vm.periods[1]!.action()
  await flushPromises()
  // The overview changes when a device has sent more readings.
  screen.overview.data = {}
  await flushPromises()
  expect([read.mock.calls.length, addDataPoint.mock.calls.length, vm.unit]).toEqual([3, 1, 'Celsius'])
})

test('a connected device that the platform can’t name leaves the others to choose from', async () => {
  const { dodirUPIService, myHealthService } = Orvia.services
  dodirUPIService.dataModel.sources = { connected_sources: [{ id: 1, source: null }, { id: 2, source: { name: 'stride watch' } }] } as never
  vi.spyOn(myHealthService, 'getTemperatureDetail').mockResolvedValue({ unit: 'Farenheit', values: [] } as never)
  vi.spyOn(myHealthService, 'getWellnessDevices').mockResolvedValue({ Temperature: [{ id: 4, source_name: 'stride watch' }] } as never)
  const screen = { activeView: 'temperature', params: {}, overview: { data: {} } }
  const vm = runController(WellnessDetailCtrl, { params: {}, screen }).vm as WellnessDetailCtrl
  await vi.waitFor(() => expect(vm.wellnessSources.data).toMatchObject([{ source_name: 'Stride Watch' }]))
})

test('temperatures go to Celsius and back without drift, whichever the platform sends', () => {
  const answer = (unit: string, value: number, max: number) => ({
    graph: { Temperature: [value, 0, null].map((data) => ({ data, date_timestamp: NOW })) }, unit, avg_value: value,
    highlighted_value: { value, datetime: NOW }, range: { min: 0, max },
  }) as unknown as WellnessDetail
  const detail = shownDetail('temperature', answer('Celsius', 37.22, 37.2))
  expect(detail).toMatchObject({ current: 99, series: [{ data: 99 }], min: null })
  expect(inCelsius(detail)).toMatchObject({ current: 37.22, average: 37.22, max: 37.2, series: [{ data: 37.22 }] })
  expect(outside(detail.current, detail, (value) => written('temperature', value))).toBe('High')
  expect(shownDetail('temperature', answer('Farenheit', 98.61, 99)).current).toBe(98.61)
})

test.each([
  ['a fever, and the range in the other unit', 'temperature', '°C', 38.6, { min: 97, max: 99 }, 'High'],
  ['blood sugar, and the range in the other unit', 'bloodGlucose', 'mmol/L', 5.6, { min: 70, max: 130 }, undefined],
  ['low blood sugar, and the range in mmol/L', 'bloodGlucose', 'mg/dL', 56, { min: 3.9, max: 10 }, 'Low'],
  ['a range that is turned around', 'bloodGlucose', 'mg/dL', 98, { min: 130, max: 70 }, undefined],
])('%s', (_, view, unit, value, range, word) => {
  const detail = shownDetail(view, { graph: {}, unit, range, today_value: value, highlighted_value: { value, datetime: NOW } } as unknown as WellnessDetail)
  expect(outside(detail.current, detail, (one) => written(view, one, false, unit))).toBe(word)
})

test.each([['mmol/L', { min: 3.9, max: 140 }, { min: 3.9, max: 7.8 }], ['mg/dL', { min: 3.9, max: 10 }, { min: 70, max: 180 }]])(
  'blood sugar in %s that reads like an end of its range %o is healthy', (unit, range, ends) => {
    expect(shownDetail('bloodGlucose', { graph: {}, unit, range } as unknown as WellnessDetail)).toMatchObject(ends)
  })

test.each<[string, data: (number | string)[], drawn: [number, string | undefined][]]>([
  ['bloodGlucose', [56, 'LOW (<40)', 'HI', '<39', 'Sensor error'], [[56, undefined], [39, 'Low'], [400, 'High'], [39, '<39']]],
  ['bloodGlucose', [538, 'HI', '<33', 'LO'], [[538, undefined], [539, 'High'], [33, '<33'], [33, 'Low']]],
  ['bloodPressure', ['210/120', 'HIGH'], [[210, undefined], [210, 'High']]],
])('the graph of a %s of %o', (view, data, drawn) => {
  const graph = { Readings: data.map((one) => ({ data: one, date_timestamp: NOW })) }
  expect(shownDetail(view, { graph } as unknown as WellnessDetail).series.map((point) => [Math.round(Number(point.data)), point.text])).toEqual(drawn)
})

test.each([
  ['weight', 'lb', 171, '171'], ['weight', undefined, 171, '171'], ['weight', 'KG', 77.5, '171'], ['height', 'CM', 178, '5\'10"'], ['height', 'mm', 1778, '5\'10"'],
  ['temperature', '°C', 38.5, '101.3'], ['temperature', 'degF', 101.3, '101.3'], ['temperature', undefined, 98.6, '98.6'],
  ['bloodGlucose', 'mmol/L', 5.64, '5.6'], ['bloodGlucose', 'mg/dL', 98.6, '99'],
])('%s in %s: %s shows as %s', (view, unit, value, text) => {
  const answer = { graph: {}, unit, today_value: value, avg_value: value, highlighted_value: { value, datetime: NOW } } as unknown as WellnessDetail
  const { average, current } = shownDetail(view, answer)
  expect([written(view, current, false, unit), written(view, average, true, unit)]).toEqual([text, text])
})

test.each([
  ['bmi', 24.6, { min: 18.5, max: 24.9 }, false, '24.6', true], ['bmi', 25, { min: 18.5, max: 24.9 }, false, '25.0', false],
  ['bloodOxygen', 94.6, { min: 95, max: 100 }, false, '94.6', false], ['temperature', 97.5, { min: 97, max: 99 }, true, '36.4', true],
  ['temperature', 97, { min: 97, max: 99 }, true, '36.1', true], ['temperature', 96.9, { min: 97, max: 99 }, true, '36.1', false],
  ['steps', 8412.4, null, false, '8412.0', false],
])('a year of %s at %d, healthy within %o, in Celsius: %s', (view, data, range, isInCelsius, text, expected) => {
  const read = shownDetail(view, { graph: { Year: [{ data, date_timestamp: NOW }] }, range, unit: 'Farenheit' } as unknown as WellnessDetail)
  const { max, min, series } = isInCelsius ? inCelsius(read) : read
  const graph = shallowMount(LineGraph, { props: { mode: 'YearView', dateSeries: series, rangeMin: min, rangeMax: max } })
  const { band, points: [month] } = graph.getComponent(LinePlot).props('plot')
  expect([month!.text, isHealthy(month!.value, band)]).toEqual([text, expected])
})

test.each<[string, number | string | null, isAverage: boolean, string | undefined]>([
  ['bloodPressure', '118/110', false, undefined], ['bloodPressure', '210/120', false, 'High'], ['bloodPressure', '131.5', false, 'High'],
  ['bloodPressure', 89, false, 'Low'], ['bloodGlucose', 'LO', false, 'Low'], ['bloodGlucose', '>400', false, 'High'], ['bloodPressure', null, false, undefined],
  ['bloodOxygen', 89.6, true, undefined], ['bloodOxygen', 89.4, true, 'Low'], ['bloodOxygen', 89.6, false, 'Low'], ['bloodOxygen', 130.4, true, undefined],
  ['bloodOxygen', 0, false, undefined],
])('of a %s of %s, where 90 to 130 is healthy, an average: %s, members read: %s', (view, value, isAverage, word) => {
  expect(outside(value, { min: 90, max: 130 }, (one) => written(view, one, isAverage))).toBe(word)
})

test.each(['2024-03-05', '2024-03-05T00:00:00', '2024-03-05T00:00:00Z'])('steps belong to the day that the device has noted: %s', (timestamp) => {
  expect(shownReading('steps', { value: 8412, unit: '', timestamp }).date).toBe('5 Mar 2024')
})

test.each<[string, number | string, string, 'Celsius' | 'Farenheit', string]>([
  ['temperature', 98.6, 'F', 'Celsius', '37 Celsius'], ['temperature', 98.60000000000001, 'Farenheit', 'Farenheit', '98.6 Farenheit'],
  ['steps', 8412, '', 'Farenheit', '8412'], ['heartRate', '72.50', 'bpm', 'Farenheit', '72.5 bpm'],
])('among past readings, %s of %s %s in %s is %s', (view, value, unit, shownIn, text) => {
  expect(shownReading(view, { value, unit, timestamp: NOW }, shownIn).value).toBe(text)
})

test.each<[string, number | string | null, isAverage: boolean, string]>([
  ['steps', 8412.4, true, '8,412'], ['height', 1803.4, false, '5\'11"'], ['bloodPressure', '128/82', false, '128/82'], ['sleep', null, true, ''],
])('%s: %s is written as it is read', (view, value, isAverage, text) => { expect(written(view, value, isAverage)).toBe(text) })

test.each([
  ['2024-02-24T20:00:00Z', 1, '2024-02-24'], ['2023-11-30T20:00:00Z', 4, '2024-02-29'], ['2022-03-05T20:00:00Z', 12, '2023-02-05'], ['2024-03-05T20:01:00Z', 0, undefined], [null, 12, '2024-02-05'],
])('since %s there are %i months to read, the newest first', (since, count, newest) => {
  const months = monthsSince(since, moment())
  expect([months.length, months[0]?.[0].format('YYYY-MM-DD'), months[0]?.[1].toISOString()]).toEqual([count, newest, count ? '2024-03-05T20:00:00.000Z' : undefined])
})

const steps = [3_000, 5_000]
const weights = Array.from({ length: 2_500 }, (_, index) => index)
/** An iPhone with many weights, and a platform whose last update moves with each part that arrives. */
function phoneWith(changes: Partial<NonNullable<NativeShell['healthData']>> = {}) {
  const { deviceService, Divurodarez } = Orvia.services
  vi.spyOn(deviceService, 'ready', 'get').mockReturnValue(Promise.resolve({ device: { uuid: 'phone' } }) as never)
  const startDate = '2024-03-05T08:00:00'
  const samples = (values: number[], query: HealthQuery) => Promise.resolve(query.startDate <= new Date(startDate) && new Date(startDate) < query.endDate
    ? values.map((quantity): HealthSample => ({ startDate, quantity })) : [])
  const healthData = {
    checkAuthStatus: () => Promise.resolve('authorized'), requestAuthorization: () => Promise.resolve(),
    querySampleType: vi.fn((query: HealthQuery) => samples(query.sampleType.endsWith('BodyMass') ? weights : [], query)),
    querySampleTypeAggregated: vi.fn((query: HealthQuery) => samples(query.sampleType.endsWith('StepCount') ? steps : [], query)),
    ...changes,
  }
  const parts: Record<string, unknown>[] = []
  const receive = vi.fn((part: Record<string, unknown>) => Promise.resolve(parts.push(part)))
  vi.spyOn(Divurodarez, 'one').mockReturnValue({ inBackground: () => ({
    post: (part?: Record<string, unknown>) => part ? receive(part) : Promise.resolve({ last_updated: `2024-03-01T20:00:0${parts.length}Z` }),
  }) } as never)
  return { healthData, parts, receive, upload: (isWanted = () => true) => uploadAppleHealth(healthData, isWanted) }
}

test('the upload goes in chunks, with the sums of each day in the first, and stops when somebody else signs in or the phone is disconnected', async () => {
  const { appStorage } = Orvia.services
  appStorage.set('auth_token', 'ada')
  const { parts, upload } = phoneWith()
  expect(await upload()).toBe('Finished Sending Data')
  expect(parts.map((part) => [(part.Weight as []).length, part['device-uuid']])).toEqual([[1_000, 'phone'], [1_000, 'phone'], [500, 'phone']])
  expect(parts.map(({ Steps }) => Steps)).toEqual([{ '2024-03-05': { sum: 8_000, counts: 2, max: 5_000, min: 3_000, average: 4_000 } }, undefined, undefined])

  const other = phoneWith({ querySampleType: () => {
    appStorage.set('auth_token', 'ben')
    return Promise.resolve([])
  } })
  expect([await other.upload(), await phoneWith().upload(() => false), other.parts]).toEqual([{}, {}, []])
})

test.each<[string, breakOff: (phone: ReturnType<typeof phoneWith>) => void]>([
  ['the phone is locked', ({ healthData }) => { vi.mocked(healthData.querySampleType).mockRejectedValueOnce(new Error()) }],
  ['the phone is locked while it adds up', ({ healthData }) => {
    vi.mocked(healthData.querySampleTypeAggregated).mockRejectedValueOnce(new Error())
    vi.mocked(healthData.querySampleType).mockResolvedValueOnce([]).mockRejectedValueOnce(new Error())
  }],
  ['the first part fails', ({ receive }) => { receive.mockRejectedValueOnce(new Error()) }],
  ['the second part fails', ({ parts, receive }) => { receive.mockImplementationOnce(async (part) => parts.push(part)).mockRejectedValueOnce(new Error()) }],
  ['the answer to the first part is lost', ({ parts, receive }) => { receive.mockImplementationOnce((part) => Promise.reject(new Error(String(parts.push(part))))) }],
])('when %s, the next upload sends what is missing, and nothing twice', async (_, breakOff) => {
  const phone = phoneWith()
  breakOff(phone)
  expect(await phone.upload()).toBe('Error Sending Data')
  vi.setSystemTime('2024-03-06T20:00:00Z')
  expect(await phone.upload()).toBe('Finished Sending Data')
  expect(phone.parts.flatMap(({ Weight }) => (Weight as HealthSample[]).map(({ quantity }) => quantity))).toEqual(weights)
  expect(phone.parts.filter(({ Steps }) => Object.keys(Steps ?? {}).length)).toHaveLength(1)
})

test('sums that the phone refuses, as there are none, and a part that the platform refuses keep nothing else back', async () => {
  const { healthData, parts, receive, upload } = phoneWith()
  vi.mocked(healthData.querySampleTypeAggregated).mockRejectedValue(new Error())
  receive.mockRejectedValueOnce({ status: 422 })
  await upload()
  expect(parts.map(({ Weight }) => (Weight as HealthSample[]).length)).toEqual([1_000, 500])
})

test('sums that the phone refuses just before it is unlocked go out', async () => {
  const { healthData, parts, upload } = phoneWith()
  vi.mocked(healthData.querySampleTypeAggregated).mockResolvedValueOnce([]).mockRejectedValueOnce(new Error())
  await upload()
  expect(parts[0]!.Steps).toMatchObject({ '2024-03-05': { sum: 8_000 } })
})

test('what was measured while the upload was halted goes out, too', async () => {
  const { healthData, parts, receive, upload } = phoneWith()
  receive.mockImplementationOnce((part) => {
    vi.setSystemTime('2024-03-06T08:00:00Z')
    return Promise.resolve(parts.push(part))
  })
  await upload()
  expect(vi.mocked(healthData.querySampleType).mock.lastCall![0].endDate).toEqual(new Date())
})

test('an upload that the end of a session cuts off leaves the way free for the next one', () => {
  const { Divurodarez, iOSHealthService } = Orvia.services
  vi.spyOn(Divurodarez, 'one').mockReturnValue({ inBackground: () => ({ post: () => new Promise(() => {}) }) } as never)
  void iOSHealthService.startDataSyncAppleHealth()
  expect(iOSHealthService.getSyncStatusAppleHealth()).toBe(true)
  forgetMember('switch')
  expect(iOSHealthService.getSyncStatusAppleHealth()).toBe(false)
})

test.each([
  ['a reading is there', 'weight', { value: 168 }, [], [168], true],
  ['a reading corrects another one', 'weight', { value: 168 }, [186], [186], false],
  ['a blood pressure corrects another one', 'bloodPressure', { systolic: 120, diastolic: 80 }, ['210/80'], ['210/80'], false],
  ['a night is there, in place of what was measured, with the time of its morning', 'sleep', {
    time: new Date('2024-03-05T06:00:00Z'), toFallAsleep: 10, asleep: 420, awake: 0, toWakeUp: 5,
  }, [431], [420], true],
])('after a lost answer, %s', async (_, activeView, entry, before, after, isSaved) => {
  const { myHealthService, throttle } = Orvia.services
  vi.spyOn(throttle, 'countFailedStatus').mockImplementation(() => {})
  const readings = (values: (number | string)[]) => values.map((value) => ({ value, unit: '', timestamp: '2024-03-05T13:15:00' }))
  vi.spyOn(myHealthService, 'addDataPoint').mockRejectedValue(new ApiError(-1, { status: -1, data: {}, config: { url: '', method: 'POST', params: {} } }))
  vi.spyOn(myHealthService, 'getAllData').mockResolvedValueOnce(readings(before)).mockResolvedValue(readings(after))
  const close = vi.fn()
  const vm = runController(AddDataPointModalCtrl, { params: {}, activeView, modalInstance: { close } }).vm as AddDataPointModalCtrl
  Object.assign(vm.entry, { date: '2024-03-05', time: new Date('2024-03-05T13:15:00Z'), ...entry })
  await vm.save()
  expect(close).toHaveBeenCalledTimes(isSaved ? 1 : 0)
})
