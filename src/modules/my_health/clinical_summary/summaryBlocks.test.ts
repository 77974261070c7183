import { afterEach, expect, test, vi } from 'vitest'
import '@/services'
import '@/shared/filters/dates'
import '@/shared/filters/numbers'
import { OV_CONSTANTS } from '@/core/constants'
import { sectionPermissions } from '@/core/guard/sectionPermissions'
import { Orvia } from '@/core/orvia'
import moment from '@/core/texts/moment'
import { CLINICAL_KINDS } from '../modals/clinicalForms'
import type { ClinicalSummary, SummaryAllergy } from './clinicalSummary'
import { emptySections } from './emptySections'
import { summaryBlocks } from './summaryBlocks'
import type { SummaryView } from './summaryBlocks'

const tomorrow = moment().add(1, 'day').format()
const overview = (summary: Partial<ClinicalSummary['summary']>): ClinicalSummary => ({
  use_care_need_old_flow: false, summary,
  extra_data: { has_allergies: false, has_prescriptions: false, has_insurance_or_medical_connection: false },
})
const view = (changes: Partial<SummaryView> = {}): SummaryView => ({
  rights: sectionPermissions({}, true), isNewer: false, hasAllBlocks: true, hasJourneys: true, familyHasNoDiagnoses: false,
  hidesProviders: () => false, openCareNeed() {}, openCarePlan() {}, openMedicine() {}, editDiagnosis() {}, ...changes,
})
const block = (id: string, summary: Partial<ClinicalSummary['summary']>, changes?: Partial<SummaryView>) =>
  summaryBlocks(overview(summary), view(changes)).find((one) => one.id === id)

test('procedures are split at today, and stand with surgeries where the newer service is on', () => {
  const procedures = [{ type: 'Eye Exam', date: '2020-02-03' }, { type: 'X-Ray', date: tomorrow }]
  expect([block('historicalProcedures', { procedures })?.rows.length, block('upcomingProcedures', { procedures })?.rows[0]?.().title])
    .toEqual([1, 'X-Ray'])
  const surgeries = [{ type: 'Cast', date: '2021-02-03' }]
  procedures.push({ type: 'CAST', date: '2021-02-03T00:00:00' })
  expect(block('combineSurgeriesAndProcedures', { procedures, surgeries }, { isNewer: true })?.rows.map((row) => row().title))
    .toEqual(['X-Ray', 'Cast', 'Eye Exam'])
  const rights = sectionPermissions({ [OV_CONSTANTS.SECTIONS_MAP.surgery]: OV_CONSTANTS.KINFOLD_READ_PERMISSION }, false)
  expect(block('combineSurgeriesAndProcedures', { procedures, surgeries }, { isNewer: true, rights })?.rows).toHaveLength(1)
})

test.each([
  [{ name: 'Height', value: 168, unit: 'cm' }, '5\'6"'], [{ name: 'Temperature', value: 36.9, unit: 'Celsius' }, '98.4 °F'],
  [{ name: 'Temperature', value: 98.6, unit: '&deg;F' }, '98.6 °F'], [{ name: 'Blood Pressure', value: '128/82', unit: 'mmHg' }, '128/82 mmHg'],
  [{ name: 'Pain', value: 0, unit: 'of 10' }, '0 of 10'], [{ name: 'Body Temperature', value: 98.6, unit: '[degF]' }, '98.6 °F'],
  [{ name: 'Fundal Height', value: '28', unit: 'cm' }, '28 cm'], [{ name: 'Weight-for-Height Percentile', value: 42 }, '42'],
  [{ name: 'Waist-to-Height Ratio', value: 0.52 }, '0.52'], [{ name: 'Weight-for-Height Z-Score', value: -1.2 }, '-1.2'],
])('a reading of %j shows as %s', (result, reading) => {
  expect(block('vitals', { vitals: [{ result }] })?.rows[0]?.().reading).toBe(reading)
})

test('readings and visits show their day, also where it began before UTC did', () => {
  vi.stubEnv('TZ', 'Asia/Tokyo')
  const daysOf = (date: string) => [
    block('vitals', { vitals: [{ date, result: { name: 'Heart Rate', value: 64 } }] }),
    block('encounters', { encounters: [{ description: 'Sick Visit', encounter_date: date }] }),
  ].map((one) => one?.rows[0]?.().facts.at(-1)?.[1])
  expect(['2026-12-23T15:00:00', '2026-12-23T15:00:00Z', '2026-12-24'].flatMap(daysOf)).toEqual(Array(6).fill('12/24/2026'))
  vi.unstubAllEnvs()
})

/** The time sent for a record that is added in `zone`, at 15:00 UTC on December 20. */
async function enter(kind: 'immunization' | 'historicalProcedure', zone: string, timestamp: string) {
  vi.useFakeTimers({ now: new Date('2025-12-20T15:00:00Z'), toFake: ['Date'] })
  vi.stubEnv('TZ', zone)
  const add = vi.fn()
  const form = { immunization: { id: 3 }, immunization_dates: [{ timestamp }], physicianId: { id: 1 }, procedure: { id: 2 }, timestamp }
  await CLINICAL_KINDS[kind]!.save({ clinicalSummaryService: { addImmunization: add, addProcedure: add } } as never, form as never)
  const [{ immunization_dates: [date] = [], timestamp: time }] = add.mock.calls[0]!
  return date ?? time
}
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

