// Records for the member with hundreds of everything.
import { practices } from './world'
import type { Physician } from './world'

const FIRST = ['Maria', 'Jose', 'Ana', 'Luis', 'Rosa', 'Juan', 'Elena', 'Pedro', 'Sofia', 'Diego', 'Clara', 'Mateo']
const LAST = ['Lopez', 'Adams', 'Baker', 'Carter', 'Diaz', 'Evans', 'Foster', 'Garcia', 'Hughes', 'Irwin', 'Jones', 'Klein']

/** There are 144 names for 150 records, so the last six repeat the first ones. */
export const hundreds = <One>(make: (index: number, first: string, last: string) => One): One[] =>
  Array.from({ length: 150 }, (_, index) => make(index, FIRST[index % 12]!, LAST[Math.floor(index / 12) % 12]!))

const places = Object.values(practices)
const SPECIALITIES = ['Cardiology', 'Dermatology', 'Primary Care', 'Orthopedics', 'Pediatrics']
export const manyDoctors = hundreds((index, first_name, last_name): Physician => ({
  id: 2_000 + index, npi: String(1_304_550_000 + index), first_name, last_name, gender: index % 2 ? 'Male' : 'Female',
  specialities: [SPECIALITIES[index % 5]!], practices: [places[index % places.length]!],
}))
