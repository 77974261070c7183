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
/** Millimetres in an inch. */
const MILLIMETRES = 25.4

/** What the page of one kind shows of its readings. */
export interface ShownDetail {
  series: LineGraphPoint[]
  /** Today's value; of temperatures the latest. */
  current: Value
  /** Time of the latest temperature. */
  measuredAt?: string
  average: Value
  min: number | null
  max: number | null
}

const convert = (detail: ShownDetail, change: (value: number) => number): ShownDetail => {
  // 0 stands for no value.
  const changed = (value: Value) => value ? change(numberOf(value) ?? NaN) : null
  const { average, current, max, min, series } = detail
  return {
    ...detail, current: changed(current), average: changed(average), min: changed(min), max: changed(max),
    series: series.map((point) => ({ ...point, data: change(numberOf(point.data) ?? 0) })),
  }
}

/** Converts weights to pounds, heights to millimetres and temperatures to Fahrenheit. Leaves out readings of 0. */
export function shownDetail(view: string, answer: WellnessDetail): ShownDetail {
  const { avg_value, graph, highlighted_value, range, today_value, unit } = answer
  const isTemperature = view === 'temperature'
  const detail: ShownDetail = {
    series: recordsOf(Object.values(graph ?? {})[0]).filter(({ data }) => data),
    // A temperature of 0 stands for none.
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
/** Formats of today's value and of the average, for kinds that differ from `[exact, whole]`. */
const WRITTEN: Partial<Record<string, [current: (value: number) => string, average: (value: number) => string]>> = {
  height: [feetAndInches, feetAndInches], weight: [whole, whole], bloodGlucose: [whole, whole],
  bloodPressure: [exact, exact], bmi: [exact, exact], temperature: [exact, exact],
}

/** Blood sugar in mmol/L is about 4 to 7, so it needs a decimal. */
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

/** Only heights need other labels than the graph's own. */
export const formatLabel = (view: string) => view === 'height' ? feetAndInches : undefined

/** Whether a value is above or below the healthy range. Pairs such as 118/110 aren't judged. */
export function outside(
  value: Value, { max, min }: Pick<ShownDetail, 'min' | 'max'>, write: (value: Value) => Value,
): 'High' | 'Low' | undefined {
  const number = numberOf(value) ?? NaN
  // Members see rounded values: 94.6 reads as 95, where healthy begins.
  const readsLike = (end: number) => write(value) === write(end)
  if (max && number > max && !readsLike(max)) return 'High'
  if (min && number < min && !readsLike(min)) return 'Low'
}
