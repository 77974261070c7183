/*
 * Checks which buttons, notices and modals a profile offers for a given connection status. The
 * records go through statusIn first, so that function and recordsOfProfile are tested together.
 * Two spies stand in for the modals, and their calls show what would have opened; the section
 * permissions are set to full before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import '@/areas'
import '@/services'
import { statusIn } from './profileRecords'
import { recordsOfProfile } from './recordsOfProfile'

const { ACCUMULATED_DOCTOR_PROFILE_STATUS: STATUS } = OV_CONSTANTS
const { commonUtils } = Orvia.services
const ask = vi.spyOn(commonUtils, 'openCredentialModal').mockReturnValue()
const offer = vi.spyOn(commonUtils, 'openMedicalRecordModal').mockReturnValue(undefined)
// Clearing forgets the recorded calls but keeps the stubbed return values, so the modals stay
// closed in all tests.
beforeEach(() => {
  vi.clearAllMocks()
  const all = { all: true, read: true }
  Orvia.rootScope.kinfoldSectionPermissions = { doctors: all, restrictedSection: all } as never
})

const doctor = { id: 24, name: 'Dr. Tilley', isFacility: false, isLab: false, isPreferred: false }
/**
 * A record with `mrc_status` is treated as a facility, which decides the status field that is
 * read. `way` holds the options with which a page may start the records or the credentials at
 * once.
 */
const opened = (record: object, isWithinFlow = false, way = {}) => {
  const vm = recordsOfProfile(Orvia.services, isWithinFlow)
  vm.show({ ...doctor, isFacility: 'mrc_status' in record }, statusIn(record as never), way)
  return vm
}

// Each row has the record, the texts of the buttons whose condition holds, and the type of the
// notice. An accepted provider with one unauthorized location is partly connected and gets "View
// connection" and "Connect New". A facility is never partial, so the same situation gives it "View
// Authorized Connections".
test.each([
  ['nothing is known', {}, [], undefined],
  ['a place can be authorized', { accumulated_status: STATUS.NOT_CONNECTED, any_un_authorized_location: true }, ['Get medical records'], 'information'],
  ['the provider is unknown there', { accumulated_status: STATUS.PROVIDER_NOT_CONNECTED }, ['Get medical records'], undefined],
  ['they are on their way', { accumulated_status: STATUS.PENDING, is_connected: true }, ['View Authorized Connections'], 'warning'],
  ['one more place is left', { accumulated_status: STATUS.ACCEPTED, is_connected: true, any_un_authorized_location: true }, ['View connection', 'Connect New'], 'success'],
  ['a facility lacks one', { mrc_status: STATUS.ACCEPTED, is_connected: true, if_unauthorized: true }, ['View Authorized Connections'], 'success'],
  ['a facility waits for credentials', { mrc_status: STATUS.NEED_CREDENTIALS }, ['Add Login Credentials'], 'warning'],
])('records when %s', (_, record, buttons, notice) => {
  const shown = ({ notice: told, sections }: ReturnType<typeof opened>) =>
    [sections.medicalRecords?.buttons.filter(({ condition }) => condition).map(({ text }) => text), told?.type]
  expect(shown(opened(record))).toEqual([buttons, notice])
  // Within a flow the same records must give neither buttons nor a notice.
  expect(shown(opened(record, true))).toEqual([[], undefined])
})

test('what opens by itself with a profile', () => {
  opened({ mrc_status: STATUS.NEED_CREDENTIALS_NO_PORTAL }, false, { asksForCredentials: true })
  // The last three arguments say that it is a facility, that it is no lab, and that the status is
  // not plain NEED_CREDENTIALS but the variant without a portal.
  expect(ask).toHaveBeenCalledExactlyOnceWith(24, 'Dr. Tilley', undefined, undefined, undefined, true, false, false)
  opened({ accumulated_status: STATUS.PROVIDER_NOT_CONNECTED }, false, { startsNow: true })
  // Without a patient portal getRecords reaches the modal before any await, so the call can be
  // checked right away.
  expect(offer).toHaveBeenCalledExactlyOnceWith(24, false, expect.anything(), expect.anything())

  Orvia.rootScope.kinfoldSectionPermissions!.doctors = { all: false, read: true }
  opened({ mrc_status: STATUS.NEED_CREDENTIALS }, false, { asksForCredentials: true })
  // Still the one call from above: a member who may only read isn't asked for credentials.
  expect(ask).toHaveBeenCalledOnce()
})

test('a first mark that is quicker than the status offers the records once it is known', () => {
  const vm = recordsOfProfile(Orvia.services, false)
  vm.begin()
  expect(offer).not.toHaveBeenCalled()
  vm.show(doctor, statusIn({ accumulated_status: STATUS.NOT_CONNECTED, any_un_authorized_location: true } as never), {})
  expect(offer).toHaveBeenCalledOnce()
})

test.each([
  ['of whom no status was known', {}, false],
  ['who is unknown there, and goes on to when that is put off', { accumulated_status: STATUS.PROVIDER_NOT_CONNECTED }, true],
])('the first mark offers the records of a provider %s', (_, record, isOffered) => {
  // Without a status code, begin sets NOT_CONNECTED, and with no unauthorized location nothing is
  // left to offer. PROVIDER_NOT_CONNECTED is kept instead, and so the offer stays.
  const vm = opened(record)
  vm.begin()
  expect([offer.mock.calls.length, vm.isOffered]).toEqual([1, isOffered])
})

test('of the patient portal only those parts are offered that the member may open', () => {
  // Both tiles need the portal and the general switch; only messages are on the list of allowed
  // tiles, so scheduling stays hidden.
  Object.assign(Orvia.rootScope, { showMyChartTiles: true, mychartAllowedDataTiles: { messages: true } })
  const { appointments, providerMessage } = opened({ is_mychart_enabled: true }).sections
  expect([appointments, providerMessage].map((section) => section!.buttons[0]!.condition)).toEqual([false, true])
})
