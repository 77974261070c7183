/*
 * Plays the health data of a member: connected sources, the readings they would have sent, and
 * readings entered by hand. `wellnessOf` holds the state of one member, which nearly everything
 * else reads or changes. Measured values are never stored; `measured` computes them from the day,
 * for the periods in which a source was connected, and `readingsOf` merges them with the entered
 * ones. Summaries and graphs are built on that, in the time zone that `setClock` has noted before.
 * Connecting runs through the aggregator's page at the end, whose session token tells
 * `finishConnecting` what to change.
 */
import moment from 'moment-timezone'
import { OV_CONSTANTS } from '@/core/constants'
import type { ConnectedSources, MedicalSources } from '@/modules/my_health/connected_health/dodirUPIService'
import type {
  HealthDataSource, WellnessDetail, WellnessDeviceEntry, WellnessOverview, WellnessPath, WellnessReading, WellnessSources,
  WellnessSummary,
} from '@/modules/my_health/connected_health/wellness'
import { extentOf, guest } from '../members'
import type { SampleMember } from '../members'
import { refuse, Refusal } from '../platform'
import type { Asked, Handler, Handlers, Platform, Whose } from '../platform'
import type { Pages } from '../server'
import { physicians, practices } from '../world'
import { pictureAddress } from './files'
import { choices } from '../choices'

const {
  APPLE_DEVICE_NAME, source: { DEVICE, HUMAN_API }, settings: { BAD_REQUEST }, WELLNESS_DEVICE_DATA_TYPES: TYPE,
  WELLNESS_DEVICES_ID_MAP: ID,
} = OV_CONSTANTS
/**
 * Stored timestamps have this form, without an offset. As all have the same length and go from
 * year to second, comparing them as text orders them by time; sorting and `isSameSleep` depend on
 * it.
 */
const UTC = 'YYYY-MM-DDTHH:mm:ss'

interface Kind {
  id: number
  /** The key in the summary. */
  name: string
  /** The data type, as in `wellness_types`. */
  type: string
  /** The summary's field for today's value. */
  field: keyof WellnessSummary
  /**
   * The unit in which values are computed and stored. `asSent` may convert them on the way out.
   */
  unit: string
  /**
   * The limits shown with the graph; the graph gets null without them.
   */
  range?: { min: number, max: number }
  /**
   * Must cope with fractions, since several readings of one day are asked for at thirds of a day.
   * The same argument has to give the same value, or a graph would change with each request.
   */
  value: (daysAgo: number) => number
  /**
   * Hours of the member's day at which a reading is taken. Without them there is one, at midnight.
   */
  hours?: number[]
}
/** A value for each day, which varies between two limits as if measured. */
const between = (low: number, high: number, decimals = 0) => (daysAgo: number) =>
  Number((low + (high - low) * (0.5 + 0.3 * Math.sin(daysAgo / 9) + 0.2 * Math.sin(daysAgo * 2.4))).toFixed(decimals))

/** Kinds of readings, by the last part of their path. */
const kinds: Record<string, Kind> = {
  'steps': {
    id: ID.STEPS, name: 'Steps', type: TYPE.ACTIVITY, field: 'steps_today', unit: 'steps',
    value: between(3_800, 11_200),
  },
  'calories': {
    id: ID.CALORIES, name: 'Calories', type: TYPE.ACTIVITY, field: 'calories_burned', unit: 'kcal',
    value: between(1_700, 2_600),
  },
  'sleep': {
    id: ID.SLEEP, name: 'Sleep', type: TYPE.SLEEP, field: 'sleep', unit: 'minutes', value: between(340, 500), hours: [7],
  },
  'weight': {
    id: ID.WEIGHT, name: 'Weight', type: TYPE.WEIGHT, field: 'weight', unit: 'lbs',
    // Falls slowly towards today: 172 forty days ago, 171 now.
    value: (daysAgo) => Number((171 + daysAgo / 40).toFixed(1)),
  },
  'bmi': {
    id: ID.BMI, name: 'BMI', type: TYPE.BMI, field: 'value', unit: 'kg/m2', range: { min: 18.5, max: 24.9 },
    // Falls by 1 in 250 days, from 28.4 to 27.4 today.
    value: (daysAgo) => Number((27.4 + daysAgo / 250).toFixed(1)),
  },
  'body-fat': {
    id: ID.BODY_FAT, name: 'Body-Fat', type: TYPE.BODY_FAT, field: 'body_fat', unit: '%', value: between(28, 31, 2),
  },
  'height': { id: ID.HEIGHT, name: 'Height', type: TYPE.HEIGHT, field: 'height', unit: 'mm', value: () => 1_676.4 },
  'blood-oxygen': {
    id: ID.BLOOD_OXYGEN, name: 'Blood-oxygen', type: TYPE.BLOOD_OXYGEN, field: 'blood_oxygen', unit: '%',
    range: { min: 95, max: 100 }, value: between(95, 99),
  },
  'blood-pressure': {
    id: ID.BLOOD_PRESSURE, name: 'Blood-Pressure', type: TYPE.BLOOD_PRESSURE, field: 'systolic', unit: 'mmHg',
    range: { min: 90, max: 130 }, value: between(121, 138),
  },
  'heart-rate': {
    id: ID.HEART_RATE, name: 'Heart-Rate', type: TYPE.HEART_RATE, field: 'heart_rate', unit: 'bpm',
    range: { min: 60, max: 100 }, value: between(62, 88), hours: [0, 8, 10, 13, 16, 19, 22],
  },
  'blood-glucose': {
    id: ID.BLOOD_GLUCOSE, name: 'Blood-Glucose', type: TYPE.BLOOD_GLUCOSE, field: 'blood_glucose', unit: 'mg/dL',
    range: { min: 70, max: 130 }, value: between(98, 146), hours: [7, 18],
  },
  'water-consumption': {
    id: ID.WATER_CONSUMPTION, name: 'Water-Consumption', type: TYPE.ACTIVITY, field: 'water_consumption_today',
    unit: 'oz', value: between(32, 80),
  },
  'temperature': {
    id: ID.TEMPERATURE, name: 'Temperature', type: TYPE.TEMPERATURE, field: 'temperature', unit: 'Farenheit',
    range: { min: 97, max: 99 }, value: between(97.4, 99.6, 1),
  },
  'fitness': { id: 14, name: 'Fitness', type: TYPE.ACTIVITY, field: 'fitness', unit: 'minutes', value: between(15, 55) },
} satisfies Record<WellnessPath, Kind>

