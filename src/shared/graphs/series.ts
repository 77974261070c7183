import type { Moment } from 'moment'
import moment from '@/core/texts/moment'
import { numberOf } from '@/core/texts/numberOf'
import { roundOffNumber } from '../commonUtils/text/roundOffNumber'

/** One reading of a device. 0 means that there was none. */
export interface LineGraphPoint {
  date_timestamp: string
  data: number | string
  /** Stands for the number, such as "Low" of a sensor at its limit. */
  text?: string
}
export interface LabsGraphPoint {
  date: string | Date
  value: number
  unit?: string | null
  written?: string
  /** The laboratory has flagged the result, though it may be in the healthy range. */
  isBad?: boolean
}
export type GraphMode = 'DayView' | 'WeekView' | 'MonthView' | 'YearView'

/** A value at its place on the time axis. */
export interface PlotPoint {
  at: number
  value: number
  /** Both lines of the tooltip. */
  date: string
  text: string
  /** The date for screen readers. */
  dateInWords: string
  /** Unhealthy wherever it stands. */
  isBad?: boolean
}
/** The healthy range. Either bound may be missing. */
export interface Band { min?: number, max?: number }

const MONTH = 'YYYY-MM-01'
export const formatOf = (mode: GraphMode) => mode === 'DayView' ? 'YYYY-MM-DD HH:mm:ss' : 'YYYY-MM-DD'
const IN_WORDS: Record<GraphMode, string> = { DayView: 'LLL', WeekView: 'LL', MonthView: 'LL', YearView: 'MMMM YYYY' }

function plot(date: string, value: number, text: string, mode: GraphMode): PlotPoint {
  const time = moment.utc(date)
  return { at: time.valueOf(), value, date, text, dateInWords: time.format(IN_WORDS[mode]) }
}

function monthly(readings: { taken: Moment, value: number }[], decimals: number): [month: string, mean: number][] {
  const months: Record<string, number[]> = {}
  for (const { taken, value } of readings) (months[taken.format(MONTH)] ??= []).push(value)
  return Object.entries(months).map(([month, values]) =>
    [month, roundOffNumber(values.reduce((sum, value) => sum + value, 0) / values.length, decimals)])
}

/** The readings in order, each at the local time where it was taken. `decimals` are those of monthly means. */
export function devicePoints(
  series: LineGraphPoint[], mode: GraphMode, write = (value: number) => value.toFixed(1), decimals = 0,
): PlotPoint[] {
  const readings = series
    .map(({ data, date_timestamp, text }) => ({ taken: moment.parseZone(date_timestamp), value: numberOf(data) ?? 0, text }))
    // A reading without a valid date has no place on the graph.
    .filter(({ taken, value }) => value && taken.isValid())
    .sort((one, other) => one.taken.valueOf() - other.taken.valueOf())
  const points = mode === 'YearView'
    ? monthly(readings, decimals).filter(([, mean]) => mean).map(([month, mean]) => plot(month, mean, write(mean), mode))
    : readings.map(({ taken, text, value }) => {
      const point = plot(taken.format(formatOf(mode)), value, text ?? write(value), mode)
      // Clocks skip or repeat an hour when they change, so the points of a day stand by elapsed time.
      return mode === 'DayView' ? { ...point, at: taken.valueOf() } : point
    })
  return points.sort((one, other) => one.at - other.at)
}

/** Results have two decimals, unless that would change them: "0.004" and "<0.04" stay as they were written. */
export const labPoints = (series: LabsGraphPoint[]): PlotPoint[] => series.map(({ date, isBad, value, unit, written = String(value) }) => {
  const text = Number(value.toFixed(2)) === numberOf(written) ? value.toFixed(2) : written
  return { ...plot(moment.utc(date).format(formatOf('WeekView')), value, `${text} ${unit ?? ''}`.trim(), 'WeekView'), isBad }
})

export const hasEnd = ({ max, min }: Band) => (max ?? min) !== undefined
/** The bounds themselves are healthy, and one may be missing. Without both, nothing counts as healthy. */
export const isHealthy = (value: number, band: Band) =>
  hasEnd(band) && value >= (band.min ?? -Infinity) && value <= (band.max ?? Infinity)
