import { Orvia } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { numberOf } from '@/core/texts/numberOf'
import { toCelsius } from '@/shared/commonUtils/text/toCelsius'
import { inchesIn, unitOf } from '@/shared/filters/units'
import type { LineGraphPoint } from '@/shared/graphs/series'
import type { WellnessDetail } from './wellness'
import { beyondSensor, feetAndInches, writtenText } from './wellnessKinds'

export type Temperature = 'Farenheit' | 'Celsius'
type Value = number | string | null
/** Millimetres in an inch. */
const MILLIMETRES = 25.4

/** What the page of one kind shows of its readings. */
export interface ShownDetail {
  /** There are readings, though maybe none that the graph can draw. */
  hasReadings: boolean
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
  // 0 stands for no value, and a sensor's "LOW" stays as it is.
  const changed = <Given extends Value>(value: Given) => {
    const number = numberOf(value)
    return number === undefined ? value : number ? change(number) : null
  }
  const { average, current, max, min, series } = detail
  return {
    ...detail, current: changed(current), average: changed(average), min: changed(min), max: changed(max),
    series: series.map((point) => ({ ...point, data: change(numberOf(point.data) ?? 0) })),
  }
}

/** Of a blood pressure such as "128/82" the first number counts, of "<40" the limit. */
const firstNumber = (value: unknown) => numberOf(value) ?? beyondSensor(value)?.limit ?? numberOf(String(value).split('/')[0])

/** How many mg/dL of blood sugar are 1 mmol/L. */
const MILLIGRAMS = 18
const milligramsIn = (unit?: string) => decimalsOf(unit) ? MILLIGRAMS : 1
/** The highest blood sugar in mmol/L. Greater numbers are in mg/dL. */
const MOST_MILLIMOLES = 35

/** Where "LOW" and "HIGH" stand on the graph: just beyond the known values, and for glucose not within the usual limits of sensors. */
function limitsOf(view: string, known: (number | null | undefined)[], unit?: string) {
  const sensor = view === 'bloodGlucose' ? [40, 400].map((limit) => limit / milligramsIn(unit)) : []
  const places = [...sensor, ...known.flatMap((value) => value ? [value * 0.999, value * 1.001] : [])].sort((one, other) => one - other)
  return { Low: places[0], High: places.at(-1) }
}
/** The readings as numbers. Leaves out texts other than "LOW" and "HIGH". */
function drawable(view: string, readings: LineGraphPoint[], ends: (number | null)[], unit?: string) {
  const limits = limitsOf(view, [...ends, ...readings.map(({ data }) => firstNumber(data))], unit)
  return readings.flatMap((reading): LineGraphPoint[] => {
    const beyond = beyondSensor(reading.data)
    const data = firstNumber(reading.data) ?? (beyond && limits[beyond.side])
    return data ? [{ ...reading, data, ...beyond && { text: writtenText(String(reading.data)) } }] : []
  })
}

/** The ends of the healthy range, the lower one first. Those of blood sugar are converted to the unit of the readings, and rounded like them. */
function endsOf(view: string, { range, unit }: WellnessDetail): [min: number | null, max: number | null] {
  const [min = null, max = null] = [range?.min, range?.max].map((end) => {
    const number = numberOf(end)
    if (view !== 'bloodGlucose' || !number) return number
    const milligrams = number > MOST_MILLIMOLES ? number : number * MILLIGRAMS
    return Number((milligrams / milligramsIn(unit)).toFixed(decimalsOf(unit)))
  })
  return min && max && min > max ? [max, min] : [min, max]
}

/** Converts weights to pounds, heights to millimetres and temperatures to Fahrenheit. Leaves out readings of 0. */
export function shownDetail(view: string, answer: WellnessDetail): ShownDetail {
  const { avg_value, graph, highlighted_value, today_value, unit } = answer
  const isTemperature = view === 'temperature'
  const readings = recordsOf(Object.values(graph ?? {})[0]).filter(({ data }) => numberOf(data) ?? data)
  const [min, max] = endsOf(view, answer)
  const detail: ShownDetail = {
    hasReadings: readings.length > 0, series: drawable(view, readings, [min, max], unit), min, max,
    // A temperature of 0 stands for none.
    current: isTemperature ? highlighted_value?.value || null : today_value, average: isTemperature ? avg_value || null : avg_value,
    measuredAt: isTemperature ? highlighted_value?.datetime : undefined,
  }
  const { massConversion, toFahrenheit } = Orvia.filters
  const known = unitOf(unit)
  // The healthy range may come in another unit than the readings, so each number tells its own unit.
  if (isTemperature) return convert(detail, (value) => toFahrenheit(value))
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

/** Whether a value is above or below the healthy range. Of a blood pressure, the first number can only warn: 118/110 isn't healthy. */
export function outside(
  value: Value, { max, min }: Pick<ShownDetail, 'min' | 'max'>, write: (value: Value) => Value,
): 'High' | 'Low' | undefined {
  const beyond = beyondSensor(value)
  if (beyond) return beyond.side
  // 0 stands for no reading.
  const number = firstNumber(value) || NaN
  // Members see rounded values: 94.6 reads as 95, where healthy begins.
  const readsLike = (end: number) => write(value) === write(end)
  if (max && number > max && !readsLike(max)) return 'High'
  if (min && number < min && !readsLike(min)) return 'Low'
}
