/*
 * Removes the two unconnected portals one after the other and checks when the dialog closes. The
 * question for a reason and the removing request are both stubbed to succeed, so what is left to
 * test is the controller's own count of rows.
 */
import { expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import '@/services'
import '@/shared/commonUtils/later'
import { PORTAL_LISTS } from '@/shared/records/portals'
import type { PortalDoctorList } from '@/shared/records/portals'
import { FoundDoctorsModalCtrl } from './FoundDoctorsModalCtrl'

const { ONE, THREE } = OV_CONSTANTS.PORTAL_REQUEST_STATUSES
const portal = (id: number, request_status: number) =>
  ({ id, name: 'Portal', physician_names: [], practice_names: [], affected_member_connections: [id], request_status })

test('the dialog closes with the last portal that shows, whatever is connected', async () => {
  const { services } = Orvia
  vi.spyOn(services.commonUtils, 'openRemoveConnectionModal')
    .mockReturnValue({ result: Promise.resolve({ reasonId: 2, other: '' }) } as never)
  Orvia.service('doctorsService', () => ({ dismissPortalCredentials: async () => {} }) as never)
  const modalInstance = { result: Promise.resolve(), close: vi.fn(), dismiss: vi.fn() }
  const none = Object.fromEntries(PORTAL_LISTS.map((list) => [list, []])) as unknown as PortalDoctorList
  // Portals 1 and 2 get rows, while 3 is connected and gets none. It must not keep the dialog
  // open.
  const vm = FoundDoctorsModalCtrl(services, {
    portalDoctors: { ...none, practice_pending_on_cx: [portal(1, ONE), portal(2, ONE)], connected_portals: [portal(3, THREE)] }, modalInstance,
  })

  // Portal 2 is still listed after this, so the dialog stays. It then moves up to `found[0]`,
  // which is why the same expression removes it next.
  await vm.remove(vm.found[0]!)
  expect(modalInstance.close).not.toHaveBeenCalled()
  await vm.remove(vm.found[0]!)
  expect(modalInstance.close).toHaveBeenCalledOnce()
})
