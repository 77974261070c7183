/*
 * Checks which button a provider's connection status leads to, and what each button then opens.
 * Navigation and dialogs are spied on instead of run, so the tests read the calls to see where a
 * press would lead. The statuses come from small builders, which start from a connected provider
 * with one authorized location and let each case change what matters to it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import '@/services'
import type { KinfoldSectionPermissions } from '@/core/guard/sectionPermissions'
import '@/shared/commonUtils/later'
import '@/modules/my_chart/myChartUtils'
import './mrcUtils'
import type { MrcStatus } from './recordConnections'

const { ACCUMULATED_DOCTOR_PROFILE_STATUS: S, MRC_STATUS: { en: BUTTONS } } = OV_CONSTANTS
const { commonUtils, mrcUtils } = Orvia.services
/**
 * `read` is granted in both cases; `all` is what separates those who may change doctors from mere
 * readers.
 */
const rights = (all: boolean) => ({ doctors: { all, read: true } }) as KinfoldSectionPermissions
const place = (more: Partial<MrcStatus['location_mrc_support_map'][0]> = {}) =>
  ({ is_authorized: true, no_portal: false, is_supported: true, ...more })
/**
 * A location that the member could still authorize.
 */
const OPEN = place({ is_authorized: false })
/**
 * Both codes get the same value, and `more` comes last, so a case can override any default, the
 * codes included.
 */
const status = (code: number, more: Partial<MrcStatus> = {}): MrcStatus => ({
  accumulated_status: code, mrc_status: code, location_mrc_support_map: [place()], is_connected: true, is_mychart_enabled: false, ...more,
})

const NONE = undefined
// Each row gives the button for someone with all rights and then the one for a reader. A reader
// without an entry gets no button.
test.each<[string, MrcStatus, isPractice: boolean, all: keyof typeof BUTTONS | undefined, reader?: keyof typeof BUTTONS]>([
  ['connected', status(S.ACCEPTED), false, 'VIEW_AUTHORIZED_CONNECTIONS'],
  ['one location open', status(S.ACCEPTED, { location_mrc_support_map: [place(), OPEN] }), false, 'VIEW_CONNECTIONS'],
  ['authorized, nothing has come yet', status(S.PENDING, { is_connected: false }), false, 'VIEW_CONNECTIONS'],
  ['the same at a practice', status(S.PENDING, { is_connected: false }), true, 'VIEW_AUTHORIZED_CONNECTIONS'],
  ['waits for credentials', status(S.NEED_CREDENTIALS_NO_PORTAL, { is_connected: false }), true, 'ADD_LOGIN_CREDENTIALS'],
  ['not connected', status(S.NOT_CONNECTED, { location_mrc_support_map: [OPEN] }), false, 'GET_MEDICAL_RECORDS', 'GET_MEDICAL_RECORDS'],
  ['not connected, nothing left to authorize', status(S.NOT_CONNECTED), false, NONE],
  ['provider unknown to the platform', status(S.PROVIDER_NOT_CONNECTED), false, 'GET_MEDICAL_RECORDS', 'GET_MEDICAL_RECORDS'],
  ['the client’s portal has them', status(S.PROVIDER_NOT_CONNECTED, { is_mychart_enabled: true }), false, NONE],
])('%s', (_, given, is_practice, all, reader) => {
  const buttons = (mayChange: boolean) => mrcUtils.getMRCButtonText(given, { is_practice, result_object: { id: 1 } }, rights(mayChange))
  // A missing name stands for an empty list, so the absence of a button is checked as well.
  expect([buttons(true), buttons(false)]).toEqual([all, reader].map((name) => name ? [BUTTONS[name]] : []))
})

const go = vi.spyOn(router.stateService, 'go').mockResolvedValue(undefined as never)
const release = vi.spyOn(commonUtils, 'openMedicalRecordModal').mockReturnValue(undefined)
const unsupported = vi.spyOn(commonUtils, 'openUnsupportedOrUnknownPortalModal').mockReturnValue(undefined as never)
// Forgets the calls of the test before but keeps the stubbed results, so the spies can be set up
// once for the whole module.
beforeEach(() => { vi.clearAllMocks() })

