import { Orvia } from '@/core/orvia'
import type { Sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import type { KinfoldMember } from '@/shared/records/kinfoldMember'
import { confirmLeaving } from './confirmLeaving'
import { clearKinfoldInviteData } from './inviteDraft'

/** Removes a suggested person. Returns whether the member would rather invite them. */
export async function removeSuggestion(
  member: Partial<KinfoldMember>, removing: Pick<Sending, 'send'>, removed: () => unknown,
): Promise<boolean> {
  const { commonUtils, kinfoldService } = Orvia.services
  const leaves = await confirmLeaving({
    heading: translate('Remove Suggestion?'), text: translate('You can always invite this person later.'),
    leaveText: translate('Remove Suggestion'),
  })
  if (!leaves) return leaves === false

  const { email, first_name, invitee_email, last_name, username } = member
  const success = translate('[[ firstName ]] [[ lastName ]] has been removed from your list of suggestions.', {
    firstName: member.invitee_first_name || first_name, lastName: member.invitee_last_name || last_name,
  })
  await removing.send(
    () => kinfoldService.removeFamilySuggestion(username ? { username } : { email: email || invitee_email || '' }), () => {
      clearKinfoldInviteData()
      commonUtils.showSuccessToast(success, translate('Got It!'))
      removed()
    }, { about: member, success })
  return false
}
