import { Orvia } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import type { Markup } from '@/core/texts/markup'
import type { ConnectionRemovalReason } from '@/shared/commonUtils/dialogs/connections/openRemoveConnectionModal'

/** Asks why the member doesn't want connections any more, and removes them. */
export function removingConnections(failure: () => string | Markup) {
  const removing = sending(failure, { mayRepeat: true })
  /** What the member has answered, by connection: after a failure it stands in the dialog again. */
  const answers = new Map<string, ConnectionRemovalReason>()
  async function remove(member_connection_ids: number[], then: () => unknown) {
    const { commonUtils, doctorsService } = Orvia.services
    const about = String(member_connection_ids)
    removing.failure = undefined
    // Dismissed with true when there was nothing to choose from, and without anything by the member.
    const reason = await commonUtils.openRemoveConnectionModal(answers.get(about)).result.catch((hasFailed: unknown) => {
      if (hasFailed === true) removing.failure = failure()
    })
    if (!reason) return
    answers.set(about, reason)
    const { other, reasonId: reason_id } = reason
    await removing.send(
      () => doctorsService.dismissPortalCredentials({ member_connection_ids, reason_id, ...other && { other } }), then, { about })
  }
  return Object.assign(removing, { remove })
}
