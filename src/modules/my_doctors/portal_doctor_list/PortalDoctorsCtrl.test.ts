/*
 * Runs the portal list's controller with a stubbed service and router, and checks which page
 * `connect` opens and with which params.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { runController } from '@/core/screens'
import '@/services'
import { PORTAL_LISTS } from '@/shared/records/portals'
import type { PortalDoctorList } from '@/shared/records/portals'
import '../doctorsService'
import { PortalDoctorsCtrl } from './PortalDoctorsCtrl'

test('after the first portal of a practice, the others are asked for as those of a practice', async () => {
  const go = vi.spyOn(router.stateService, 'go').mockResolvedValue(undefined as never)
  // Neither portal names a physician, and both will sit in a list that needs credentials. Two such
  // rows keep the page from being skipped and make `isMoreConnections` true.
  const portal = (id: number) => ({ id, name: 'Bay', physician_names: [], practice_names: ['Elm'], affected_member_connections: [id], request_status: 2 })
  vi.spyOn(Orvia.services.doctorsService, 'getPortalDoctorList').mockResolvedValue({
    ...Object.fromEntries(PORTAL_LISTS.map((list) => [list, []])) as unknown as PortalDoctorList, credentials_required_portals: [portal(1), portal(2)],
  })
  const vm = runController(PortalDoctorsCtrl, { params: { providerId: '7', isFacility: true } }).vm as PortalDoctorsCtrl
  // The rows are empty until the lists have loaded.
  await flushPromises()
  vm.connect(vm.rows[0]!)
  // `isFacility` has to come from the page's own params here, as `connect` passes no value for it.
  expect(go.mock.lastCall).toMatchObject(['mrc_walkthrough', { providerId: '7', isFacility: true, isMoreConnections: true }, {}])
})