/**
 * Presses a button for practice 7, which isn't connected unless `given` says otherwise.
 */
const press = (button: keyof typeof BUTTONS, given: Partial<MrcStatus>, isShared = true, needsForm = false) =>
  mrcUtils.openGetMedicalRecordsButton(
    BUTTONS[button], { is_practice: true, result_object: { id: 7 } }, status(S.NOT_CONNECTED, given), isShared, true, needsForm)

test('a lab’s credentials are those of its organisation', () => {
  // The parent organisation's id 3 replaces the practice's own 7.
  press('ADD_LOGIN_CREDENTIALS', { parent_organization: 3 })
  press('VIEW_CONNECTIONS', { is_lab: true })
  expect(go.mock.calls.map(([state, params]) => [state, params])).toMatchObject([
    ['portal_doctors_list', { providerId: 3, isFacility: true }], ['medical_connection_list', { tab: 'labs' }],
  ])
})

test('records are asked for where there is a portal that can be read', () => {
  // One supported location is enough to open the release, even though it has no portal. The flag
  // can also be the text 'false', which a plain truth test would take for true.
  press('GET_MEDICAL_RECORDS', { location_mrc_support_map: [place({ no_portal: true }), place({ is_supported: 'false' })] })
  expect(release).toHaveBeenCalledOnce()
  // With no supported location left, the other dialog opens for practice 7.
  press('GET_MEDICAL_RECORDS', { location_mrc_support_map: [place({ is_supported: 'false' })] })
  expect(unsupported).toHaveBeenCalledWith(7, true)
})

// The columns are the edition, the right to decide on sharing, the pages that open, and how often
// the connect dialog opens.
test.each([
  ['the edition that has them', OV_CONSTANTS.THEME_NAME.BROOKHALE, true, ['client_authorization', 'client_data_sharing'], 0],
  ['whoever may not decide on sharing', OV_CONSTANTS.THEME_NAME.BROOKHALE, false, ['client_authorization'], 1],
  ['any other edition', OV_CONSTANTS.THEME_NAME.ORVIA, true, [], 2],
])('before the client’s portal come its form and the consent to share: %s', (_, edition, all, pages, dialogs) => {
  // The edition is global, so it is put back before the expectation, where a failure would
  // otherwise leave it changed for later tests.
  const { APP_PORTAL } = window.THEME_CONSTANTS
  window.THEME_CONSTANTS.APP_PORTAL = edition
  Orvia.rootScope.kinfoldSectionPermissions = { dataSharing: { all, read: true } } as never
  const connect = vi.spyOn(Orvia.services.myChartUtils, 'openConnectMychartModal').mockResolvedValue()
  // The first press still needs the form and the second doesn't; sharing is not yet agreed to in
  // either. With all rights this gives the form page, then the consent page and no dialog. Without
  // them the second press goes on to the dialog, and in another edition both do.
  press('GET_MEDICAL_RECORDS', { is_mychart_enabled: true }, false, true)
  press('GET_MEDICAL_RECORDS', { is_mychart_enabled: true }, false)
  window.THEME_CONSTANTS.APP_PORTAL = APP_PORTAL
  expect([go.mock.calls.map(([state]) => state), connect.mock.calls.length]).toEqual([pages, dialogs])
})

test('the way to records in a hub opens though the settings that name its portal can\'t be read', async () => {
  const { dynamicSettingsService, modalService } = Orvia.services
  // The features load but are empty, and the member's settings fail with 503, so neither can
  // supply a name for the portal.
  vi.spyOn(dynamicSettingsService, 'clientFeatures').mockResolvedValue({})
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockRejectedValue({ status: 503 })
  const open = vi.spyOn(modalService, 'open').mockReturnValue({} as never)
  await mrcUtils.initiateConnectionHubFlow({ connection_hub_id: 'velmont' })
  // The hub's id is passed on unchanged, and the portal gets the general name 'Patient Portal'.
  expect(open.mock.lastCall?.[0].resolve).toEqual({ connection_hub_id: 'velmont', portal: 'Patient Portal' })
})
