import { expect, test } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/core/constants/orvia_values'
import { EDIT, validatedPermissions, VIEW } from '../permissions/grants'
import { useGrants } from './useGrants'

Orvia.service('kinfoldService', () => ({ getKinfoldTerm: async () => 'Circle' }) as never)
Orvia.service('modalService', () => ({ open: () => ({ result: Promise.reject(new Error('Cancel')) }) }) as never)

test('a part of the health summary that needs more than the member wants is shared by no other name', async () => {
  const [summary, allergy, vital, labs] = [3, 4, 13, 14]
  const vitals = { id: vital, display_text: 'Vitals', dependency: { [EDIT]: [{ id: labs, permission: VIEW, display_text: 'Labs' }] } }
  const grants = useGrants(() => {}, () => {})
  grants.start([
    { id: 1, display_text: 'All' }, { id: labs, display_text: 'Labs' },
    { id: summary, display_text: 'Health Summary', sub_categories: [{ id: allergy, display_text: 'Allergies' }, vitals] },
  ], { [allergy]: EDIT })
  await grants.change(vitals, EDIT)
  expect(validatedPermissions(grants.selected)).toEqual({ [allergy]: EDIT })
})
