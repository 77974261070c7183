/*
 * Runs the attestation page with mocked services and checks two troubled endings: an answer that
 * gets lost though the child was added, and a member who leaves while the signature is being sent.
 * The defaults set before each test cover what the page loads, and the tests replace only what
 * they are about.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { runController } from '@/core/screens'
import '@/services'
import '@/shared/commonUtils/later'
import '../kinfoldFactory'
import '../kinfoldService'
import { addParentAttestationCtrl } from './addParentAttestationCtrl'

const { commonUtils, dynamicSettingsService, kinfoldService } = Orvia.services
/**
 * A gateway timeout leaves open whether the platform has stored the signature. The second test
 * reuses its response with status 400 for a clear refusal.
 */
const lost = new ApiError(504, { status: 504, data: {}, config: { url: '', method: 'POST', params: {} } })

beforeEach(() => {
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockResolvedValue({} as never)
  vi.spyOn(kinfoldService, 'getKinfoldTerm').mockResolvedValue('Kinfold')
  vi.spyOn(kinfoldService, 'getAgeOfConsent').mockResolvedValue(13)
  vi.spyOn(kinfoldService, 'getKinfoldRelationshipChoices').mockResolvedValue([])
})

test('a child whom the platform knows by the username keeps its names there, and is found when the answer gets lost', async () => {
  const known = { username: 'mary', relation_category: 'Children', status: 'ATTESTATION_SIGNED' }
  vi.spyOn(kinfoldService, 'getKinfoldSwitchChoices').mockResolvedValue([
    { ...known, id: 2, relationship: 'daughter', display_text: 'Mary Ann Marsh' }])
  // The child is missing from the first two answers and present from the third on.
  vi.spyOn(kinfoldService, 'getKinfoldMembers').mockResolvedValueOnce([]).mockResolvedValueOnce([])
    .mockResolvedValue([{ ...known, first_name: 'Mary Ann' }])
  // Each attempt fails, so the thanks expected below can only come from finding the child in the
  // list.
  const sign = vi.spyOn(kinfoldService, 'addParentAttestation').mockRejectedValue(lost)
  const thank = vi.spyOn(commonUtils, 'thumbsUpModal').mockReturnValue(undefined as never)

  // The draft has nothing but the username, so name and category have to come from the switch
  // choices.
  const { scope, vm } = runController(addParentAttestationCtrl, { params: { draft: { related_member_username: 'mary' } } })
  const page = vm as addParentAttestationCtrl
  await vi.waitFor(() => expect(page.page.data).toBeDefined())
  Object.assign(page, { isAccepted: true, signatureData: 'data:image/png;base64,AAAA' })
  void page.submit()
  await vi.waitFor(() => expect(thank.mock.calls[0]?.[0]).toContain('Mary'))
  // The comparison is exact: a single request, no names of the child in it, and the signature
  // without its data URL prefix.
  expect(sign.mock.calls).toEqual([[{ related_member_username: 'mary', relation_category: 'Children', signature: 'AAAA' }]])
  scope.stop()
})

test.each([
  ['is there again once that was refused', false],
  ['never opens for a child who has been added', true],
])('whoever leaves while the signature is on its way and comes back: the page %s', async (_, isAdded) => {
  Orvia.rootScope.notification = { next() {} }
  const draft = { invitee_first_name: 'Lea', relation_category: 'Children' }
  let arrive = () => {}
  // The promise stays open until `arrive` is called. Its executor runs at once, so `arrive` is
  // already replaced when the page signs.
  vi.spyOn(kinfoldService, 'addParentAttestation').mockReturnValue(new Promise((added, refused) => {
    arrive = () => isAdded ? added({}) : refused(new ApiError(400, { ...lost.response!, status: 400 }))
  }))
  const first = runController(addParentAttestationCtrl, { params: { draft } })
  const signed = first.vm as addParentAttestationCtrl
  await vi.waitFor(() => expect(signed.page.data).toBeDefined())
  Object.assign(signed, { isAccepted: true, signatureData: 'data:image/png;base64,AAAA' })
  const sent = signed.submit()
  // Stopping the scope stands for leaving the page while the request is still open.
  first.scope.stop()

  const { scope, vm } = runController(addParentAttestationCtrl, { params: {} })
  const { page } = vm as addParentAttestationCtrl
  // Gives the second page time to load. Without the wait, its data would be missing in any case
  // and the check would prove nothing.
  await new Promise((later) => { setTimeout(later, 20) })
  expect(page.data).toBeUndefined()
  arrive()
  await sent
  await new Promise((later) => { setTimeout(later, 20) })
  // After a refusal the page has its data, and after a success it stays without.
  expect(!page.data).toBe(isAdded)
  scope.stop()
})
