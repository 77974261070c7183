import moment from '@/core/texts/moment'
import { numberOf } from '@/core/texts/numberOf'
import { roundOffNumber } from '../commonUtils/text/roundOffNumber'

/** One reading of a device. 0 means that there was none. */
export interface LineGraphPoint { date_timestamp: string, data: number }
export interface LabsGraphPoint { date: string | Date, value: number, unit?: string | null }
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
}
/** The healthy range. Either bound may be missing. */
export interface Band { min?: number, max?: number }

type Reading = [date: string, value: number]

const MONTH = 'YYYY-MM-01'
export const formatOf = (mode: GraphMode) => mode === 'DayView' ? 'YYYY-MM-DD HH:mm:ss' : 'YYYY-MM-DD'
const IN_WORDS: Record<GraphMode, string> = { DayView: 'LLL', WeekView: 'LL', MonthView: 'LL', YearView: 'MMMM YYYY' }

function plot(date: string, value: number, text: string, mode: GraphMode): PlotPoint {
  const time = moment.utc(date)
  return { at: time.valueOf(), value, date, text, dateInWords: time.format(IN_WORDS[mode]) }
}

const isTaken = ([, value]: Reading) => !!value

function monthly(readings: Reading[], decimals: number): Reading[] {
  const months: Record<string, number[]> = {}
  for (const [month, value] of readings) (months[month] ??= []).push(value)
  return Object.entries(months).map(([month, values]) =>
    [month, roundOffNumber(values.reduce((sum, value) => sum + value, 0) / values.length, decimals)])
}

/** The readings in order, each at the local time where it was taken. `decimals` are those of monthly means. */
export function devicePoints(
  series: LineGraphPoint[], mode: GraphMode, write = (value: number) => value.toFixed(1), decimals = 0,
): PlotPoint[] {
  const isYear = mode === 'YearView'
  const readings = series
    .map(({ date_timestamp, data }): Reading =>
      [moment.parseZone(date_timestamp).format(isYear ? MONTH : formatOf(mode)), numberOf(data) ?? 0])
  return (isYear ? monthly(readings.filter(isTaken), decimals) : readings).filter(isTaken)
    .map(([date, value]) => plot(date, value, write(value), mode))
    // A reading without a valid date has no place on the graph.
    .filter(({ at }) => !Number.isNaN(at))
    .sort((one, other) => one.at - other.at)
}

export const labPoints = (series: LabsGraphPoint[]): PlotPoint[] => series.map(({ date, value, unit }) =>
  plot(moment.utc(date).format(formatOf('WeekView')), value, `${value.toFixed(2)} ${unit ?? ''}`.trim(), 'WeekView'))

export const hasEnd = ({ max, min }: Band) => (max ?? min) !== undefined
/** The bounds themselves are healthy, and one may be missing. Without both, nothing counts as healthy. */
export const isHealthy = (value: number, band: Band) =>
  hasEnd(band) && value >= (band.min ?? -Infinity) && value <= (band.max ?? Infinity)
