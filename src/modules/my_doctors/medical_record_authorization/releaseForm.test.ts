import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { runController } from '@/core/screens'
import '@/services'
import '@/shared/commonUtils/later'
import '../doctorsService'
import { MedicalRecordAuthorizationCtrl } from './MedicalRecordAuthorizationCtrl'

const { doctorsService, kinfoldService, profileService } = Orvia.services
vi.spyOn(profileService, 'getProfile').mockResolvedValue({ user: {} } as never)
vi.spyOn(kinfoldService, 'getKinfoldRelationshipChoices').mockResolvedValue([
  { id: 5, display_text: 'Son', category: 'Children' }, { id: 2, display_text: 'Wife', category: 'Spouse' }, { id: 9, display_text: 'Friend', category: 'Others' },
] as never)

test.each([['son', 2], ['Wife', 3], ['Friend', 4], ['Neighbour', 4], [undefined, 4]])(
  'whoever acts for their %s signs as %i, for the one location that is left', async (relation, signer) => {
    Orvia.rootScope.currentUserRelation = relation
    vi.spyOn(doctorsService, 'getDoctorAuthDetails').mockResolvedValue([{
      id: 7, full_name: 'Lena Ortiz', locations: [31, 32, 33].map((id) => ({ id, address: '', connection_possible: id === 32 })),
    }])
    const authorize = vi.spyOn(doctorsService, 'authorizeLocations').mockReturnValue(new Promise(() => {}))
    const vm = runController(MedicalRecordAuthorizationCtrl, { params: { providerId: 7 } }).vm as MedicalRecordAuthorizationCtrl
    await flushPromises()
    vm.signature = 'data:image/png;base64,abc='
    void vm.authorize()
    await flushPromises()
    expect(authorize).toHaveBeenLastCalledWith({ location_list: [32], signature: 'abc=', authorized_by: signer })
  })
