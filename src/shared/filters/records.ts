/*
 * Adds filters to `Orvia.filters` that turn records, flags and genders into lists or words for
 * display.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'

const { GENDER } = OV_CONSTANTS
/**
 * Whatever isn't the male value, a missing gender included, gets the female form.
 */
const byGender = (male: string, female: string) => (gender?: unknown): string =>
  translate(gender === GENDER.male ? male : female)

const filters = {
  /** The values of a record; with `addKey` each also has its key as `$key`. */
  toArray(record: unknown, addKey = false): unknown {
    if (record === null || typeof record !== 'object') return record
    if (!addKey) return Object.values(record)
    // An object gets `$key` on itself, not on a copy. The property isn't enumerable, so loops and
    // JSON skip it, and it is configurable so that a second call can set it again. Other values
    // are wrapped: `{ a: 5 }` gives `[{ $key: 'a', $value: 5 }]`.
    return Object.entries(record).map(([$key, $value]) => $value !== null && typeof $value === 'object'
      ? Object.defineProperty($value, '$key', { value: $key, configurable: true }) : { $key, $value })
  },

  // Arrays, null and dates fail the first check and so don't count as empty.
  isEmpty: (value: unknown): boolean => Object.prototype.toString.call(value) === '[object Object]'
    && Object.entries(value as object).every(([key, one]) => key.startsWith('$') || typeof one === 'function'),

  // Only undefined gives the fallback; null reads as "NO".
  yesNo: (value: unknown, fallback?: string): string | undefined =>
    value === undefined ? fallback : translate(value ? 'YES' : 'NO'),

  heShe: byGender(GENDER.pronoun.he, GENDER.pronoun.she),
  hisHer: byGender(GENDER.pronoun.his, GENDER.pronoun.her),
  himHer: byGender(GENDER.pronoun.him, GENDER.pronoun.her),
}

type RecordFilters = typeof filters
declare module '@/core/orvia' { interface Filters extends RecordFilters {} }
Object.assign(Orvia.filters, filters)
