import moment from 'moment-timezone'
import { OV_CONSTANTS } from '@/core/constants'
import type { ConnectedSources, MedicalSources } from '@/modules/my_health/connected_health/dodirUPIService'
import type {
  HealthDataSource, WellnessDetail, WellnessDeviceEntry, WellnessOverview, WellnessPath, WellnessReading, WellnessSources,
  WellnessSummary,
} from '@/modules/my_health/connected_health/wellness'
import type { SampleMember } from '../members'
import { Refusal } from '../platform'
import type { Asked, Handler, Handlers } from '../platform'
import type { Pages } from '../server'
import { physicians, practices } from '../world'
import { pictureAddress } from './files'
import { choices } from '../choices'
import { extentOf, refuse } from './records'

const {
  APPLE_DEVICE_NAME, source: { DEVICE, HUMAN_API }, settings: { BAD_REQUEST }, WELLNESS_DEVICE_DATA_TYPES: TYPE,
  WELLNESS_DEVICES_ID_MAP: ID,
} = OV_CONSTANTS
const UTC = 'YYYY-MM-DDTHH:mm:ss'

interface Kind {
  id: number
  /** Under which the summary has it. */
  name: string
  /** Which kind of source measures it. */
  type: string
  /** The summary's field for today's value. */
  field: keyof WellnessSummary
  unit: string
  range?: { min: number, max: number }
  /** So many days ago. */
  value: (daysAgo: number) => number
  hours?: number[]
}
/** Goes up and down between two values, and looks measured. */
const between = (low: number, high: number, decimals = 0) => (daysAgo: number) =>
  Number((low + (high - low) * (0.5 + 0.3 * Math.sin(daysAgo / 9) + 0.2 * Math.sin(daysAgo * 2.4))).toFixed(decimals))

