import { OV_CONSTANTS } from '@/core/constants'
import { isSameId } from '@/core/isSameId'
import { Orvia } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { isAlike } from '@/core/sending/isAlike'
import { contains } from '@/core/texts/contains'
import { fromUTC } from '@/core/texts/days'
import { numberOf } from '@/core/texts/numberOf'
import { translate } from '@/core/texts/texts'
import type { Choice } from '@/shared/records/choice'
import { isWithin } from '../timeframe/timeframe'
import type { Timeframe } from '../timeframe/timeframe'
import type { LabPanel, LabResult, LabTest, LabTestResult } from './lab'

const { LAB_TREND, ORDER_BY, VIEW_BY } = OV_CONSTANTS

export interface LabListItem {
  id: number
  /** Names the test and its unit. Laboratories may use several units for one test, which then has an item for each. */
  key: string
  /** The test with all of its results, whatever the timeframe. */
  report: LabTest
  /** The latest result. */
  value: string | number | null
  /** Its latest result is out of the healthy range. */
  abnormal: boolean
  /** The member hasn't seen all of its results. */
  recent: boolean
  /** None of its results is a number. */
  isNonNumeric: boolean
  /** The test has no scale to draw a bar on. */
  isReferenceRangeEmpty: boolean
  /** Neither its healthy range nor the laboratory judges the value. */
  isUndetermined: boolean
  trending?: string
  result_date: string
}
export interface LabPanelItem extends Omit<LabPanel, 'lab_data'> { recent: boolean, labs: LabListItem[] }

/** What is known of labs whose results haven't come. */
export interface LabConnectionState {
  pending: boolean
  pendingLabName?: string
  pendingLength: number
  isLabConnected: boolean
  sourceDataReceived: boolean
}

export interface LabFilters extends Timeframe {
  viewBy: string
  orderBy: string
  isNormal: boolean
  isAbnormal: boolean
  testType: Choice[]
  search: string
}
export const unfiltered = (): LabFilters => ({
  viewBy: VIEW_BY.PANELS, orderBy: ORDER_BY.date, isNormal: true, isAbnormal: true, testType: [], search: '',
  startDate: undefined, endDate: undefined,
})

/** Completes the filters from the address. */
export function savedFilters(saved: Partial<LabFilters>): LabFilters {
  const filters = { ...unfiltered(), ...saved }
  return { ...filters, search: String(filters.search), testType: Array.isArray(filters.testType) ? filters.testType : [] }
}

export const labDay = (date?: string | null, format = 'MM/DD/YYYY') => fromUTC(date)?.format(translate(format)) ?? ''

/** Results without a date come last. A corrected result has the time of the one it replaces; of these two, `latest`, the test's latest value, goes first. */
export const newestFirst = (results: LabTestResult[], latest?: LabTest['most_recent_value']) => {
  const isLatest = ({ value }: LabTestResult) => Number(String(value) === String(latest))
  return [...results].sort((one, other) =>
    (other.result_date ?? '').localeCompare(one.result_date ?? '') || isLatest(other) - isLatest(one))
}

/** Goes from newest to oldest: "increasing" means that the latest three values are falling. */
export function labTrend(results: LabTestResult[]): string | undefined {
  if (results.length < 3) return undefined
  const [newest, middle, oldest] = newestFirst(results).map(({ value }) => numberOf(value) ?? NaN) as [number, number, number]
  if (newest < middle && middle < oldest) return 'increasing'
  return newest > middle && middle > oldest ? LAB_TREND.decreasing : undefined
}

/** Whether a test has both ends of its healthy range, and both ends of the graph. */
const hasScale = ({ graph_high, graph_low, reference_high, reference_low }: LabTest) =>
  [graph_high, graph_low, reference_high, reference_low].every((end) => numberOf(end) !== undefined)
  && numberOf(graph_low)! < numberOf(graph_high)!

/** Equal ends without a scale, as in "0 to 0", stand for no range. */
export const lacksRange = (test: LabTest) => numberOf(test.reference_low) === numberOf(test.reference_high) && !hasScale(test)

/** Digits that the laboratory has flagged: "5.8 (H)", "LL 38", "128L", "20-40 High". */
const FLAGGED = /^(?=.*\d)([^\p{L}/]*?)\(?(?:HH?|High|HIGH|LL?|Low|LOW)\)?([^\p{L}/]*)$/u
const withoutFlags = (value: unknown) => String(value ?? '').replace(FLAGGED, '$1 $2').replace(/\*\s*$/, '')

