import { expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import '@/core/constants/orvia_values'
import { EDIT, validatedPermissions, VIEW } from '../permissions/grants'
import { useGrants } from './useGrants'

Orvia.service('kinfoldService', () => ({ getKinfoldTerm: async () => 'Circle' }) as never)
Orvia.service('modalService', () => ({ open: () => ({ result: Promise.reject(new Error('left')) }) }) as never)

test('a part of the health summary that needs more than the member wants is shared by no other name', async () => {
  const [summary, allergy, vital, labs] = [3, 4, 13, 14]
  const vitals = { id: vital, display_text: 'Vitals', dependency: { [EDIT]: [{ id: labs, permission: VIEW, display_text: 'Labs' }] } }
  const grants = useGrants(() => {}, () => {})
  const refusal = { result: Promise.reject('refused' as never) }
  const ask = vi.spyOn(Orvia.services.modalService, 'open').mockReturnValueOnce(refusal as never)
  grants.start([
    { id: 1, display_text: 'All' }, { id: labs, display_text: 'Labs' },
    { id: summary, display_text: 'Health Summary', sub_categories: [{ id: allergy, display_text: 'Allergies' }, vitals] },
  ], { [allergy]: EDIT })
  await grants.change(vitals, EDIT)
  expect(validatedPermissions(grants.selected)).toEqual({ [allergy]: EDIT })
  ask.mockRestore()
})

test.each([
  ['with all its parts', {}, { 3: VIEW, 4: VIEW, 13: VIEW }],
  ['and takes nothing from a part that is shared further', { 4: EDIT }, { 4: EDIT, 13: VIEW }],
])('the health summary is shared where another section needs it, %s', async (_, given, summary) => {
  const ask = vi.spyOn(Orvia.services.modalService, 'open').mockReturnValueOnce({ result: Promise.resolve() } as never)
  const needed = [{ id: 3, permission: VIEW, display_text: 'Health Summary' }]
  const visits = { id: 30, display_text: 'Visits', dependency: { [VIEW]: needed } }
  const parts = [{ id: 4, display_text: 'Allergies' }, { id: 13, display_text: 'Vitals' }]
  const grants = useGrants(() => {}, () => {})
  grants.start([{ id: 2, display_text: 'Claims' }, { id: 3, display_text: 'Health Summary', sub_categories: parts }, visits], given)
  await grants.change(visits, VIEW)
  expect(validatedPermissions(grants.selected)).toEqual({ 30: VIEW, ...summary })
  ask.mockRestore()
})

test.each([
  { shares: 'the summary alone', of: (summary: number) => ({ [summary]: VIEW }) },
  { shares: 'its parts as well', of: (summary: number, allergy: number) => ({ [summary]: VIEW, [allergy]: VIEW }) },
])('a question that is left without an answer takes no access away, whether it came with the page or with a change: $shares', async ({ of }) => {
  const [summary, allergy, labs] = [3, 4, 14]
  const ask = vi.spyOn(Orvia.services.modalService, 'open')
  const save = vi.fn()
  const grants = useGrants(save, () => {})
  const needed = [{ id: labs, permission: VIEW, display_text: 'Labs' }]
  const whole = {
    id: summary, display_text: 'Health Summary', sub_categories: [{ id: allergy, display_text: 'Allergies' }],
    dependency: { [VIEW]: needed, [EDIT]: needed },
  }
  grants.start([{ id: labs, display_text: 'Labs' }, whole], of(summary, allergy))
  await new Promise((end) => { setTimeout(end) })
  await grants.change(whole, EDIT)
  expect(validatedPermissions(grants.selected)).toEqual({ [summary]: VIEW, [allergy]: VIEW })
  expect(save).not.toHaveBeenCalled()
  expect(ask).toHaveBeenCalledTimes(2)
  ask.mockRestore()
})

test.each([['agrees', () => Promise.resolve()], ['refuses', () => Promise.reject('refused' as never)]])(
  'a save that fails while a question is open still shows what is shared once the member %s', async (_, answer) => {
    const [doctors, labs] = [OV_CONSTANTS.SECTIONS_MAP.doctors, 14]
    const sections = [{ id: doctors, display_text: 'Providers' }, { id: labs, display_text: 'Labs' }]
    const save = vi.fn()
    const grants = useGrants(save, () => {})
    const ask = vi.spyOn(Orvia.services.modalService, 'open').mockImplementationOnce((() => {
      grants.start(sections, { [labs]: VIEW })
      return { result: answer() }
    }) as never)
    grants.start(sections, {})
    await grants.change(sections[0]!, EDIT)
    expect(validatedPermissions(grants.selected)).toEqual({ [labs]: VIEW })
    expect(save).not.toHaveBeenCalled()
    ask.mockRestore()
  })
