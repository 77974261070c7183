import type { Moment, MomentInput } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import type { HealthSample, NativeShell } from '@/core/native/bridge'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { sameSession } from '@/core/storage/sameSession'
import { inBrowser } from '@/core/storage/stored'
import moment from '@/core/texts/moment'
import { HEALTH_KIT } from './iOSHealthService'

const { APIUrls: { endpoints: { apple_health } }, settings: { BAD_REQUEST } } = OV_CONSTANTS
/** Statuses of a part that the platform would refuse each time, so the upload goes on with the next one. */
const REFUSED = [BAD_REQUEST, 422]
const MOST_SAMPLES = 1_000_000
const CHUNK = 1_000
const MONTHS = 12

/** The time since the last upload in months, newest first; the twelfth takes whatever is left. The first upload goes back a year. */
export function monthsSince(lastUpdated: MomentInput, now: Moment): [from: Moment, to: Moment][] {
  const months: [Moment, Moment][] = []
  const start = lastUpdated ?? moment(now).subtract(MONTHS, 'months')
  for (let month = 0; month < MONTHS; month++) {
    const [from, next] = [month, month + 1].map((count) => moment.utc(start).add(count, 'months')) as [Moment, Moment]
    if (!from.isBefore(now)) break
    const isLast = month === MONTHS - 1 || !next.isBefore(now)
    months.unshift([from, isLast ? now : next])
    if (isLast) break
  }
  return months
}

interface Day { sum: number, counts: number, max: number, min: number, average: number }
export function addToDays(days: Record<string, Day>, samples: HealthSample[]) {
  for (const { quantity, startDate } of samples) {
    const day = days[startDate.split('T')[0]!] ??= { sum: 0, counts: 0, max: -Infinity, min: Infinity, average: 0 }
    day.sum += quantity
    day.counts++
    day.max = Math.max(day.max, quantity)
    day.min = Math.min(day.min, quantity)
    day.average = day.sum / day.counts
  }
}

/** Samples of one kind, which `next` hands out in parts. Each month stays a list of its own, as there are too many samples to join. */
class Samples {
  #months: HealthSample[][] = []
  #at = 0
  get isUsedUp() { return !this.#months.length }

  addEarlier(samples: HealthSample[]) { if (samples.length) this.#months.unshift(samples) }

  next(count: number) {
    const found: HealthSample[] = []
    while (this.#months.length && found.length < count) {
      const [month] = this.#months
      const some = month!.slice(this.#at, this.#at + count - found.length)
      found.push(...some)
      this.#at += some.length
      if (this.#at < month!.length) continue
      this.#months.shift()
      this.#at = 0
    }
    return found
  }
}

const letScreenDraw = () => new Promise((drawn) => { setTimeout(drawn) })

type HealthData = NonNullable<NativeShell['healthData']>
async function read(healthData: HealthData, name: string, startDate: Date, endDate: Date) {
  const { byDay, type, unit } = HEALTH_KIT[name]!
  const query = { startDate, endDate, sampleType: type, limit: MOST_SAMPLES, ...unit && { unit } }
  const sums = () => healthData.querySampleTypeAggregated({ ...query, aggregation: 'day' })
  try {
    return await (byDay ? sums() : healthData.querySampleType(query))
  } catch (error) {
    if (await healthData.checkAuthStatus(type).catch(String) === 'undetermined') return []
    // A locked phone refuses every query, so the upload ends here: the platform would take the missing readings for none.
    if (!byDay) throw error
    // Sums are also refused when there is nothing to add up. Only a locked phone refuses single readings, too.
    await healthData.querySampleType({ ...query, limit: 1 })
    // The phone may have been unlocked meanwhile.
    return sums().catch(() => [])
  }
}

/** The parts of an upload. The first one has the sums of the days. */
function* partsOf(days: Record<string, Record<string, Day>>, samples: Record<string, Samples>) {
  let sums: object = days
  do {
    yield { ...sums, ...Object.fromEntries(Object.entries(samples).map(([name, list]) => [name, list.next(CHUNK)])) }
    sums = {}
  } while (!Object.values(samples).every(({ isUsedUp }) => isUsedUp))
}

interface Upload {
  from: string | null
  until: string
  /** How many parts have arrived. */
  sent: number
  /** The platform's last update before the next part. If it has moved since, that part has arrived, too. */
  lastUpdated: string | null
}
/** Uploads that were cut off, by member. Their first part has already moved the platform's last update, so the phone keeps how far they came. */
const unfinished = inBrowser<Record<string, Upload | undefined>>('appleHealthUploads', 'device')

export async function uploadAppleHealth(healthData: HealthData, isWanted: () => boolean): Promise<string | object> {
  const { appStorage, deviceService, Divurodarez } = Orvia.services
  // The upload takes minutes. It stops if another member signs in meanwhile, or Apple Health is disconnected.
  const isSameMember = sameSession()
  const goesOn = () => isSameMember() && isWanted()
  const member = appStorage.get<UserInfo>('user_info')?.uuid ?? ''
  const note = (upload?: Upload) => unfinished.set({ ...unfinished.get(), [member]: upload })
  const post = <Answer>(path: string, body?: object) => Divurodarez.one(apple_health.base, path).inBackground().post<Answer>(body)
  const askLastUpdate = async () => (await post<{ last_updated: string | null }>(apple_health.last_updated)).last_updated

  let isRefused = false
  /** Sends what was measured from one time until another. Returns false if there is nothing to send, or the upload was stopped. */
  async function send({ from, sent, until }: Omit<Upload, 'lastUpdated'>) {
    const days: Record<string, Record<string, Day>> = {}
    const samples: Record<string, Samples> = {}
    const months = monthsSince(from, moment(until))
    if (!months.length) return false
    for (const [start, end] of months) {
      for (const [name, { byDay }] of Object.entries(HEALTH_KIT)) {
        if (byDay && sent) continue
        const found = await read(healthData, name, start.toDate(), end.toDate())
        if (!goesOn()) return false
        if (byDay) addToDays(days[name] ??= {}, found)
        else (samples[name] ??= new Samples()).addEarlier(found)
        await letScreenDraw()
      }
    }
    const uuid = (await deviceService.ready).device.uuid
    let part = 0
    for (const data of partsOf(days, samples)) {
      if (part++ < sent) continue
      const lastUpdated = await askLastUpdate()
      if (!goesOn()) return false
      note({ from, until, sent: part - 1, lastUpdated })
      await post(apple_health.add_data, { ...data, ...uuid && { 'device-uuid': uuid } }).catch((error: ApiError) => {
        if (!REFUSED.includes(error.status)) throw error
        isRefused = true
      })
      await letScreenDraw()
    }
    return true
  }

  const lastUpdated = await askLastUpdate()
  // Without a last update, the platform no longer has what arrived before.
  const begun = lastUpdated ? unfinished.get()?.[member] : undefined
  const sent = begun ? begun.sent + Number(begun.lastUpdated !== lastUpdated) : 0
  let from = begun ? begun.from : lastUpdated
  try {
    if (begun && sent) {
      if (!await send({ ...begun, sent })) return {}
      from = begun.until
    }
    do {
      const until = moment().toISOString()
      if (!await send({ from, until, sent: 0 })) return {}
      from = until
      // An iPhone halts apps in the background, so an upload may take long. What was measured meanwhile follows.
    } while (moment().diff(from, 'minutes'))
    note()
    return isRefused ? 'Error Sending Data' : 'Finished Sending Data'
  } catch {
    return 'Error Sending Data'
  }
}