/** The least and the most that a result can mean: [5, 5] for "5", [-Infinity, 5] for "<5". Undefined for words. */
export function measured(value: unknown): [least: number, most: number] | undefined {
  const [, sign, digits] = /^\s*([<>≤≥]?)=?(.*)/.exec(withoutFlags(value))!
  const number = numberOf(digits)
  return number === undefined ? undefined : [/[<≤]/.test(sign!) ? -Infinity : number, /[>≥]/.test(sign!) ? Infinity : number]
}
/**
 * Where a result stands on a graph: "<0.04", "> OR = 60" and "<20 DETECTED" at their limits. "5 - 10" and "1.2 x 10^6"
 * have no place, as their first number isn't the result.
 */
export const placeOf = (value: unknown) =>
  numberOf(/^[<>≤≥=or\s]*([-\d.,]+)(?!\S|\s+([-–+:^*x×]|to\b|million))/i.exec(withoutFlags(value))?.[1])

/**
 * Whether to show a value without judging it. Editions decide this separately for numbers and words. "6.8 critical" counts as
 * a number if it is unhealthy.
 */
export function isNeutral(value: unknown, isHealthy?: boolean): boolean {
  const { abnormal_indicator_non_numberic, abnormal_indicator_numberic } = Orvia.rootScope.CLIENT_CONFIG.feature_config.labs
  const isNumber = measured(value) ?? (isHealthy === false && placeOf(value) !== undefined)
  return (isNumber ? abnormal_indicator_numberic : abnormal_indicator_non_numberic) === 'neutral'
}

const JUDGED: Partial<Record<string, boolean>> = { true: true, false: false }
/**
 * Whether a result is healthy; undefined if nobody can tell. Outside its range it never is, nor with a flag, as the
 * laboratory may go by another range for the member's age. If the range has one end, is in words or has no scale,
 * the laboratory's `is_normal` counts.
 */
export function isHealthyResult({ is_normal, value }: Pick<LabTestResult, 'is_normal' | 'value'>, test: LabTest): boolean | undefined {
  if (FLAGGED.test(String(value))) return false
  const judged = JUDGED[String(is_normal).toLowerCase()]
  const [low, high] = [test.reference_low, test.reference_high].map(numberOf)
  const [least, most] = measured(value) ?? []
  if (least === undefined || most === undefined || lacksRange(test)) return judged
  if (most < (low ?? -Infinity) || least > (high ?? Infinity)) return false
  // A "*" may be a flag or lead to a note, so a range can't call such a result healthy.
  const isInside = (low !== undefined && high !== undefined && least === most && !String(value).includes('*')) || undefined
  return isInside && hasScale(test) ? true : judged ?? isInside
}

export function labItem(report: LabTest): LabListItem {
  const { most_recent_value } = report
  // A test may be listed before its first result has come.
  const test_results = report.test_results ?? []
  const results = newestFirst(test_results, most_recent_value)
  const latest = results[0]
  // The newest result may not have its value yet, so take the newest one that has.
  const judged = results.find(({ value }) => (value ?? '') !== '')
  const isHealthy = isHealthyResult({ is_normal: judged?.is_normal, value: most_recent_value }, report)
  return {
    id: report.id, key: keyOf(report), report: { ...report, name: report.name ?? '', test_results }, value: most_recent_value,
    isNonNumeric: ![most_recent_value, ...test_results.map(({ value }) => value)].some(measured),
    abnormal: isHealthy === false, isUndetermined: isHealthy === undefined,
    recent: test_results.some(({ visited }) => !visited),
    isReferenceRangeEmpty: !hasScale(report),
    trending: labTrend(test_results),
    result_date: latest?.result_date ?? '',
  }
}

/** Two characters look like "µ", which NFKC makes one. */
const keyOf = ({ id, unit }: LabTest) => `${id}-${(unit ?? '').normalize('NFKC').replace(/\s/g, '').toLowerCase()}`

type Dated = Pick<LabTestResult, 'result_date' | 'value'>
export const isSameResult = (one: Dated, other: Dated) =>
  isAlike(one.value, other.value) && isAlike(one.result_date, other.result_date)

/** The results that only the second of two copies has. */
const missingIn = (test: LabTest, copy: LabTest) => (copy.test_results ?? []).filter((one) =>
  !test.test_results?.some((other) => isSameResult(one, other)))

/** Adds to the test the results that only its other copy has. */
function completed(test: LabTest, copy?: LabTest): LabTest {
  const more = copy ? missingIn(test, copy) : []
  return more.length ? { ...test, test_results: [...test.test_results ?? [], ...more] } : test
}

/** Whether a record of the same test has all results of the other one, and its healthy range. */
const hasAllOf = (test: LabTest, other: LabTest) =>
  isSameId(test.id, other.id) && !missingIn(test, other).length && (lacksRange(other) || !lacksRange(test))

