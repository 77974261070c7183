import { recordsOf } from '@/core/rest/recordsOf'
import { searchable } from '@/core/texts/contains'
import { toTitleCase } from '../filters/toTitleCase'
import { placeLines } from './placeLines'
import type { ProviderRecord } from './providerRecords'

/** The entries that share their name with another one of the list. */
export function namesakes<One>(list: One[], nameOf: (one: One) => string): Set<One> {
  const names = list.map((one) => searchable(nameOf(one)).trim())
  return new Set(list.filter((_, at) => names.indexOf(names[at]!) !== names.lastIndexOf(names[at]!)))
}

/** Lines below a provider in a choice field, to tell namesakes apart. */
export function providerLines({ practice_locations, specialities }: Pick<ProviderRecord, 'practice_locations' | 'specialities'>): string[] {
  const speciality = recordsOf(specialities).map(({ name }) => toTitleCase(name)).join(', ')
  return [...speciality ? [speciality] : [], ...placeLines(recordsOf(practice_locations)[0]?.address ?? {})]
}
