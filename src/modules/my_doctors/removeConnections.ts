import { Orvia } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import type { Markup } from '@/core/texts/markup'
import type { ConnectionRemovalReason } from '@/shared/commonUtils/dialogs/connections/openRemoveConnectionModal'

/** Asks why the member doesn't want connections any more, and removes them. */
export function removingConnections(failure: () => string | Markup) {
  const removing = sending(failure, { mayRepeat: true })
  /** The member's answers by connection, which fill the dialog again after a failure. */
  const answers = new Map<string, ConnectionRemovalReason>()
  async function remove(member_connection_ids: number[], then: () => unknown) {
    const { commonUtils, doctorsService } = Orvia.services
    const about = String(member_connection_ids)
    removing.failure = undefined
    // The dialog is dismissed with `true` if its reasons fail to load, and without a value by the member.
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
