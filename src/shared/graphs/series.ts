import moment from '@/core/texts/moment'

/** One reading of a device. 0 means that there was none. */
export interface LineGraphPoint { date_timestamp: string, data: number }
/** One result of a laboratory. */
export interface LabsGraphPoint { date: string | Date, value: number, unit?: string | null }
export type GraphMode = 'DayView' | 'WeekView' | 'MonthView' | 'YearView'

/** A value at its place on the time axis. */
export interface PlotPoint {
  at: number
  value: number
  /** The two lines of its balloon. */
  date: string
  text: string
}
/** The healthy stretch. A bound may be missing. */
export interface Band { min?: number, max?: number }

type Reading = [date: string, value: number]

const MONTH = 'YYYY-MM-01'
export const formatOf = (mode: GraphMode) => mode === 'DayView' ? 'YYYY-MM-DD HH:mm:ss' : 'YYYY-MM-DD'

const plot = (date: string, value: number, text: string): PlotPoint =>
  ({ at: moment.utc(date).valueOf(), value, date, text })

const isTaken = ([, value]: Reading) => !!value

/** The mean of each month, as a whole number. */
function monthly(readings: Reading[]): Reading[] {
  const months: Record<string, number[]> = {}
  for (const [month, value] of readings) (months[month] ??= []).push(value)
  return Object.entries(months).map(([month, values]) =>
    [month, Math.round(values.reduce((sum, value) => sum + value, 0) / values.length)])
}

/** The readings in order, each at the time that the clock showed where it was taken. */
export function devicePoints(
  series: LineGraphPoint[], mode: GraphMode, write = (value: number) => value.toFixed(1),
): PlotPoint[] {
  const isYear = mode === 'YearView'
  const readings = series
    .map(({ date_timestamp, data }): Reading =>
      [moment.parseZone(date_timestamp).format(isYear ? MONTH : formatOf(mode)), Number(data)])
  return (isYear ? monthly(readings.filter(isTaken)) : readings).filter(isTaken)
    .map(([date, value]) => plot(date, value, write(value)))
    // Without a date it has no place.
    .filter(({ at }) => !Number.isNaN(at))
    .sort((one, other) => one.at - other.at)
}

export const labPoints = (series: LabsGraphPoint[]): PlotPoint[] => series.map(({ date, value, unit }) =>
  plot(moment.utc(date).format(formatOf('WeekView')), value, `${value.toFixed(2)} ${unit ?? ''}`.trim()))

/** Both ends belong to the healthy stretch. Without an upper one nothing is known to be healthy. */
export const isHealthy = (value: number, { min = -Infinity, max = -Infinity }: Band) => value >= min && value <= max