// Sources

const source = (id: number, name: string, origin: string, ...wellness_types: string[]): HealthDataSource => ({
  id, connected: true,
  source: { name, source: origin, wellness_types, large_image: pictureAddress(name), is_deletion_allowed: true },
})

/**
 * This very object is both in the sample member's sources and on offer. `offersTo` compares
 * objects by identity, so a copy would be offered for connecting although it is connected.
 */
const strideWatch = source(1, 'Stride Watch', HUMAN_API, TYPE.ACTIVITY, TYPE.SLEEP, TYPE.HEART_RATE, TYPE.BLOOD_OXYGEN)
/**
 * One shared object as well: `apple_health.add_data` looks for it by identity before it connects
 * it.
 */
const appleHealth = source(2, APPLE_DEVICE_NAME, DEVICE, TYPE.ACTIVITY, TYPE.WEIGHT, TYPE.HEIGHT)
/** Sources that members can connect at the aggregator. */
const onOffer = {
  wellness: [
    source(3, 'Tempo Band', HUMAN_API, TYPE.ACTIVITY, TYPE.SLEEP, TYPE.HEART_RATE),
    source(4, 'Clearwell Glucose Meter', HUMAN_API, TYPE.BLOOD_GLUCOSE), strideWatch,
  ],
  medical: [
    source(8, practices.hospital.name, HUMAN_API, 'Allergies', 'Medications', 'Vitals'),
    source(9, practices.laboratory.name, HUMAN_API, 'Labs'),
  ],
}
/**
 * What devices and medical records have in common, so that connecting and `toldOnce` work on both.
 */
type Changes = Omit<MedicalSources, 'source_name_provider_id_map'>
/**
 * Makes new arrays on each call. Members change their lists, so they must not share them.
 */
const changesOf = (...connected_sources: HealthDataSource[]): Changes =>
  ({ connected_sources, recently_disconnected_sources: [], new_added_sources: [], reconnected_sources: [] })
const noSources = (): ConnectedSources => ({ ...changesOf(), dynosense_sources: [], alternative_sources: [] })
/**
 * The "Dynosense" source is created inside the function, because signing in there changes its
 * `connected`, which must not reach other members.
 */
const sampleSources = (): ConnectedSources => ({
  ...changesOf(strideWatch, appleHealth),
  // Disconnected: the member has to sign in there again
  dynosense_sources: [{ ...source(5, 'Dynosense', DEVICE, TYPE.BLOOD_PRESSURE, TYPE.TEMPERATURE), connected: false }],
  alternative_sources: [source(6, 'Evenkeel Scale', DEVICE, TYPE.WEIGHT, TYPE.BMI, TYPE.BODY_FAT)],
})
/**
 * The order counts: when no source is chosen, `entriesOf` takes the first one as primary, so
 * connected sources go before the other lists.
 */
const allOf = ({ alternative_sources, connected_sources, dynosense_sources }: ConnectedSources) =>
  [...connected_sources, ...dynosense_sources, ...alternative_sources]

interface Wellness {
  /** Devices and apps. */
  sources: ConnectedSources
  /** Hospitals and others that send records. */
  records: Changes
  /**
   * True until the member accepts the terms for medical records.
   */
  needConsent: boolean
  /** Data types and their period, by source id. Members may keep the data of a removed source. */
  data: Map<number, { types: string[], from: number, until: number }>
  /** The source that the member has chosen, by data type. */
  primary: Record<string, number | undefined>
  /** Ids from `entryOf` whose data aren't imported. */
  ignored: Set<number>
  /** Entered by the member; keys as in `kinds`. */
  readings: Record<string, WellnessReading[]>
  /** Whether the member wants to see a card, by the id of its kind. */
  shown: Record<number, boolean | undefined>
  /**
   * Set when the member declares to have no source, and cleared by `connectTo`.
   */
  hasNone: boolean
  appleHealthUntil: string
  /** How far the member's clock is from UTC. */
  offset: string
}
/**
 * Builds the state at the first request of a member; after that, callers change the object in
 * place. A member whose devices are "silent" has sources in the lists but no entry in `data`, and
 * therefore no measured readings. Medical records start with the hospital for members of the
 * extent "full" and empty for others.
 */
