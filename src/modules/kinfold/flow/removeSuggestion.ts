import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { KinfoldMember } from '../kinfoldMember'
import { confirmLeaving } from './confirmLeaving'
import { clearKinfoldInviteData } from './inviteDraft'

type Outcome = 'removed' | 'invite' | undefined

/** Takes somebody off the suggestions, unless the member would rather invite them. Rejects when the server refuses. */
export async function removeSuggestion(member: Partial<KinfoldMember>): Promise<Outcome> {
  const { commonUtils, kinfoldService } = Orvia.services
  const leaves = await confirmLeaving({
    heading: translate('Remove Suggestion?'), text: translate('You can always invite this person later.'),
    leaveText: translate('Remove Suggestion'),
  })
  if (!leaves) return leaves === false ? 'invite' : undefined

  clearKinfoldInviteData()
  const { email, first_name, invitee_email, last_name, username } = member
  await kinfoldService.removeFamilySuggestion(username ? { username } : { email: email || invitee_email || '' })
  commonUtils.showSuccessToast(
    translate('[[ firstName ]] [[ lastName ]] has been removed from your list of suggestions.', {
      firstName: member.invitee_first_name || first_name, lastName: member.invitee_last_name || last_name,
    }), translate('Got It!'))
  return 'removed'
}
