import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { runController } from '@/core/screens'
import '@/services'
import '@/shared/commonUtils/later'
import '../kinfoldFactory'
import '../kinfoldService'
import { addParentAttestationCtrl } from './addParentAttestationCtrl'

const { commonUtils, dynamicSettingsService, kinfoldService } = Orvia.services
const lost = new ApiError(504, { status: 504, data: {}, config: { url: '', method: 'POST', params: {} } })

test('a child whom the platform knows by the username keeps its names there, and is found when the answer gets lost', async () => {
  const known = { username: 'mary', relation_category: 'Children', status: 'ATTESTATION_SIGNED' }
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockResolvedValue({} as never)
  vi.spyOn(kinfoldService, 'getKinfoldTerm').mockResolvedValue('Kinfold')
  vi.spyOn(kinfoldService, 'getAgeOfConsent').mockResolvedValue(13)
  vi.spyOn(kinfoldService, 'getKinfoldRelationshipChoices').mockResolvedValue([])
  vi.spyOn(kinfoldService, 'getKinfoldSwitchChoices').mockResolvedValue([
    { ...known, id: 2, relationship: 'daughter', display_text: 'Mary Ann Marsh' }])
  vi.spyOn(kinfoldService, 'getKinfoldMembers').mockResolvedValue([{ ...known, first_name: 'Mary Ann' }])
  const sign = vi.spyOn(kinfoldService, 'addParentAttestation').mockRejectedValue(lost)
  const thank = vi.spyOn(commonUtils, 'thumbsUpModal').mockReturnValue(undefined as never)

  const { scope, vm } = runController(addParentAttestationCtrl, { params: { draft: { related_member_username: 'mary' } } })
  const page = vm as addParentAttestationCtrl
  await vi.waitFor(() => expect(page.page.data).toBeDefined())
  Object.assign(page, { isAccepted: true, signatureData: 'data:image/png;base64,AAAA' })
  void page.submit()
  await vi.waitFor(() => expect(thank.mock.calls[0]?.[0]).toContain('Mary'))
  expect(sign.mock.calls).toEqual([[{ related_member_username: 'mary', relation_category: 'Children', signature: 'AAAA' }]])
  scope.stop()
})