const wellnessOf = ({ member, platform }: Whose) => platform.own(member, 'wellness', (): Wellness => {
  const sources = member.devices ? sampleSources() : noSources()
  return {
    sources, records: changesOf(...extentOf(member) === 'full' ? onOffer.medical.slice(0, 1) : []), needConsent: true,
    data: new Map(member.devices === 'silent' ? [] : allOf(sources).map((one) => [one.id, allDataOf(one)])),
    primary: {}, ignored: new Set(), readings: member.hasOtherWays ? { 'blood-glucose': sensorReadings() } : enteredBy(member), shown: {}, hasNone: false,
    appleHealthUntil: moment.utc().subtract(40, 'days').format(UTC), offset: moment().format('Z'),
  }
})
/**
 * The period covers all time. An `until` of Infinity also marks the source as still sending, which
 * is what `isMeasured` looks for.
 */
const allDataOf = ({ source }: HealthDataSource) => ({ types: source.wellness_types!, from: 0, until: Infinity })
/**
 * False for a source that was disconnected, even if its older data were kept: its `until` is then
 * a moment in the past.
 */
const isMeasured = (asked: Asked, { type }: Kind) =>
  [...wellnessOf(asked).data.values()].some(({ types, until }) => types.includes(type) && until === Infinity)

/**
 * The position in this list is part of the entries' ids, so its order must stay the same while ids
 * are in use.
 */
const typeIds = Object.values(TYPE)
/**
 * Packs source and type into one number: source 3 and the type at index 2 give 302. `sourceOf`
 * gets the 3 back by dividing, and `choose` the 2 by the remainder. It holds for up to 100 types.
 */
const entryOf = (sourceId: number, type: string) => sourceId * 100 + typeIds.indexOf(type)
const sourceOf = (entryId: number) => Math.floor(entryId / 100)
/**
 * Lists the sources for one data type, with the member's choices applied. It goes by the lists of
 * sources and not by `data`, so a source counts here even when its data were deleted.
 */
function entriesOf(asked: Asked, type: string): WellnessDeviceEntry[] {
  const { ignored, primary, sources } = wellnessOf(asked)
  const measuring = allOf(sources).filter((one) => one.source.wellness_types!.includes(type))
  const entries = measuring.map((one) => ({ id: entryOf(one.id, type), source_name: one.source.name }))
  // A source whose data aren't imported can't be primary while another one is used. If all are
  // ignored, the first entry is still marked as primary.
  const used = entries.filter(({ id }) => !ignored.has(id))
  // There is always a primary source, also when the chosen one is gone.
  const first = used.find(({ id }) => sourceOf(id) === primary[type]) ?? used[0] ?? entries[0]
  return entries.map((entry) => ({
    ...entry, is_single_data_type_source: entries.length === 1, import_data: used.includes(entry), primary: entry === first,
  }))
}
/**
 * Applies the member's choice for one source and one data type, both of which are read from the
 * entry's id.
 */
function choose(asked: Asked, id: number, { import_data, primary }: Pick<WellnessDeviceEntry, 'import_data' | 'primary'>) {
  const type = typeIds[id % 100]!
  const own = wellnessOf(asked)
  // Read before anything changes, because the next step needs to know which entry was primary
  // until now.
  const entries = entriesOf(asked, type)
  const before = entries.find((one) => one.primary)
  // Made primary, the entry takes over. Otherwise the present primary stays, unless it is this
  // very entry: then the first other imported one follows. With 101 as primary and 301 imported,
  // giving up 101 leads to 301, so source 3 is noted. If there is no other, undefined is noted and
  // `entriesOf` falls back to its own order.
  const next = primary ? id : before?.id !== id ? before?.id : entries.find((one) => one.id !== id && one.import_data)?.id
  own.primary[type] = next && sourceOf(next)
  if (import_data) own.ignored.delete(id)
  else own.ignored.add(id)
}

// Readings

/** Sample readings entered by the member, none of them today. */
const enteredBy = ({ byHand }: SampleMember): Wellness['readings'] => !byHand?.includes('blood sugar') ? {} : {
  'blood-glucose': [118, 124, 131].map((value, index) =>
    ({ value, unit: 'mg/dL', timestamp: moment.utc().subtract(2 + index * 3, 'days').format(UTC) })),
}
/** The last hours of a glucose sensor, which was out of reach for some of them, and says "LOW" now. */
const sensorReadings = () => Array.from({ length: 60 }, (_, turn): WellnessReading => ({
  value: turn < 2 ? 'LOW' : Math.round(95 + 50 * Math.sin(turn / 7 - 1.5)), unit: 'mg/dL',
  timestamp: moment.utc().subtract(turn * 10 + 1, 'minutes').format(UTC),
})).filter((_, turn) => turn < 15 || turn > 35)

/** Kinds whose readings of one day are added up. For all others the latest reading counts. */
const ADDED_UP = ['steps', 'calories', 'water-consumption', 'fitness', 'sleep']
/** Kinds whose readings belong to a day, and keep its date in every time zone. */
const OF_DAY = ['steps', 'calories']
/** The reading's time in the member's time zone. */
const timeOf = (asked: Asked, path: string, { timestamp }: WellnessReading) =>
  moment.utc(timestamp).utcOffset(wellnessOf(asked).offset, OF_DAY.includes(path))
/**
 * Both times are put into the member's zone before the days are compared. At an offset of -05:00,
 * a reading stamped 02:00 UTC belongs to the evening before.
 */
