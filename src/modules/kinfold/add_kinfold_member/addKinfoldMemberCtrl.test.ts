/*
 * Runs the form for a sent invitation with mocked services, changes the relation and checks what
 * is sent in the end.
 */
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { runController } from '@/core/screens'
import moment from '@/core/texts/moment'
import '@/services'
import '@/shared/commonUtils/later'
import '../kinfoldFactory'
import '../kinfoldService'
import { setKinfoldInviteData } from '../flow/inviteDraft'
import { addKinfoldMemberCtrl } from './addKinfoldMemberCtrl'

test('an invitation that gets another relation says so throughout, and keeps what the card before lacked', async () => {
  const { kinfoldService } = Orvia.services
  const relation = (id: string, category: string) => ({ id, category, display_text: id, category_display: category })
  const brother = relation('brother', 'Siblings')
  vi.spyOn(kinfoldService, 'getKinfoldRelationshipChoices').mockResolvedValue([relation('aunt', 'Extended Family'), brother])
  vi.spyOn(kinfoldService, 'getKinfoldTerm').mockResolvedValue('Kinfold')
  vi.spyOn(kinfoldService, 'getAgeOfConsent').mockResolvedValue(13)
  vi.spyOn(kinfoldService, 'kinfoldInviteProfile').mockResolvedValue({
    username: null, status: '', relationship: 'aunt', relation_category: 'Extended Family', invitee_email: 'Ida@Sample.test',
  })
  // This promise never settles, so the test ends with the request under way and nothing that
  // follows an answer runs.
  const invite = vi.spyOn(kinfoldService, 'inviteKinfoldFamilyMember').mockReturnValue(new Promise(() => {}))
  // The empty address must not hide the one from the invitation, which is expected below in lower
  // case. The first name is known only here.
  setKinfoldInviteData({ invite_id: 202, invitee_first_name: 'Ida', invitee_email: '' })

  const { scope, vm } = runController(addKinfoldMemberCtrl, { params: { inviteId: '202', params: 'way' } })
  const form = vm as addKinfoldMemberCtrl
  await vi.waitFor(() => expect(form.member.relationship?.id).toBe('aunt'))
  // The invitation lacks the name, so it can still be corrected.
  expect([form.invited.relationship?.id, form.invited.invitee_first_name]).toEqual(['aunt', undefined])
  // Nine years is below the mocked age of consent of 13, so `submit` creates the account itself
  // instead of opening the permission page.
  Object.assign(form.member, { relationship: brother, is_adult: false, dateOfBirth: moment().subtract(9, 'years') })
  void form.submit()
  await vi.waitFor(() => expect(invite).toHaveBeenCalledOnce())
  // The invitation came with 'Extended Family'. Sending that along with the new relation 'brother'
  // would contradict it.
  expect(invite.mock.calls[0]![0]).toMatchObject({
    relationship: 'brother', relation_category: 'Siblings', invitee_first_name: 'Ida', invitee_email: 'ida@sample.test',
  })
  scope.stop()
})
