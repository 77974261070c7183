import { Orvia } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { toCelsius } from '@/shared/commonUtils/text/toCelsius'
import { toFarenheit } from '@/shared/commonUtils/text/toFarenheit'
import type { LineGraphPoint } from '@/shared/graphs/series'
import type { WellnessDetail } from './wellness'
import { feetAndInches } from './wellnessKinds'

export type Temperature = 'Farenheit' | 'Celsius'
type Value = number | string | null

/** What the page of one kind shows of its readings. */
export interface ShownDetail {
  series: LineGraphPoint[]
  /** Today's, or the latest temperature. */
  current: Value
  /** Of the latest temperature. */
  measuredAt?: string
  average: Value
  min: number | null
  max: number | null
}

const convert = (detail: ShownDetail, change: (value: number) => number): ShownDetail => {
  // 0 and nothing mean that there is none.
  const changed = <T extends Value>(value: T) => value ? change(Number(value)) : null
  const { average, current, max, min, series } = detail
  return {
    ...detail, current: changed(current), average: changed(average), min: changed(min), max: changed(max),
    series: series.map((point) => ({ ...point, data: change(point.data) })),
  }
}

/** Weights in pounds and temperatures in Fahrenheit, whatever the answer has. Readings of 0 are none. */
export function shownDetail(view: string, answer: WellnessDetail): ShownDetail {
  const { avg_value, graph, highlighted_value, range, today_value, unit } = answer
  const isTemperature = view === 'temperature'
  const detail: ShownDetail = {
    series: recordsOf(Object.values(graph ?? {})[0]).filter(({ data }) => data),
    // No temperature is 0.
    current: isTemperature ? highlighted_value?.value || null : today_value, average: isTemperature ? avg_value || null : avg_value,
    measuredAt: isTemperature ? highlighted_value?.datetime : undefined, min: range?.min ?? null, max: range?.max ?? null,
  }
  if (isTemperature && unit === 'Celsius') return convert(detail, toFarenheit)
  if (view === 'weight' && unit !== 'lbs') return convert(detail, (value) => Orvia.filters.massConversion(value, 'lbs', unit))
  return detail
}
export const inCelsius = (detail: ShownDetail) => convert(detail, toCelsius)

const whole = (value: number) => Math.round(value).toLocaleString('en-US')
const exact = (value: number) => value.toLocaleString('en-US', { maximumFractionDigits: 2 })
/** How today's value and the average are written, where the first isn't exact and the second a whole number. */
const WRITTEN: Partial<Record<string, [current: (value: number) => string, average: (value: number) => string]>> = {
  height: [feetAndInches, feetAndInches], weight: [whole, whole], bloodGlucose: [whole, whole],
  bloodPressure: [exact, exact], temperature: [exact, exact],
}

/** Values such as "128/82" come as texts and stay as they are. */
export function written(view: string, value: Value, isAverage = false) {
  if (value === null || value === '' || Number.isNaN(Number(value))) return value ?? ''
  const [current, average] = WRITTEN[view] ?? [exact, whole]
  return (isAverage ? average : current)(Number(value))
}

/** For the graph, which writes all others by itself. */
export const formatLabel = (view: string) => view === 'height' ? feetAndInches : undefined

/** The word for a value that isn't healthy. A pair such as 118/110 has none: half of it would speak for the whole. */
export function outside(value: Value, { max, min }: Pick<ShownDetail, 'min' | 'max'>): 'High' | 'Low' | undefined {
  const number = Number(value ?? NaN)
  if (max && number > max) return 'High'
  if (min && number < min) return 'Low'
}