const isToday = (asked: Asked, path: string) => (reading: WellnessReading) =>
  timeOf(asked, path, reading).isSame(moment().utcOffset(wellnessOf(asked).offset), 'day')
/**
 * One day of measured readings is enough here. They come newest first, so `find` returns the
 * latest of today, or the day's sum for kinds that are added up. Without a reading today the
 * result is undefined.
 */
const todayOf = (asked: Asked, path: string) => addedUp(asked, path, readingsOf(asked, path, 1)).find(isToday(asked, path))
/**
 * Has to run before readings are computed, because days and "today" depend on the offset. A
 * request without the parameter keeps the offset of an earlier one.
 */
function setClock(asked: Asked) {
  const own = wellnessOf(asked)
  own.offset = asked.query.timezone_offset ?? own.offset
}

/** Readings whose source is late: minutes since its last sync, and how many days are still missing. */
const LATE: Record<string, [minutes: number, days: number]> = {
  'water-consumption': [20, 1], 'sleep': [180, 1], 'body-fat': [300, Infinity],
}

/**
 * Computes what the sources would have sent in the given number of days, counted back from today.
 * Readings later today are included; `readingsOf` drops them.
 */
function measured(asked: Asked, path: string, days: number): WellnessReading[] {
  const { hours = [0], id, type, unit, value: valueOf } = kinds[path]!
  const { data, offset } = wellnessOf(asked)
  // Disconnected sources take part too, as their period still allows older readings.
  const sources = [...data.values()].filter(({ types }) => types.includes(type))
  if (!sources.length) return []
  const today = moment().utcOffset(offset).startOf('day')
  // Leaves out the latest days of a late source. One day hides today, and Infinity hides
  // everything, although the kind still counts as measured.
  const [, untold] = LATE[path] ?? [0, 0]
  return Array.from({ length: days }, (_, daysAgo) => hours.flatMap((hour, turn): WellnessReading[] => {
    // Cloned, because moment changes its objects in place and `today` is needed for every other
    // day.
    const at = today.clone().subtract(daysAgo, 'days').add(hour, 'hours')
    // One source whose period contains the moment is enough. Several sources of a type don't
    // multiply the readings.
    if (daysAgo < untold || !sources.some(({ from, until }) => from <= at.valueOf() && at.valueOf() <= until)) return []
    // The fraction makes readings of one day differ: blood glucose at 7 uses `daysAgo`, at 18
    // `daysAgo` + 1/3.
    const value = valueOf(daysAgo + turn / 3)
    // Blood pressure becomes a text of two numbers, the second being 64 percent of the first: 125
    // gives "125/80". Kinds of `OF_DAY` are written with the member's local date; the others are
    // turned into UTC first.
    return [{
      value: id === ID.BLOOD_PRESSURE ? `${value}/${Math.round(value * 0.64)}` : value, unit,
      timestamp: (OF_DAY.includes(path) ? at : at.utc()).format(UTC),
    }]
  })).flat()
}
/** A sleep's `timestamp` is its end. */
const fellAsleep = (sleep: WellnessReading) => moment.utc(sleep.timestamp).subtract(numberOf(sleep), 'minutes').format(UTC)
/**
 * Two nights are the same if each begins before the other ends. 23:00 to 06:30 and 22:50 to 07:00
 * overlap, while a sleep that starts at the very end of another is separate.
 */
const isSameSleep = (one: WellnessReading, other: WellnessReading) =>
  fellAsleep(one) < other.timestamp && fellAsleep(other) < one.timestamp
/**
 * Returns entered and measured readings together, newest first, which `todayOf`, `addedUp` and
 * `detail` rely on. `days` limits the measured ones only.
 */
function readingsOf(asked: Asked, path: string, days = 365) {
  const entered = wellnessOf(asked).readings[path] ?? []
  // An entered night replaces the measured one.
  const isKnown = (reading: WellnessReading) => path === 'sleep' && entered.some((one) => isSameSleep(one, reading))
  // Readings of later hours are dropped here, such as the heart rate of 22:00 when it is still
  // noon.
  return [...entered, ...measured(asked, path, days).filter((one) => !isKnown(one))]
    .filter((reading) => timeOf(asked, path, reading).isBefore(moment()))
    .sort((one, other) => other.timestamp.localeCompare(one.timestamp))
}
/**
 * Makes one reading of each day for the kinds in `ADDED_UP` and returns all others unchanged.
 */
function addedUp(asked: Asked, path: string, readings: WellnessReading[]) {
  if (!ADDED_UP.includes(path)) return readings
  // A Map keeps the order of insertion, so the days stay newest first like the readings.
  const days = new Map<string, WellnessReading>()
  for (const reading of readings) {
    const day = timeOf(asked, path, reading).format('YYYY-MM-DD')
    const known = days.get(day)
    // The sum goes into a copy, since entered readings are the stored objects themselves and would
    // grow with each request. The copy keeps the time of the day's latest reading. Fitness of 30
    // and 25 minutes on one day becomes 55.
    days.set(day, known ? { ...known, value: numberOf(known) + numberOf(reading) } : reading)
  }
  return [...days.values()]
}

