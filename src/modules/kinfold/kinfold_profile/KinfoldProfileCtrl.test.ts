import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import { runController } from '@/core/screens'
import '@/services'
import '@/shared/commonUtils/later'
import '../checkUnsavedForms'
import '../kinfoldFactory'
import '../kinfoldService'
import { KinfoldProfileCtrl } from './KinfoldProfileCtrl'

const relation = { kinfoldID: 101 }
const invitation = { inviteId: 9 }
const rights = { permissions: { 14: 1 } }

test.each<[string, params: RouteParams, record: object, button?: string]>([
  ['somebody who belongs to the Kinfold', relation, { status: 'ACTIVE', ...rights }],
  ['somebody invited', invitation, { status: 'EXPIRED' }, 'Re-Send Invite'],
  ['somebody invited who has an account', relation, { status: 'PENDING', ...rights }, 'Re-Send Invite'],
  ['a child whose new address was typed before', { ...relation, showPermissions: 'true' }, { status: 'PENDING' }, 'Re-Send Invite'],
  ['a child who gets the account', relation, { status: 'PENDING_TRANSFER' }, 'Send Invite'],
  ['a child who is only invited to take it', invitation, { status: 'ATTESTATION_SIGNED' }, 'Send Invite'],
])('the page of %s sends what it was opened for', async (_, params, record, button) => {
  const { kinfoldService, userInteractionService } = Orvia.services
  vi.spyOn(userInteractionService, 'openExplainerModal').mockResolvedValue(null)
  vi.spyOn(kinfoldService, 'getKinfoldTerm').mockResolvedValue('Circle')
  for (const ask of ['getKinfoldSectionChoices', 'getKinfoldRelationshipChoices', 'getKinfoldSwitchChoices'] as const) {
    vi.spyOn(kinfoldService, ask).mockResolvedValue([])
  }
  for (const ask of ['getKinfoldMemberProfile', 'kinfoldInviteProfile'] as const) {
    vi.spyOn(kinfoldService, ask).mockResolvedValue(record as never)
  }
  const { scope, vm } = runController(KinfoldProfileCtrl, { params })
  const { page } = vm as KinfoldProfileCtrl
  await vi.waitFor(() => expect(page.data).toBeDefined())
  expect(page.data!.sendButtonText).toBe(button)
  scope.stop()
})
