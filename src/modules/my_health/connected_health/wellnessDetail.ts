import { Orvia } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { numberOf } from '@/core/texts/numberOf'
import { toCelsius } from '@/shared/commonUtils/text/toCelsius'
import { inchesIn, unitOf } from '@/shared/filters/units'
import type { LineGraphPoint } from '@/shared/graphs/series'
import type { WellnessDetail } from './wellness'
import { feetAndInches } from './wellnessKinds'

export type Temperature = 'Farenheit' | 'Celsius'
type Value = number | string | null
/** In an inch. */
const MILLIMETRES = 25.4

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
  const changed = (value: Value) => value ? change(numberOf(value) ?? NaN) : null
  const { average, current, max, min, series } = detail
  return {
    ...detail, current: changed(current), average: changed(average), min: changed(min), max: changed(max),
    series: series.map((point) => ({ ...point, data: change(numberOf(point.data) ?? 0) })),
  }
}

/** Weights in pounds, heights in millimetres and temperatures in Fahrenheit, whatever the answer has. Readings of 0 are none. */
export function shownDetail(view: string, answer: WellnessDetail): ShownDetail {
  const { avg_value, graph, highlighted_value, range, today_value, unit } = answer
  const isTemperature = view === 'temperature'
  const detail: ShownDetail = {
    series: recordsOf(Object.values(graph ?? {})[0]).filter(({ data }) => data),
    // No temperature is 0.
    current: isTemperature ? highlighted_value?.value || null : today_value, average: isTemperature ? avg_value || null : avg_value,
    measuredAt: isTemperature ? highlighted_value?.datetime : undefined, min: range?.min ?? null, max: range?.max ?? null,
  }
  const { massConversion, toFahrenheit } = Orvia.filters
  const known = unitOf(unit)
  if (isTemperature && known !== 'Farenheit') return convert(detail, (value) => toFahrenheit(value, unit))
  if (view === 'weight' && known && known !== 'lbs') return convert(detail, (value) => massConversion(value, 'lbs', unit))
  if (view === 'height' && known !== 'mm') return convert(detail, (value) => inchesIn(value, unit) * MILLIMETRES)
  return detail
}
export const inCelsius = (detail: ShownDetail) => convert(detail, toCelsius)

const whole = (value: number) => Math.round(value).toLocaleString('en-US')
const exact = (value: number) => value.toLocaleString('en-US', { maximumFractionDigits: 2 })
/** How today's value and the average are written, where the first isn't exact and the second a whole number. */
const WRITTEN: Partial<Record<string, [current: (value: number) => string, average: (value: number) => string]>> = {
  height: [feetAndInches, feetAndInches], weight: [whole, whole], bloodGlucose: [whole, whole],
  bloodPressure: [exact, exact], bmi: [exact, exact], temperature: [exact, exact],
}

/** Blood sugar between 4 and 7, where a tenth tells much. */
export const decimalsOf = (unit?: string) => /mmol/i.test(unit ?? '') ? 1 : 0

/** Values such as "128/82" come as texts and stay as they are. */
export function written(view: string, value: Value, isAverage = false, unit?: string) {
  const number = numberOf(value)
  if (number === undefined) return value ?? ''
  const decimals = decimalsOf(unit)
  if (decimals) return number.toFixed(decimals)
  const [current, average] = WRITTEN[view] ?? [exact, whole]
  return (isAverage ? average : current)(number)
}

/** For the graph, which writes all others by itself. */
export const formatLabel = (view: string) => view === 'height' ? feetAndInches : undefined

/** The word for a value that isn't healthy. A pair such as 118/110 has none: half of it would speak for the whole. */
export function outside(
  value: Value, { max, min }: Pick<ShownDetail, 'min' | 'max'>, write: (value: Value) => Value,
): 'High' | 'Low' | undefined {
  const number = numberOf(value) ?? NaN
  // Members see rounded values: 94.6 reads as 95, where healthy begins.
  const readsLike = (end: number) => write(value) === write(end)
  if (max && number > max && !readsLike(max)) return 'High'
  if (min && number < min && !readsLike(min)) return 'Low'
}