/** Some devices measure in other units. */
const otherUnits: Record<string, [unit: string, convert: (value: number) => number]> = {
  temperature: ['°C', (degrees) => Math.round((degrees - 32) / 1.8 * 10) / 10], height: ['CM', (millimetres) => millimetres / 10],
}
/**
 * Decides how a kind's values leave for this member: in their own unit, or in that of `otherUnits`
 * if the member's devices measure differently. 98.6 degrees then become 37, and a height of 1676.4
 * becomes 167.64.
 */
function asSent({ member }: Asked, path: string) {
  const [unit, convert] = (member.hasOtherWays && otherUnits[path]) || [kinds[path]!.unit]
  // `convert` is for plain numbers like the limits of the range, so it needs a fallback that
  // changes nothing.
  return {
    unit, convert: convert ?? Number,
    // Without a conversion the reading passes untouched, which keeps texts such as "125/80" or
    // "LOW".
    sent: (reading: WellnessReading) => convert ? { ...reading, unit, value: convert(numberOf(reading)) } : reading,
  }
}
/**
 * "125/80" gives 125 and 80, a plain 118 gives one number, and "LOW" gives NaN.
 */
const numbersOf = ({ value }: WellnessReading) => String(value).split('/').map(Number)
/**
 * There is at least one part even for an empty text, so the first number exists, though it may be
 * NaN.
 */
const numberOf = (reading: WellnessReading) => numbersOf(reading)[0]!
/** Of a blood pressure, only the first number counts, as in the graph. */
function meanOf(readings: WellnessReading[]) {
  // Readings like "LOW" are left out, as a single NaN would spoil the sum. Without any number the
  // mean is null. 118, 124 and 131 give 373 / 3, rounded to 124.3.
  const numbers = readings.map(numberOf).filter(Number.isFinite)
  return numbers.length ? Math.round(numbers.reduce((sum, one) => sum + one, 0) / numbers.length * 10) / 10 : null
}
/** The reading as a number, or as it is if it has none, like a sensor's "LOW". */
const writtenValue = (reading: WellnessReading) => Number.isFinite(numberOf(reading)) ? numberOf(reading) : reading.value

/**
 * Builds the card of one kind. Its value is today's alone: with older readings only, the value is
 * null while `wellness_data_exists` is true.
 */
function summaryOf(asked: Asked, path: string): WellnessSummary {
  const kind = kinds[path]!
  // The last sync lies 3 minutes back unless the kind is late.
  const [minutes] = LATE[path] ?? [3]
  const today = todayOf(asked, path)
  // Only a blood pressure has a second number; in all other cases, and without a reading today, it
  // is null.
  const [, second = null] = today ? numbersOf(today) : []
  // The name of the value's field differs by kind, hence the computed key. `last_sync` is null as
  // soon as no source is sending any more.
  return {
    wellness_type: kind.id, source_member_created_at: moment.utc().subtract(90, 'days').format(UTC),
    last_sync: isMeasured(asked, kind) ? moment.utc().subtract(minutes, 'minutes').format(UTC) : null,
    primary_source: entriesOf(asked, kind.type).some(({ primary }) => primary),
    wellness_data_exists: readingsOf(asked, path).length > 0,
    [kind.field]: today ? writtenValue(today) : null, ...path === 'blood-pressure' && { diastolic: second },
  }
}

/**
 * Makes the handler for one kind's graph; the path is fixed when the handlers are put together.
 */
const detail = (path: string): Handler => (asked): WellnessDetail => {
  const kind = kinds[path]!
  const { from_date, to_date } = asked.query
  // Comes first, as every date below is worked out with this offset.
  setClock(asked)
  const { convert, sent, unit } = asSent(asked, path)
  // Converted before adding up and averaging, so that the graph, the mean and the range share one
  // unit.
  const all = readingsOf(asked, path).map(sent)
  // Both ends of the period are included and each may be missing. Dates of the form YYYY-MM-DD can
  // be compared as text. Days are added up first, so a day is either shown with its whole sum or
  // not at all.
  const shown = addedUp(asked, path, all).filter((reading) => {
    const date = timeOf(asked, path, reading).format('YYYY-MM-DD')
    return (!from_date || date >= from_date) && (!to_date || date <= to_date)
  })
  // Looked up independently of the period asked for, and still in the stored unit; `sent` converts
  // it in the answer.
  const today = todayOf(asked, path)
  // The graph runs from old to new, hence `reverse`. The mean covers the shown period, while
  // `has_historical_values` and the highlighted temperature look at all readings.
  return {
    graph: { [kind.name]: shown.map((one) => ({
      data: writtenValue(one), date_timestamp: timeOf(asked, path, one).format(),
    })).reverse() },
    has_historical_values: all.length > 0, unit, range: kind.range ? { min: convert(kind.range.min), max: convert(kind.range.max) } : null,
    from_date: from_date ?? '', to_date: to_date ?? '',
    visible_on_health_id: wellnessOf(asked).shown[kind.id] ?? true, wellness_type_id: kind.id,
    today_value: today ? sent(today).value : null, avg_value: meanOf(shown),
    ...path === 'temperature' && all[0] && { highlighted_value: { value: numberOf(all[0]), datetime: all[0].timestamp } },
  }
}

/**
 * Fields of the sleep form, in minutes. Together they lead from the start of the night to its end.
 */
const PARTS_OF_NIGHT = ['time_to_fall_asleep', 'time_asleep', 'time_awake', 'time_after_wakeup']
/**
 * Stores what the member enters by hand. One form can yield readings of several kinds: an activity
 * gives steps, calories and minutes of fitness, and a blood pressure may bring a heart rate.
 */