/** All tests of the four lists, each once in each of its units, with all of its results. */
export function testsOf(result?: { [List in keyof LabResult]?: LabResult[List] | null } | null): LabTest[] {
  const { additional_results, lab_data, pending_range_results, test_results } = result ?? {}
  const dayOf = (test: LabTest) => newestFirst(test.test_results ?? [])[0]?.result_date ?? ''
  const tests = new Map<string, LabTest>()
  for (const test of [test_results, lab_data, additional_results, pending_range_results].flatMap(recordsOf)) {
    const known = tests.get(keyOf(test))
    tests.set(keyOf(test), known && dayOf(test) <= dayOf(known) ? completed(known, test) : completed(test, known))
  }
  const all = [...tests.values()]
  // Laboratories write one unit as "mcg" or "ug", or leave it out. Of such copies the first one that has it all is listed.
  return all.filter((test, place) => !all.some((other, otherPlace) =>
    other.unit && hasAllOf(other, test) && (!test.unit || otherPlace < place || !hasAllOf(test, other))))
}

export function panelItem({ lab_data, ...panel }: LabPanel): LabPanelItem {
  const labs = (lab_data ?? []).map(labItem)
  return { ...panel, name: panel.name ?? '', result_date: panel.result_date ?? '', labs, recent: labs.some(({ recent }) => recent) }
}

/** How many filters differ from the usual ones. A search doesn't count. */
export function filterCount(filters: LabFilters): number {
  const { endDate, isAbnormal, isNormal, orderBy, startDate, testType, viewBy } = filters
  return [
    !isNormal, !isAbnormal, viewBy !== VIEW_BY.PANELS, orderBy !== ORDER_BY.date, testType.length, startDate, endDate,
  ].filter(Boolean).length
}

/** The test with its latest value in the timeframe, if there is one. */
function itemWithin(item: LabListItem, timeframe: Timeframe): LabListItem | undefined {
  if (!timeframe.startDate && !timeframe.endDate) return item
  const { report } = item
  const test_results = report.test_results.filter(({ result_date }) => isWithin(result_date, timeframe))
  const latest = newestFirst(test_results, report.most_recent_value)[0]
  return latest && { ...labItem({ ...report, test_results, most_recent_value: latest.value }), report }
}

/** What nobody has judged is neither normal nor abnormal, so it only shows with both. */
function passes({ abnormal, id, isUndetermined }: LabListItem, { isAbnormal, isNormal, testType }: LabFilters) {
  return (abnormal ? isAbnormal : isNormal && !(isUndetermined && !isAbnormal))
    && (!testType.length || testType.some((type) => isSameId(type.id, id)))
}

function sorted<Item extends { result_date: string, recent: boolean }>(
  items: Item[], nameOf: (item: Item) => string, orderBy: string, newLabs: boolean,
) {
  const inOrder = items.sort((one, other) => orderBy === ORDER_BY.alphabetical
    ? nameOf(one).toLowerCase().localeCompare(nameOf(other).toLowerCase())
    : other.result_date.localeCompare(one.result_date))
  return newLabs ? inOrder.sort((one, other) => Number(other.recent) - Number(one.recent)) : inOrder
}

export function filteredLabs(labs: LabListItem[], filters: LabFilters, newLabs = false): LabListItem[] {
  const { orderBy, search } = filters
  const found = labs.flatMap((item) => itemWithin(item, filters) ?? [])
    .filter((item) => contains(item.report.name, search) && passes(item, filters))
  return sorted(found, ({ report }) => report.name, orderBy, newLabs)
}

/** A search for a panel's name finds all of its tests, any other only those that match. */
export function filteredPanels(panels: LabPanelItem[], filters: LabFilters, newLabs = false): LabPanelItem[] {
  const { isAbnormal, isNormal, orderBy, search, testType } = filters
  /** Panels without results show, too, unless the filters ask for certain tests. */
  const isWanted = ({ labs, name }: LabPanelItem) =>
    labs.length > 0 || (isNormal && isAbnormal && !testType.length && contains(name, search))
  const found = panels.filter(({ result_date }) => isWithin(result_date, filters)).map((panel) => ({
    ...panel,
    labs: panel.labs.map((item) => itemWithin(item, filters) ?? item).filter((item) =>
      passes(item, filters) && (contains(panel.name, search) || contains(item.report.name, search))),
  }))
  return sorted(found.filter(isWanted), ({ name }) => name, orderBy, newLabs)
}

declare module '@/core/constants/orvia_values' {
  interface OrviaValues {
    testResults: LabListItem[]
    additionalResults: LabListItem[]
    pendingResults: LabListItem[]
    testTypes: Choice[]
    panelResults: LabPanelItem[]
    labConnections: Partial<LabConnectionState>
  }
}
