import { endlessList } from '@/core/loading/endlessList'
import { Orvia } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import moment from '@/core/texts/moment'
import { numberOf } from '@/core/texts/numberOf'
import { translate } from '@/core/texts/texts'
import { toCelsius } from '@/shared/commonUtils/text/toCelsius'
import { toFarenheit } from '@/shared/commonUtils/text/toFarenheit'
import { isCelsius } from '@/shared/filters/units'
import type { WellnessReading } from './wellness'
import type { Temperature } from './wellnessDetail'
import { WELLNESS_KINDS, writtenText } from './wellnessKinds'

/** All readings of one kind, the latest first. Leaves out values of 0, and converts temperatures to Fahrenheit. */
export async function allReadings(view: string) {
  const readings = recordsOf(await Orvia.services.myHealthService.getAllData(WELLNESS_KINDS[view]!.path))
  const newestFirst = readings.filter(({ value }) => value).sort((one, other) => String(other.timestamp).localeCompare(String(one.timestamp)))
  return newestFirst.map((reading): WellnessReading => {
    const number = numberOf(reading.value)
    return view === 'temperature' && number !== undefined && isCelsius(number, reading.unit)
      ? { ...reading, value: toFarenheit(number), unit: 'Farenheit' } : reading
  })
}

const DRAWN = 100
/** Some devices send thousands of readings, so rows are added while the member scrolls. */
export function readingList(view: string) {
  let all: WellnessReading[] | undefined
  return endlessList(async (page) => {
    all ??= await allReadings(view)
    return { results: all.slice((page - 1) * DRAWN, page * DRAWN), next: all.length > page * DRAWN }
  })
}

function valueOf(view: string, { unit, value }: WellnessReading, isInCelsius: boolean) {
  const number = numberOf(value)
  if (view === 'height' && number) return Orvia.filters.toFeetInch(number, unit)
  if (view === 'temperature' && isInCelsius && number) return `${toCelsius(number)} ${translate('Celsius')}`
  // Round the number: values that the platform has converted may come as 98.60000000000001.
  const text = number?.toLocaleString('en-US', { maximumFractionDigits: 2, useGrouping: false }) ?? writtenText(String(value))
  return unit && /\d/.test(text) ? `${text} ${translate(unit)}` : text
}

/** Steps and calories count for a day in the device's time zone. Other readings show their local time. */
export function shownReading(view: string, reading: WellnessReading, unit: Temperature = 'Farenheit') {
  const { timestamp } = reading
  const isOfDay = ['steps', 'calories'].includes(view)
  const at = isOfDay ? moment.parseZone(timestamp) : moment.utc(timestamp).local()
  return { value: valueOf(view, reading, unit === 'Celsius'), date: at.format('D MMM YYYY'), time: isOfDay ? '' : at.format('hh:mm A') }
}