function addPoint(asked: Asked) {
  const [path = ''] = asked.ids
  const { body } = asked
  // Some forms send `timestamp`, others `start_time`, which then takes its place.
  const { end_time, hapi_data, start_time, timestamp = start_time } = body as Record<string, string | undefined>
  const start = moment.utc(timestamp)
  // The error is attached to `start_time` when the form sent no `timestamp`, so it names a field
  // that the form has.
  if (start.isAfter(moment())) refuse({ [body.timestamp ? 'non_field_errors' : 'start_time']: ['Enter a time that has passed.'] })
  // Sleep is stored by its end. Minutes are rounded, so the end could lie in the future: then it is now.
  const inBed = PARTS_OF_NIGHT.reduce((sum, part) => sum + Number(body[part] ?? 0), 0)
  // A night from 23:00 with 15, 420, 10 and 5 minutes ends 450 minutes later, at 06:30. Forms
  // without these fields add nothing and keep their time.
  const at = moment.min(start.clone().add(inBed, 'minutes'), moment.utc())
  // Keys are those of `kinds`. A height is multiplied by 25.4 to be stored in millimetres: 66
  // becomes 1676.4. For sleep, the value is the time asleep, though the timestamp counts the whole
  // night.
  const values: Record<string, unknown> = path === 'activity'
    ? { steps: body.steps, calories: body.calories, fitness: moment.utc(end_time).diff(at, 'minutes') }
    : path === 'sleep' ? { sleep: body.time_asleep }
    : path === 'blood-pressure'
      ? { [path]: `${String(body.systolic)}/${String(body.diastolic)}`, 'heart-rate': body.heart_rate_value }
    : { [path]: path === 'height' ? Number(body.value) * 25.4 : body.value }
  // The offset arrives inside a JSON text. Without it, zero is used and the day is that of UTC.
  const { timezone_offset_minutes = 0 } = JSON.parse(hapi_data ?? '{}') as { timezone_offset_minutes?: number }
  // The local time, for kinds that belong to a day. With -300 minutes, 02:00 UTC becomes 21:00 of
  // the day before.
  const there = at.clone().add(timezone_offset_minutes, 'minutes')
  const { readings } = wellnessOf(asked)
  for (const [kind, value] of Object.entries(values)) {
    const reading = { value: value as number, unit: kinds[kind]!.unit, timestamp: (OF_DAY.includes(kind) ? there : at).format(UTC) }
    // Fields left empty make no reading, and neither does a number 0. New readings go to the
    // front, so of two with the same time the one entered last comes first; the later sorting
    // keeps that order.
    if (value) (readings[kind] ??= []).unshift(reading)
  }
}

// Connecting

const activities = choices('Cycling', 'Dancing', 'Gardening', 'Hiking', 'Running', 'Swimming', 'Walking', 'Yoga')
/**
 * Where `removeSource` looks for a source, including those that were lost at the aggregator.
 */
const LISTS = ['connected_sources', 'dynosense_sources', 'alternative_sources', 'recently_disconnected_sources'] as const

/**
 * Gives the source a new period over all time, which replaces what was left of an earlier
 * connection. It doesn't check whether the source is connected already; callers do.
 */
function connectTo(own: Wellness, source: HealthDataSource) {
  own.hasNone = false
  own.data.set(source.id, allDataOf(source))
  own.sources.connected_sources.push(source)
}
/** Keeps the data that a source has sent, and drops the member's choices for it. */
function disconnectFrom(own: Wellness, id: number) {
  const data = own.data.get(id)
  // `min` keeps an earlier end, so disconnecting twice doesn't lengthen the period. From then on
  // `isMeasured` no longer counts this source.
  if (data) data.until = Math.min(data.until, Date.now())
  for (const type of typeIds) {
    own.ignored.delete(entryOf(id, type))
    if (own.primary[type] === id) delete own.primary[type]
  }
}

/** The session's token says what the member did on the aggregator's page, and with which source. */
function finishConnecting(asked: Asked) {
  const own = wellnessOf(asked)
  // "session-add-3" gives "add" and "3". If the token doesn't match, both stay undefined, no
  // source has the id NaN, and nothing changes.
  const [, way, id] = /(add|remove)-(\d+)$/.exec(String(asked.body.sessionToken)) ?? []
  const isIt = (one: HealthDataSource) => one.id === Number(id)
  const isOther = (one: HealthDataSource) => !isIt(one)
  const device = onOffer.wellness.find(isIt)
  // Devices change the member's sources, hospitals and laboratories the records. Both have the
  // same lists, so the steps below serve either.
  const lists = device ? own.sources : own.records
  const source = device ?? onOffer.medical.find(isIt)
  // Goes on only if the step fits the state: a source to remove must be connected, one to add must
  // not be. A repeated message therefore changes nothing.
  if (source && lists.connected_sources.some(isIt) === (way === 'remove')) {
    // Must be read before the next line takes the source off that list; it decides between
    // "reconnected" and "new".
    const wasLost = lists.recently_disconnected_sources.some(isIt)
    lists.recently_disconnected_sources = lists.recently_disconnected_sources.filter(isOther)
    if (way === 'remove') {
      lists.connected_sources = lists.connected_sources.filter(isOther)
      lists.recently_disconnected_sources.push(source)
      // Medical sources have no entry in `data` and no choices, so there is nothing more to do for
      // them.
      if (device) disconnectFrom(own, source.id)
    } else {
      // `connectTo` adds the device to the list itself; a medical source is added here.
      if (device) connectTo(own, device)
      else lists.connected_sources.push(source)
      // Replaces the list instead of adding to it, so it names the latest source alone until
      // `toldOnce` empties it.
      lists[wasLost ? 'reconnected_sources' : 'new_added_sources'] = [source.id]
    }
  }
  return { human_api_public_token: `public-${asked.member.name}` }
}

