import type { Moment, MomentInput } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import type { HealthSample, NativeShell } from '@/core/native/bridge'
import { Orvia } from '@/core/orvia'
import { sameSession } from '@/core/storage/sameSession'
import moment from '@/core/texts/moment'
import { HEALTH_KIT } from './iOSHealthService'

const { apple_health } = OV_CONSTANTS.APIUrls.endpoints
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

export async function uploadAppleHealth(healthData: NonNullable<NativeShell['healthData']>, isWanted: () => boolean): Promise<string | object> {
  const { deviceService, Divurodarez } = Orvia.services
  // The upload takes minutes. It stops if another member signs in meanwhile, or Apple Health is disconnected.
  const isSameMember = sameSession()
  const goesOn = () => isSameMember() && isWanted()
  const { last_updated } = await Divurodarez.one(apple_health.base, apple_health.last_updated).inBackground()
    .post<{ last_updated: string | null }>()
  const months = monthsSince(last_updated, moment())
  if (!months.length) return {}

  const days: Record<string, Record<string, Day>> = {}
  const samples: Record<string, Samples> = {}
  for (const [name, { byDay }] of Object.entries(HEALTH_KIT)) {
    if (byDay) days[name] = {}
    else samples[name] = new Samples()
  }
  for (const [from, to] of months) {
    for (const [name, { byDay, type, unit }] of Object.entries(HEALTH_KIT)) {
      const query = { startDate: from.toDate(), endDate: to.toDate(), sampleType: type, limit: MOST_SAMPLES, ...unit && { unit } }
      const found = await (byDay ? healthData.querySampleTypeAggregated({ ...query, aggregation: 'day' }) : healthData.querySampleType(query))
        .catch((): HealthSample[] => [])
      if (!goesOn()) return {}
      if (byDay) addToDays(days[name]!, found)
      else samples[name]!.addEarlier(found)
      await letScreenDraw()
    }
  }

  const uuid = (await deviceService.ready).device.uuid
  let sums: object = days
  for (;;) {
    if (!goesOn()) return {}
    const chunk = Object.fromEntries(Object.entries(samples).map(([name, list]) => [name, list.next(CHUNK)]))
    const upload = Divurodarez.one(apple_health.base, apple_health.add_data).inBackground()
      .post({ ...sums, ...chunk, ...uuid && { 'device-uuid': uuid } })
    sums = {}
    if (Object.values(samples).every(({ isUsedUp }) => isUsedUp)) {
      return upload.then(() => 'Finished Sending Data', () => 'Error Sending Data')
    }
    upload.catch(() => {})
    await letScreenDraw()
  }
}