/** By the last part of their path. */
const kinds: Record<string, Kind> = {
  'steps': {
    id: ID.STEPS, name: 'Steps', type: TYPE.ACTIVITY, field: 'steps_today', unit: 'steps',
    value: between(3_800, 11_200),
  },
  'calories': {
    id: ID.CALORIES, name: 'Calories', type: TYPE.ACTIVITY, field: 'calories_burned', unit: 'kcal',
    value: between(1_700, 2_600),
  },
  'sleep': { id: ID.SLEEP, name: 'Sleep', type: TYPE.SLEEP, field: 'sleep', unit: 'minutes', value: between(340, 500) },
  'weight': {
    id: ID.WEIGHT, name: 'Weight', type: TYPE.WEIGHT, field: 'weight', unit: 'lbs',
    value: (daysAgo) => Number((171 + daysAgo / 40).toFixed(1)),
  },
  'bmi': {
    id: ID.BMI, name: 'BMI', type: TYPE.BMI, field: 'value', unit: 'kg/m2', range: { min: 18.5, max: 24.9 },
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

const onOffer = [
  source(3, 'Tempo Band', HUMAN_API, TYPE.ACTIVITY, TYPE.SLEEP, TYPE.HEART_RATE),
  source(4, 'Clearwell Glucose Meter', HUMAN_API, TYPE.BLOOD_GLUCOSE),
]
const recordsOnOffer = [
  source(8, practices.hospital.name, HUMAN_API, 'Allergies', 'Medications', 'Vitals'),
  source(9, practices.laboratory.name, HUMAN_API, 'Labs'),
]
const noSources = (): ConnectedSources => ({
  connected_sources: [], dynosense_sources: [], alternative_sources: [], recently_disconnected_sources: [],
  new_added_sources: [], reconnected_sources: [],
})
const sampleSources = (): ConnectedSources => ({
  ...noSources(),
  connected_sources: [
    source(1, 'Stride Watch', HUMAN_API, TYPE.ACTIVITY, TYPE.SLEEP, TYPE.HEART_RATE, TYPE.BLOOD_OXYGEN),
    source(2, APPLE_DEVICE_NAME, DEVICE, TYPE.ACTIVITY, TYPE.WEIGHT, TYPE.HEIGHT),
  ],
  // Wants to be signed in to again
  dynosense_sources: [{ ...source(5, 'Dynosense', DEVICE, TYPE.BLOOD_PRESSURE, TYPE.TEMPERATURE), connected: false }],
  alternative_sources: [source(6, 'Evenkeel Scale', DEVICE, TYPE.WEIGHT, TYPE.BMI, TYPE.BODY_FAT)],
})
const allOf = ({ alternative_sources, connected_sources, dynosense_sources }: ConnectedSources) =>
  [...connected_sources, ...dynosense_sources, ...alternative_sources]

interface Wellness {
  sources: ConnectedSources
  /** Whether a source's data of a kind come in, and whose of them count; by the ids of both. */
  chosen: Record<string, Pick<WellnessDeviceEntry, 'import_data' | 'primary'>>
  /** What members have entered themselves, by path. */
  readings: Record<string, WellnessReading[]>
  tracked: Set<number>
  hidden: Set<number>
  hasNone: boolean
  appleHealthUntil: string
  records: { sources: HealthDataSource[], added: number[], needConsent: boolean }
}
const wellnessOf = ({ member, platform }: Asked) => platform.own(member, 'wellness', (): Wellness => ({
  sources: member.devices ? sampleSources() : noSources(), chosen: {}, readings: enteredBy(member),
  tracked: new Set(), hidden: new Set(), hasNone: false,
  appleHealthUntil: moment.utc().subtract(40, 'days').format(UTC),
  records: { sources: extentOf(member) === 'full' ? recordsOnOffer.slice(0, 1) : [], added: [], needConsent: true },
}))
const isMeasured = (asked: Asked, { type }: Kind) => asked.member.devices !== 'silent'
  && allOf(wellnessOf(asked).sources).some((one) => one.source.wellness_types!.includes(type))

/** The id of an entry tells its source and the kind of data. */
const sourceOf = (entryId: number) => String(Math.floor(entryId / 100))
const typeIds = Object.values(TYPE)
function entriesOf(asked: Asked, type: string): WellnessDeviceEntry[] {
  const { chosen, sources } = wellnessOf(asked)
  const measuring = allOf(sources).filter((one) => one.source.wellness_types!.includes(type))
  return measuring.map((one, index) => {
    const id = one.id * 100 + typeIds.indexOf(type)
    return {
      id, source_name: one.source.name, is_single_data_type_source: measuring.length === 1,
      ...chosen[id] ?? { import_data: true, primary: index === 0 },
    }
  })
}
function choose(asked: Asked, id: string, choice: Pick<WellnessDeviceEntry, 'import_data' | 'primary'>) {
  const type = typeIds[Number(id) % 100]!
  const { chosen } = wellnessOf(asked)
  // Only one source is the primary one.
  for (const one of entriesOf(asked, type)) {
    chosen[one.id] = { import_data: one.import_data, primary: one.primary && !choice.primary }
  }
  chosen[id] = choice
}

// Readings

const diastolic = (systolic: number) => Math.round(systolic * 0.64)
/** What was measured by hand, though not today. */
const enteredBy = ({ byHand }: SampleMember): Wellness['readings'] => !byHand?.includes('blood sugar') ? {} : {
  'blood-glucose': [118, 124, 131].map((value, index) =>
    ({ value, unit: 'mg/dL', timestamp: moment.utc().subtract(2 + index * 3, 'days').format(UTC) })),
}

function measured(asked: Asked, kind: Kind, days: number): WellnessReading[] {
  if (!isMeasured(asked, kind)) return []
  return Array.from({ length: days }, (_, daysAgo) => (kind.hours ?? [0]).map((hour, turn): WellnessReading => {
    const value = kind.value(daysAgo + turn / 3)
    return {
      value: kind.id === ID.BLOOD_PRESSURE ? `${value}/${diastolic(value)}` : value, unit: kind.unit,
      timestamp: moment().subtract(daysAgo, 'days').startOf('day').add(hour, 'hours').utc().format(UTC),
    }
  })).flat()
}
const readingsOf = (asked: Asked, path: string, days = 365) =>
  [...wellnessOf(asked).readings[path] ?? [], ...measured(asked, kinds[path]!, days)]
    .filter(({ timestamp }) => moment.utc(timestamp).isBefore(moment()))
    .sort((one, other) => other.timestamp < one.timestamp ? -1 : 1)
/** Some devices measure in other units. */
const otherUnits: Record<string, [unit: string, convert: (value: number) => number]> = {
  temperature: ['°C', (degrees) => Math.round((degrees - 32) / 1.8 * 10) / 10], height: ['CM', (millimetres) => millimetres / 10],
}
function asSent({ member }: Asked, path: string) {
  const [unit, convert] = (member.hasOtherWays && otherUnits[path]) || [kinds[path]!.unit]
  return {
    unit, convert: convert ?? Number,
    sent: (reading: WellnessReading) => convert ? { ...reading, unit, value: convert(numberOf(reading)) } : reading,
  }
}
const numberOf = ({ value }: WellnessReading) => Number(String(value).split('/')[0])
const meanOf = (numbers: number[]) =>
  numbers.length ? Math.round(numbers.reduce((sum, one) => sum + one, 0) / numbers.length * 10) / 10 : null
const isToday = ({ timestamp }: WellnessReading) => moment.utc(timestamp).local().isSame(moment(), 'day')

/** How long ago its source was in touch, where that isn't a moment ago: these have no value today. */
const LATE: Record<string, [minutes: number, hasData: boolean]> = {
  'water-consumption': [20, true], 'sleep': [180, true], 'body-fat': [300, false],
}

function summaryOf(asked: Asked, path: string): WellnessSummary {
  const kind = kinds[path]!
  const [minutes, hasData] = LATE[path] ?? [3, true]
  const entered = wellnessOf(asked).readings[path] ?? []
  const today = (path in LATE && isMeasured(asked, kind) ? entered : readingsOf(asked, path, 1)).find(isToday)
  const value = today ? numberOf(today) : null
  return {
    wellness_type: kind.id, source_member_created_at: moment.utc().subtract(90, 'days').format(UTC),
    last_sync: isMeasured(asked, kind) ? moment.utc().subtract(minutes, 'minutes').format(UTC) : null,
    primary_source: entriesOf(asked, kind.type).some(({ primary }) => primary),
    wellness_data_exists: (hasData ? readingsOf(asked, path) : entered).length > 0,
    [kind.field]: value, ...path === 'blood-pressure' && { diastolic: value && diastolic(value) },
  }
}

const detail = (path: string): Handler => (asked): WellnessDetail => {
  const kind = kinds[path]!
  const { from_date, timezone_offset = '+00:00', to_date } = asked.query
  const { convert, sent, unit } = asSent(asked, path)
  const all = readingsOf(asked, path).map(sent)
  const shown = all.filter(({ timestamp }) => {
    const date = moment.utc(timestamp).utcOffset(timezone_offset).format('YYYY-MM-DD')
    return (!from_date || date >= from_date) && (!to_date || date <= to_date)
  })
  const today = all.find(isToday)
  return {
    graph: { [kind.name]: shown.map((one) => ({
      data: numberOf(one), date_timestamp: moment.utc(one.timestamp).utcOffset(timezone_offset).format(),
    })).reverse() },
    has_historical_values: all.length > 0, unit, range: kind.range ? { min: convert(kind.range.min), max: convert(kind.range.max) } : null,
    from_date: from_date ?? '', to_date: to_date ?? '',
    visible_on_health_id: !wellnessOf(asked).hidden.has(kind.id), wellness_type_id: kind.id,
    today_value: today ? today.value : null, avg_value: meanOf(shown.map(numberOf)),
    ...path === 'temperature' && all[0] && { highlighted_value: { value: numberOf(all[0]), datetime: all[0].timestamp } },
  }
}

function addPoint(asked: Asked) {
  const [path = ''] = asked.ids
  const { body } = asked
  const timestamp = String(body.timestamp ?? body.start_time)
  if (moment.utc(timestamp).isAfter(moment())) {
    refuse({ [body.timestamp ? 'non_field_errors' : 'start_time']: ['Enter a time that has passed.'] })
  }
  const values: Record<string, unknown> = path === 'activity' ? { steps: body.steps, calories: body.calories }
    : path === 'sleep' ? { sleep: body.time_asleep }
    : path === 'blood-pressure'
      ? { [path]: `${String(body.systolic)}/${String(body.diastolic)}`, 'heart-rate': body.heart_rate_value }
    // Heights are entered in inches and kept in millimetres.
    : { [path]: path === 'height' ? Number(body.value) * 25.4 : body.value }
  const { readings } = wellnessOf(asked)
  for (const [kind, value] of Object.entries(values)) {
    const reading = { value: value as number, unit: kinds[kind]!.unit, timestamp: timestamp.slice(0, 19) }
    if (value) (readings[kind] ??= []).unshift(reading)
  }
}

// Connecting

const activities = choices('Cycling', 'Dancing', 'Gardening', 'Hiking', 'Running', 'Swimming', 'Walking', 'Yoga')
const LISTS = ['connected_sources', 'dynosense_sources', 'alternative_sources', 'recently_disconnected_sources'] as const

/** The session's token tells what the member did on the aggregator's page, and with which source. */
function finishConnecting(asked: Asked) {
  const { records, sources } = wellnessOf(asked)
  const [, way, id] = /(add|remove)-(\d+)$/.exec(String(asked.body.sessionToken)) ?? []
  const isIt = (one: HealthDataSource) => one.id === Number(id)
  const [device, record] = [onOffer.find(isIt), recordsOnOffer.find(isIt)]
  if (way === 'remove') {
    sources.recently_disconnected_sources.push(...sources.connected_sources.filter(isIt))
    sources.connected_sources = sources.connected_sources.filter((one) => !isIt(one))
  } else if (device && !sources.connected_sources.some(isIt)) {
    sources.connected_sources.push(structuredClone(device))
    sources.new_added_sources = [device.id]
  } else if (record && !records.sources.some(isIt)) {
    records.sources.push(record)
    records.added = [record.id]
  }
  return { human_api_public_token: `public-${asked.member.name}` }
}

function removeSource(asked: Asked) {
  const { sources } = wellnessOf(asked)
  const removed = LISTS.flatMap((list) => sources[list]).find(({ id }) => String(id) === asked.ids[0])
  if (!removed) throw new Refusal(BAD_REQUEST)
  if (asked.query.remove_connection === 'false') return
  for (const list of LISTS) sources[list] = sources[list].filter((one) => one !== removed)
}

function medicalSources(asked: Asked): { is_medical_terms_accepted: boolean, data: MedicalSources } {
  const { records } = wellnessOf(asked)
  // What is new is told once.
  const new_added_sources = records.added.splice(0)
  return {
    is_medical_terms_accepted: !records.needConsent,
    data: {
      connected_sources: records.sources, new_added_sources, reconnected_sources: [], recently_disconnected_sources: [],
      source_name_provider_id_map: Object.fromEntries(recordsOnOffer.map(({ source: { name } }) => [name, physicians.rahimi.id])),
    },
  }
}

export const wellness: Handlers = {
  'health_id.base': {
    GET: (asked): WellnessOverview => {
      const { hasNone, hidden, readings, sources, tracked } = wellnessOf(asked)
      const shown = Object.keys(kinds).filter((path) => path !== 'fitness' && !hidden.has(kinds[path]!.id)
        && (isMeasured(asked, kinds[path]!) || tracked.has(kinds[path]!.id) || readings[path]))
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
      const { hidden } = wellnessOf(asked)
      const id = Number(asked.body.wellness_type)
      if (!hidden.delete(id)) hidden.add(id)
    },
  },
  update_wellness_devices: {
    POST: (asked) => {
      const { tracked } = wellnessOf(asked)
      const changes = asked.body.connected_wellness as { connected: boolean, wellness_type: string }[]
      for (const { connected, wellness_type } of changes) {
        if (connected) tracked.add(Number(wellness_type))
        else tracked.delete(Number(wellness_type))
      }
    },
  },
  activity_type_choices: { GET: () => activities },
  mark_no_connected_sources: { POST: (asked) => { wellnessOf(asked).hasNone = true } },
  wellness_choices: {
    GET: () => ({
      choices: Object.values(kinds).filter(({ name }) => name !== 'Fitness')
        .map(({ id, name }) => ({ id, display_text: name.replace('-', ' ') })),
    }),
  },
  add_connected_device: {
    POST: ({ body }) => {
      const refusals = Object.values(body as Record<string, { device_name: string }>).map(({ device_name }) =>
        device_name.length < 2 ? { device_name: ['Enter the whole name.'] } : {})
      if (refusals.some(({ device_name }) => device_name)) throw new Refusal(BAD_REQUEST, refusals)
    },
  },

  wellness_sources: {
    GET: (asked): WellnessSources => {
      const id = asked.query.source_member_id
      const isAsked = (entry: WellnessDeviceEntry) => !id || sourceOf(entry.id) === id
      return Object.fromEntries(typeIds.map((type) => [type, entriesOf(asked, type).filter(isAsked)]))
    },
  },
  set_primary_source: { PUT: (asked) => { choose(asked, asked.ids[0]!, { import_data: true, primary: true }) } },
  update_wellness_device_data_type: {
    PATCH: (asked) => { choose(asked, asked.ids[0]!, asked.body as { import_data: boolean, primary: boolean }) },
  },
  update_wellness_device: {
    POST: (asked) => {
      for (const type of typeIds) {
        const own = entriesOf(asked, type).filter(({ id }) => sourceOf(id) === asked.ids[0])
        for (const { id, primary } of own) {
          choose(asked, String(id), { import_data: !!asked.body.import_data, primary })
        }
      }
    },
  },

  human_api_connect: { POST: finishConnecting },
  human_api_sources: {
    POST: (asked) => {
      const { sources } = wellnessOf(asked)
      const answer = structuredClone(sources)
      // What is new is told once.
      sources.new_added_sources = []
      return answer
    },
  },
  human_api_medical_sources: { POST: medicalSources },
  medical_record_consent_required: { GET: (asked) => ({ approval_required: wellnessOf(asked).records.needConsent }) },
  human_api_medical_terms: { POST: (asked) => { wellnessOf(asked).records.needConsent = false } },
  delete_source_data: { DELETE: removeSource },
  dynosense_login: {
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
      const isApple = (one: HealthDataSource) => one.source.name === APPLE_DEVICE_NAME
      if (!own.sources.connected_sources.some(isApple)) own.sources.connected_sources.push(sampleSources().connected_sources.find(isApple)!)
    },
  },
}

/** In a frame it reports by messages, in the phone's browser by the addresses that it was given. */
const connectPage = () => `<!doctype html>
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
const offers = ${JSON.stringify({
  medical: recordsOnOffer.map(({ id, source: { name } }) => [`Connect ${name}`, `add-${id}`]),
  wellness: [
    ...onOffer.map(({ id, source: { name } }) => [`Connect ${name}`, `add-${id}`]),
    ...sampleSources().connected_sources.filter(({ source: { source: origin } }) => origin === HUMAN_API)
      .map(({ id, source: { name } }) => [`Disconnect ${name}`, `remove-${id}`]),
  ],
})}
for (const [text, way] of [...offers[query.get('mode')], ['Close']]) {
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

export const pages: Pages = {
  'aggregator/embed': connectPage,
  'aggregator/blank/hc-finish': () => 'Back to the app',
  'aggregator/blank/hc-close': () => 'Back to the app',
}