/**
 * Deletes a source's data, its connection, or both. Each is done unless its parameter is the text
 * "false".
 */
function removeSource(asked: Asked) {
  const own = wellnessOf(asked)
  const { remove_connection, remove_data } = asked.query
  const removed = LISTS.flatMap((list) => own.sources[list]).find(({ id }) => String(id) === asked.ids[0])
  if (!removed) throw new Refusal(BAD_REQUEST)
  const data = own.data.get(removed.id)
  // Moving the start to now hides all earlier readings. If the connection stays, new ones count
  // from here on.
  if (remove_data !== 'false' && data) data.from = Date.now()
  // Must come after the data are dealt with and before the connection is ended.
  if (remove_connection === 'false') return
  // If the data are kept, the period ends now and older readings stay visible. If they were
  // deleted just before, its start and end nearly coincide, and nothing is left.
  disconnectFrom(own, removed.id)
  for (const list of LISTS) own.sources[list] = own.sources[list].filter((one) => one !== removed)
}

/** Returns the sources. New and reconnected ones are marked only once. */
function toldOnce<Lists extends Changes>(sources: Lists) {
  // The copy has to be made before the marks are cleared, or the answer would lose them as well.
  const answer = structuredClone(sources)
  // Both fields get the same empty array. That works because `finishConnecting` assigns a new list
  // to them and never pushes to it.
  sources.new_added_sources = sources.reconnected_sources = []
  return answer
}

/**
 * Also tells a lost connection only once, unlike the answer for devices, where it stays listed
 * until the source is connected again or removed.
 */
function medicalSources(asked: Asked): { is_medical_terms_accepted: boolean, data: MedicalSources } {
  const { needConsent, records } = wellnessOf(asked)
  const data = toldOnce(records)
  records.recently_disconnected_sources = []
  return {
    is_medical_terms_accepted: !needConsent,
    data: {
      ...data, source_name_provider_id_map: Object.fromEntries(onOffer.medical.map(({ source: { name } }) => [name, physicians.rahimi.id])),
    },
  }
}

export const wellness: Handlers = {
  'health_id.base': {
    GET: (asked): WellnessOverview => {
      // Sets the offset before the cards are chosen and filled, since both look at readings.
      setClock(asked)
      const { hasNone, shown: choices, sources } = wellnessOf(asked)
      // The member's own choice wins, also when it is false. Without one, a card appears if a
      // source is sending or if there is any reading.
      const shown = Object.keys(kinds).filter((path) => path !== 'fitness'
        && (choices[kinds[path]!.id] ?? (isMeasured(asked, kinds[path]!) || readingsOf(asked, path).length > 0)))
      return {
        data: Object.fromEntries(shown.map((path) => [kinds[path]!.name, summaryOf(asked, path)])),
        source_count: sources.connected_sources.length, has_no_connected_source: hasNone,
      }
    },
  },
  'health_id.all': { GET: (asked) => asked.ids[0]! in kinds ? readingsOf(asked, asked.ids[0]!, 60).map(asSent(asked, asked.ids[0]!).sent) : [] },
  'health_id.add': { POST: addPoint },
  ...Object.fromEntries(Object.keys(kinds).map((path) => [`${path.replaceAll('-', '_')}_detail`, { GET: detail(path) }])),
  toggle_health_id_visibility: {
    POST: (asked) => {
      const { shown } = wellnessOf(asked)
      const id = Number(asked.body.wellness_type)
      // A card without a choice counts as visible, so the first toggle hides it.
      shown[id] = !(shown[id] ?? true)
    },
  },
  update_wellness_devices: {
    POST: (asked) => {
      // `wellness_type` is a kind's id as text here, not one of the data types of the sources.
      const changes = asked.body.connected_wellness as { connected: boolean, wellness_type: string }[]
      for (const { connected, wellness_type } of changes) wellnessOf(asked).shown[Number(wellness_type)] = connected
    },
  },
  activity_type_choices: { GET: () => activities },
  mark_no_connected_sources: { POST: (asked) => { wellnessOf(asked).hasNone = true } },
  wellness_choices: {
    // Offers the names with a space in place of the hyphen: "Body-Fat" becomes "Body Fat".
    GET: () => ({
      choices: Object.values(kinds).filter(({ name }) => name !== 'Fitness')
        .map(({ id, name }) => ({ id, display_text: name.replace('-', ' ') })),
    }),
  },
  add_connected_device: {
    POST: ({ body }) => {
      // One result per device, empty where the name is fine, so that the errors keep the order of
      // the entries. Two characters are enough for a name.
      const refusals = Object.values(body as Record<string, { device_name: string }>).map(({ device_name }) =>
        device_name.length < 2 ? { device_name: ['Enter the whole name.'] } : {})
      if (refusals.some(({ device_name }) => device_name)) throw new Refusal(BAD_REQUEST, refusals)
    },
  },

  wellness_sources: {
    // Each data type appears in the answer, with an empty list if no source measures it. An id in
    // the query leaves just that source's entries.
    GET: (asked): WellnessSources => {
      const id = asked.query.source_member_id
      const isAsked = (entry: WellnessDeviceEntry) => !id || sourceOf(entry.id) === Number(id)
      return Object.fromEntries(typeIds.map((type) => [type, entriesOf(asked, type).filter(isAsked)]))
    },
  },
  set_primary_source: { PUT: (asked) => { choose(asked, Number(asked.ids[0]), { import_data: true, primary: true }) } },
  update_wellness_device_data_type: {
    // The id in the path is one from `entryOf`, so it names the data type as well as the source.
    PATCH: (asked) => { choose(asked, Number(asked.ids[0]), asked.body as { import_data: boolean, primary: boolean }) },
  },
  update_wellness_device: {
    POST: (asked) => {
      // Here the path holds the id of a source. Its entries for all types are collected first, and
      // each keeps its present `primary` while the import is switched.
      const entries = typeIds.flatMap((type) => entriesOf(asked, type)).filter(({ id }) => sourceOf(id) === Number(asked.ids[0]))
      for (const { id, primary } of entries) choose(asked, id, { import_data: !!asked.body.import_data, primary })
    },
  },

  human_api_connect: { POST: finishConnecting },
  human_api_sources: { POST: (asked) => toldOnce(wellnessOf(asked).sources) },
  human_api_medical_sources: { POST: medicalSources },
  medical_record_consent_required: { GET: (asked) => ({ approval_required: wellnessOf(asked).needConsent }) },
  human_api_medical_terms: { POST: (asked) => { wellnessOf(asked).needConsent = false } },
  delete_source_data: { DELETE: removeSource },
  dynosense_login: {
    // Any password but "wrong" signs the member in, and the disconnected source counts as
    // connected again.
    POST: (asked) => {
      if (asked.body.password === 'wrong') refuse({ password: ['This password is not correct.'] })
      for (const one of wellnessOf(asked).sources.dynosense_sources) one.connected = true
    },
  },

  'apple_health.last_updated': { POST: (asked) => ({ last_updated: wellnessOf(asked).appleHealthUntil }) },
  'apple_health.add_data': {
    POST: (asked) => {
      const own = wellnessOf(asked)
      own.appleHealthUntil = moment.utc().format(UTC)
      // Sent again with every upload of new data, so the source is connected the first time only;
      // otherwise the list would hold it twice.
      if (!own.sources.connected_sources.includes(appleHealth)) connectTo(own, appleHealth)
    },
  },
}

