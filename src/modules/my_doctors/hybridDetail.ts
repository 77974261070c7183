import { recordsOf } from '@/core/rest/recordsOf'
import type { FacilityPracticeLocation, FacilityRecord, HybridDetail, ProviderRecord } from '@/shared/records/providerRecords'

type Values = Record<string, unknown>
const isRecord = (value: unknown): value is Values => Object.prototype.toString.call(value) === '[object Object]'

/** Deep merge of `over` into `base`. Lists merge by index, and missing values keep those of `base`. */
function laidOver(base: unknown, over: unknown, nullCounts: boolean): unknown {
  if (over === undefined || (over === null && !nullCounts)) return base
  if (Array.isArray(base) && Array.isArray(over)) {
    return Array.from({ length: Math.max(base.length, over.length) }, (_, at) => laidOver(base[at], over[at], nullCounts))
  }
  if (!isRecord(base) || !isRecord(over)) return over
  const keys = new Set([...Object.keys(base), ...Object.keys(over)])
  return Object.fromEntries([...keys].map((key) => [key, laidOver(base[key], over[key], nullCounts)]))
}

/** `lists` aren't merged, as their entries don't match by index: those of the provider-search service replace the platform's. */
function merged<Detail extends object>(known: Detail, found: object, lists: (keyof Detail)[], nullCounts: boolean): Detail {
  const rest = { ...known }
  for (const list of lists) if ((found as Partial<Record<keyof Detail, unknown[]>>)[list]?.length) delete rest[list]
  return laidOver(rest, found, nullCounts) as Detail
}

export const providerDetail = (known: ProviderRecord, found: HybridDetail<ProviderRecord>): ProviderRecord =>
  merged(known, found, [
    'accepted_insurances', 'certifications', 'fellowships', 'internships', 'languages', 'practice_locations', 'specialities',
  ], true)

export function facilityDetail(known: FacilityRecord, found: HybridDetail<FacilityRecord>): FacilityRecord {
  const completed = (place: FacilityPracticeLocation) => {
    const namesakes = ({ practice_locations }: HybridDetail<FacilityRecord>) =>
      recordsOf(practice_locations).filter(({ name }) => name === place.name)
    const candidates = namesakes(known)
    // Match locations that share a name by id. Otherwise members would call the wrong one.
    const isOnly = candidates.length === 1 && namesakes(found).length === 1
    return {
      ...isOnly ? candidates[0] : candidates.find(({ practice_location_id: id }) => id && id === place.practice_location_id),
      ...Object.fromEntries(Object.entries(place).filter(([, value]) => value !== null)),
    }
  }
  return merged(known, { ...found, practice_locations: recordsOf(found.practice_locations).map(completed) },
    ['accepted_insurances', 'practice_locations', 'specialities'], false)
}
