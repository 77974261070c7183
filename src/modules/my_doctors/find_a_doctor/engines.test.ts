import { expect, test, vi } from 'vitest'
import type { Services } from '@/core/orvia'
import { askPlatformInstead } from './engines'

const specialties = [
  { id: 3, name: 'Emergency Care' }, { id: 5, name: 'Dermatology' }, { id: 8, name: 'Orthopedics', sub_specialities: [{ id: 81, name: 'Hand Surgery' }] },
]
test.each([
  ['a speciality and a part of one', ['Dermatology', 'Hand Surgery'], { speciality: [5, 81] }],
  ['one that has another name there', ['Emergency Department'], { speciality: [3] }],
  ['one that the platform doesn’t know', ['Sleep Medicine'], { search: 'Sleep Medicine' }],
])('virtual visits are looked for on the platform, and with them %s', async (_, specialityName, asked) => {
  const doctorSearch = vi.fn(async () => ({ count: 0, results: [] }))
  const services = { doctorsService: { doctorSearch, getSpecialties: async () => ({ specialties }) } } as unknown as Services
  await askPlatformInstead(services, { form: { specialityName }, request: { in_person_or_virtual: [2] }, context: { locationText: '' } }, 1)
  expect(doctorSearch).toHaveBeenCalledWith({ in_person_or_virtual: [2], page: 1, ...asked })
})