/**
 * Lists what the member can do on the aggregator's page. An unknown or missing name falls back to
 * `guest()`.
 */
function offersTo(query: URLSearchParams, platform: Platform) {
  const member = platform.members.find(({ name }) => name === query.get('clientUserId')) ?? guest()
  const { records, sources } = wellnessOf({ member, platform })
  // The mode decides over both the sources on offer and the list of connected ones, which have to
  // belong together.
  const [offers, { connected_sources }] = query.get('mode') === 'medical' ? [onOffer.medical, records] : [onOffer.wellness, sources]
  // Each offer is a pair of the button's text and a way such as "add-3". The page puts "session-"
  // before the way, and `finishConnecting` reads it from that token.
  return offers.map((one) => connected_sources.includes(one)
    ? [`Disconnect ${one.source.name}`, `remove-${one.id}`] : [`Connect ${one.source.name}`, `add-${one.id}`])
}

/** The aggregator's page. In a frame it answers by messages, in the phone's browser by the URLs that it was given. */
const connectPage = ({ searchParams }: URL, platform: Platform) => `<!doctype html>
<html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>Connect</title>
<style>
html { background: rgb(0 0 0 / .4) }
body { margin: 0; min-height: 100vh; display: grid; place-items: center; font: 1.125rem/1.5 system-ui }
main { padding: 2rem; background: #fff; border-radius: 1rem }
button { display: block; width: 100%; margin: .75rem 0; padding: .75rem; font: inherit }
</style>
<main><h1>Your sources</h1></main>
<script>
const tell = (message) => parent.postMessage(JSON.stringify(message), '*')
const query = new URLSearchParams(location.search)
const [finished, closed] = ['finish_url', 'close_url'].map((name) => query.get(name))
const offers = ${JSON.stringify(offersTo(searchParams, platform))}
for (const [text, way] of [...offers, ['Close']]) {
  const button = Object.assign(document.createElement('button'), { textContent: text, onclick: () => way ? finish(way) : leave() })
  document.querySelector('main').append(button)
}
tell({ type: 'hapi-connect-open', token: { sessionToken: 'session-1' } })
function finish(way) {
  const token = { humanId: 'h-1', clientId: 'c-1', sessionToken: 'session-' + way }
  if (finished) location.href = finished + '?human_id=h-1&client_id=c-1&session_token=' + token.sessionToken
  else tell({ type: 'hapi-connect-finish', token })
}
function leave() {
  if (closed) location.href = closed
  else tell({ type: 'hapi-connect-close' })
}
</script>`

/**
 * The first page is made for the member in its address. The other two merely give a browser
 * something to show at their addresses and change no state.
 */
export const pages: Pages = {
  'aggregator/embed': connectPage,
  'aggregator/blank/hc-finish': () => 'Back to the app',
  'aggregator/blank/hc-close': () => 'Back to the app',
}
