/*
 * Tests which dialog the state of a member's patient portals leads to, and when the dialogs on
 * medical records stay away. The real modal service runs with empty templates, so the tests read
 * its stack and options and not a rendered page. A stub stands in for the doctors service. Rights
 * and the stack are shared between tests, so each test sets the rights it depends on and the stack
 * is emptied after each.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { provideFiles } from '@/core/screens'
import { PORTAL_LISTS } from '../../../records/portals'
import type { PortalDoctorList } from '../../../records/portals'
import '@/core/storage/appStorage'
import '@/shared/commonUtils'
import '@/shared/commonUtils/later'
import '@/core/modal/modalService'

provideFiles({ template: () => async () => ({ default: {} }), controller: () => undefined })
const { rootScope, services: { commonUtils, modalService } } = Orvia
const doctorsService = {
  getPortalDoctorList: vi.fn(), getConnectionRefusalSurvey: async () => ({ is_survey_completed: false, refusal_survey: [] }),
}
Orvia.service('doctorsService', () => doctorsService as never)

// Dialogs may wait for a timer before they open; with a fake clock the tests can skip that wait.
beforeEach(() => { vi.useFakeTimers() })
afterEach(() => {
  // The stack outlives a test, and a dialog left on it would spoil the next count.
  modalService.dismissAll()
  vi.useRealTimers()
})

const portal = (physicians: string[], practices: string[] = []) => ({
  id: 1, name: 'Portal', physician_names: physicians, practice_names: practices, affected_member_connections: [],
  request_status: 2,
})
/**
 * Has one doctor and no practice, so on its own it counts as one and leads to the credentials
 * dialog, not the list.
 */
const one = portal(['Dr. Ortiz'])
const U = 'unsupported_portals', C = 'credentials_required_portals', W = 'wrong_credentials_portals'
const P = 'practice_pending_credentials'

// Each row gives the lists that aren't empty and the options expected of the one dialog, or
// undefined for none. Two doctors in a single portal count as two, hence the list. A refused
// portal doesn't stop the dialog for a single unsupported one, but one that still needs
// credentials does: 1 + 1 makes 2, and the list opens.
test.each<[string, Partial<PortalDoctorList>, object | undefined, mayConnect?: boolean]>([
  ['nothing to do', { connected_portals: [one, one] }, undefined],
  ['one unsupported', { [U]: [one] }, { controller: 'unsupportedPortalModalCtrl' }],
  ['one unsupported, one refused', { [U]: [one], [W]: [one] }, { controller: 'unsupportedPortalModalCtrl' }],
  ['one unsupported, one to connect', { [U]: [one], [C]: [one] }, { controller: 'FoundDoctorsModalCtrl' }],
  ['one to connect', { [C]: [one] }, { resolve: { doctorName: 'Dr. Ortiz', retry: undefined, portalAttached: true } }],
  ['one refused', { [W]: [portal([], ['Elm'])] }, { resolve: { doctorName: 'Elm', retry: true } }],
  ['one practice', { [P]: [one] }, { resolve: { retry: undefined, portalAttached: false } }],
  ['one with two doctors', { [C]: [portal(['Dr. Ortiz', 'Dr. Hart'])] }, { controller: 'FoundDoctorsModalCtrl' }],
  ['one with two doctors, whom the acting member may not see', { [C]: [portal(['Dr. Ortiz', 'Dr. Hart'])] }, undefined, false],
])('after sign-in, %s', async (_, found, dialog, all = true) => {
  // `read` stays true throughout, so the last row shows that reading alone isn't enough.
  rootScope.kinfoldSectionPermissions = { doctors: { all, read: true } } as never
  // The code under test reads the length of several lists, so those that a row doesn't name have
  // to be present and empty.
  const none = Object.fromEntries(PORTAL_LISTS.map((list) => [list, []]))
  doctorsService.getPortalDoctorList.mockResolvedValue({ ...none, ...found })
  await commonUtils.openDashboardMRCModals()
  vi.advanceTimersByTime(1_000)
  expect(modalService.stack.map(({ options }) => options)).toMatchObject(dialog ? [dialog] : [])
})

test('the release is offered with the right to it alone, and its toast mode ends with it', async () => {
  const rights = (all: boolean) => { rootScope.kinfoldSectionPermissions = { doctors: { all, read: true } } as never }
  rights(false)
  expect(commonUtils.openMedicalRecordModal(5)).toBeUndefined()

  rights(true)
  const modal = commonUtils.openMedicalRecordModal(5)
  expect(rootScope.openToasterOnChallengeComplete).toBe(true)
  // Dismissing rejects or settles the dialog's promise later, so the flag is read after a flush.
  modal!.dismiss('backdrop click')
  await flushPromises()
  expect(rootScope.openToasterOnChallengeComplete).toBe(false)
})

test('whoever refuses is asked why, unless they have gone on before the question comes', async () => {
  await commonUtils.isMedicalConnectionRefusalSurvey(5)
  expect(modalService.stack).toHaveLength(1)
  // Clears the first survey, so that the final count concerns the second call alone.
  modalService.dismissAll()

  // The call notes the current page before its first await. The page therefore has to change after
  // the call and before its answer; mocked earlier, both readings would be the same and the survey
  // would open.
  const asked = commonUtils.isMedicalConnectionRefusalSurvey(5)
  vi.spyOn(router.globals, 'current', 'get').mockReturnValue({ name: 'labs' })
  await asked
  expect(modalService.stack).toHaveLength(0)
})
