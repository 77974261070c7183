import { flushPromises } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { claimEobDocCtrl } from './claimEobDocCtrl'

test('a reload finds the document of each claim, and the platform that of a claim which was never opened here', async () => {
  const claims = [{ id: 897, eob_doc: '/897.pdf' }, { id: 896, eob_doc: null }]
  const asked: unknown[] = []
  const claimsFinancialsService = { async getClaimsDetail({ claim_ids }: { claim_ids: number[] }) {
    asked.push(...claim_ids)
    return { results: claims }
  } }
  const open = async (claimID: string, pdfUrl: string | null = null) => {
    const { address } = claimEobDocCtrl({ claimsFinancialsService } as never, { params: { claimID, pdfUrl } })
    await flushPromises()
    return address.data
  }
  await open('900', '/900.pdf')
  await open('898', '/898.pdf')
  const found = []
  for (const id of ['900', '898', '897', '896', '00897A']) found.push(await open(id))
  expect(found).toEqual(['/900.pdf', '/898.pdf', '/897.pdf', null, undefined])
  // Only ids are looked up, not claim numbers.
  expect(asked).toEqual([897, 896])
})