test('a vaccination that was entered in New York is of the same day in Honolulu', async () => {
  const date = await enter('immunization', 'America/New_York', '2025-12-15')
  vi.stubEnv('TZ', 'Pacific/Honolulu')
  expect(block('immunizations', { immunizations: [{ name: 'Hepatitis B', date }] })?.rows[0]?.().facts.at(-1)?.[1]).toBe('12/15/2025')
})

test.each([
  ['a vaccination of today, before noon in UTC', 'immunization', 'Pacific/Guam', '2025-12-21', '2025-12-20T14:00:00'],
  ['a vaccination where noon in UTC is on the next day', 'immunization', 'Pacific/Auckland', '2025-12-15', '2025-12-14T11:00:00'],
  ['a procedure of today, which isn\'t an upcoming one', 'historicalProcedure', 'America/New_York', '2025-12-20', '2025-12-20T05:00:00'],
] as const)('%s keeps the first moment of its day', async (_, kind, zone, day, sent) => { expect(await enter(kind, zone, day)).toBe(sent) })

test('the month of a surgery, the day of a dose and the day something is due are the same everywhere', () => {
  vi.stubEnv('TZ', 'America/Chicago')
  const date = '2027-02-01T00:00:00'
  expect([
    block('surgeries', { surgeries: [{ type: 'Cast', date }] }), block('careNeeds', { eligible_care_needs: [{ id: 1, title: 'Flu Shot', due_date: date }] }),
    block('immunizations', { immunizations: [{ name: 'COVID-19', date }] }),
  ].map((one) => one?.rows[0]?.().facts.at(-1)?.[1])).toEqual(['02/2027', '02/01/2027', '02/01/2027'])
  vi.unstubAllEnvs()
})

test('a physician is named, whichever of the two records holds the name', () => {
  const [user, non_user] = [{ first_name: 'Ines', last_name: 'Falk' }, { physician_name: 'Dr. Mayfield' }]
  const surgeries = [{ user, non_user: { physician_name: '' } }, { user: null, non_user }, {}].map((physician) => ({ type: 'Cast', date: '2021-02-03', physician }))
  expect(block('surgeries', { surgeries })?.rows.map((row) => row().facts[0]?.[1])).toEqual(['Ines Falk', 'Dr. Mayfield', 'NA'])
  const procedures = [{ type: 'Cast', date: '2021-02-03' }, { type: 'Cast', date: '2021-02-03', physician: 'Dr. Lowe' }]
  expect(block('combineSurgeriesAndProcedures', { surgeries, procedures }, { isNewer: true })?.rows.map((row) => row().facts[0]?.[1]))
    .toEqual(['Ines Falk', 'Dr. Mayfield', 'Dr. Lowe'])
})

test('an allergy of the member\'s own shows its name, in whatever language the platform calls it "Other"', () => {
  const own = ['Other', 'Otra', 'Latex'].map((name) => ({ name: 'Bee Venom', allergy: { name } })) as SummaryAllergy[]
  expect(block('allergies', { allergies: own })!.rows.map((row) => row().title)).toEqual(['Bee Venom', 'Bee Venom', 'Latex'])
})

test('a record that lacks something takes no other along', () => {
  const rows = block('allergies', { allergies: [{ severity: 'Mild' }, { allergy: { name: 'Latex' } }] as SummaryAllergy[] })!.rows
  expect(rows[0]).toThrow()
  expect(rows[1]!().title).toBe('Latex')
  // Without its name, a diagnosis would be a row with nothing but an age.
  expect(block('diagnosis', { diagnosis: [{ id: 8, name: null as never, diagnosis_age: 33, self_reported: false }] })!.rows).toEqual([])
})

test('who may only read adds nothing, and sees no section without a right', () => {
  const blocks = summaryBlocks(overview({}), view({ rights: sectionPermissions({ 4: 1 }, false) }))
  expect(blocks.every(({ addType }) => !addType)).toBe(true)
  expect(blocks.length).toBeLessThan(13)
  const everything = summaryBlocks(overview({}), view({ rights: sectionPermissions({ 3: 1 }, false) }))
  expect(everything.filter(({ empty }) => empty.includes('[[clickButton]]'))).toEqual([])
  // An empty history doesn't mean that the family has no diagnoses.
  expect(everything.find(({ id }) => id === 'familyHistory')!.empty).toBe('No family health history has been added.')
})

test('a section with procedures to come can be shared; a summary without anything can\'t', () => {
  const nothing = { allergies: [], care_needs: { challenges: [] }, eligible_care_needs: [], procedures: [], vitals: null as never }
  expect(emptySections(overview(nothing), [])).toEqual({ empty: [3, 1, 7, 9, 12], hasData: false })
  expect(emptySections(overview(nothing))).toEqual({ empty: [3, 1, 7, 9], hasData: true })
  expect(emptySections(overview({ ...nothing, procedures: [{ type: 'X-Ray', date: tomorrow }] }), []))
    .toEqual({ empty: [3, 1, 9, 12], hasData: true })
  expect(emptySections(overview(nothing), [], { empty: [3, 12], hasData: true })).toEqual({ empty: [3, 12], hasData: true })
})

test('a helper who may change the medicines alone has nothing to share where there are none', () => {
  vi.spyOn(Orvia.services.kinfoldService, 'isOriginalUser').mockReturnValue(false)
  Orvia.rootScope.kinfoldSectionPermissions = sectionPermissions({ [OV_CONSTANTS.SECTIONS_MAP.medication]: 2 }, false)
  const medications = { active_medications: [], historical_medications: [] }
  expect(emptySections(overview({ medications, allergies: [{ allergy: { name: 'Latex' } }] as SummaryAllergy[] }))).toEqual({ empty: [5], hasData: false })
})
