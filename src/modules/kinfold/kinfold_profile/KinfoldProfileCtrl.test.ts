/*
 * Runs the profile controller with mocked services and checks the text of its send button, the
 * saving of permissions and the message after a refused invitation. The route params decide whom
 * the page is about: a `kinfoldID`, an `inviteId` or a `draft`. The spies set up here at the top
 * serve all tests, which add the profile answers they need. A test waits for `page.data` before it
 * uses the page, since the profile loads asynchronously.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import type { RouteParams } from '@/core/routes'
import { runController } from '@/core/screens'
import '@/services'
import '@/shared/commonUtils/later'
import '../checkUnsavedForms'
import '../kinfoldFactory'
import '../kinfoldService'
import { EDIT, VIEW } from '../permissions/grants'
import { sendPermissionUpdate } from '../permissions/permissionQueue'
import { KinfoldProfileCtrl } from './KinfoldProfileCtrl'

const relation = { kinfoldID: 101 }
const invitation = { inviteId: 9 }
const rights = { permissions: { 14: 1 } }

const { kinfoldService, modalService, userInteractionService } = Orvia.services
vi.spyOn(userInteractionService, 'openExplainerModal').mockResolvedValue(null)
vi.spyOn(kinfoldService, 'getKinfoldTerm').mockResolvedValue('Circle')
for (const ask of ['getKinfoldSectionChoices', 'getKinfoldRelationshipChoices', 'getKinfoldSwitchChoices'] as const) {
  vi.spyOn(kinfoldService, ask).mockResolvedValue([])
}

// A row without a fourth value expects no button text at all, as `button` is undefined then.
test.each<[string, params: RouteParams, record: object, button?: string]>([
  ['somebody who belongs to the Kinfold', relation, { status: 'ACTIVE', ...rights }],
  ['somebody invited', invitation, { status: 'EXPIRED' }, 'Re-Send Invite'],
  ['somebody invited who has an account', relation, { status: 'PENDING', ...rights }, 'Re-Send Invite'],
  ['a child whose new address was typed before', { ...relation, showPermissions: 'true' }, { status: 'PENDING' }, 'Re-Send Invite'],
  ['a child who gets the account', relation, { status: 'PENDING_TRANSFER' }, 'Send Invite'],
  ['a child who is only invited to take it', invitation, { status: 'ATTESTATION_SIGNED' }, 'Send Invite'],
])('the page of %s sends what it was opened for', async (_, params, record, button) => {
  // Both requests give the same record, so a row needn't say which of them its params lead to.
  for (const ask of ['getKinfoldMemberProfile', 'kinfoldInviteProfile'] as const) {
    vi.spyOn(kinfoldService, ask).mockResolvedValue(record as never)
  }
  const { scope, vm } = runController(KinfoldProfileCtrl, { params })
  const { page } = vm as KinfoldProfileCtrl
  await vi.waitFor(() => expect(page.data).toBeDefined())
  expect(page.data!.sendButtonText).toBe(button)
  scope.stop()
})

test('a right that is still asked about isn\'t lost when an earlier change arrives with what was changed elsewhere', async () => {
  const [labs, pharmacies, providers] = [14, 16, 19].map((id) => ({ id, display_text: '' }))
  vi.spyOn(kinfoldService, 'getKinfoldSectionChoices').mockResolvedValueOnce([labs!, pharmacies!, providers!])
  // The first profile has a right for section 14. Later ones have none, as if it had been taken
  // away elsewhere in the meantime.
  vi.spyOn(kinfoldService, 'getKinfoldMemberProfile').mockResolvedValueOnce({ status: 'ACTIVE', ...rights } as never)
    .mockResolvedValue({ status: 'ACTIVE', permissions: {} } as never)
  const save = vi.spyOn(kinfoldService, 'updatePermissions').mockResolvedValue(undefined as never)
  let agree = () => {}
  // The dialog stays open until `agree` is called, which keeps the change to section 19 undecided
  // during the first save.
  vi.spyOn(modalService, 'open').mockReturnValueOnce({ result: new Promise<void>((answer) => { agree = answer }) } as never)
  const { scope, vm } = runController(KinfoldProfileCtrl, { params: relation })
  const { grants, page } = vm as KinfoldProfileCtrl
  await vi.waitFor(() => expect(page.data).toBeDefined())
  await grants.change(pharmacies!, VIEW)
  // Not awaited here: it can't finish before the dialog is answered, so the test would hang.
  const asked = grants.change(providers!, EDIT)
  await sendPermissionUpdate({ kinfoldId: 101 })
  // Lets the work that follows the first save finish before the dialog is answered.
  await flushPromises()
  agree()
  await asked
  await sendPermissionUpdate({ kinfoldId: 101 })
  // The first save has only section 16, the second has 16 and 19 together. Section 14 is in
  // neither, since the later profiles lack it.
  expect(save.mock.calls.map(([sent]) => sent)).toEqual([{ 16: VIEW }, { 16: VIEW, 19: EDIT }].map((permissions) => ({ permissions, sensitive_data_access: 0 })))
  scope.stop()
})

test('what is refused of a suggested person is told on their page', async () => {
  vi.spyOn(kinfoldService, 'getKinfoldMembers').mockResolvedValue([])
  vi.spyOn(kinfoldService, 'inviteKinfoldFamilyMember').mockRejectedValue(
    new ApiError(400, { status: 400, data: { invitee_email: ['This address is taken.'] }, config: { url: '', method: 'POST', params: {} } }))
  const { scope, vm } = runController(KinfoldProfileCtrl, { params: { draft: { invitee_first_name: 'Nell', ...rights } } })
  const { inviteMember, inviting, page } = vm as KinfoldProfileCtrl
  await vi.waitFor(() => expect(page.data).toBeDefined())
  // Sets the selection directly, because `change` may ask in a dialog first.
  Object.assign((vm as KinfoldProfileCtrl).grants.selected, { 14: VIEW })
  // The refusal doesn't reject this promise. It ends up in `inviting.failure`, with the platform's
  // own words for the field.
  await inviteMember()
  expect(inviting.failure).toBe('This address is taken.')
  scope.stop()
})
