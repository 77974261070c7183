import { Orvia } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import type { Markup } from '@/core/texts/markup'

/** Asks why the member doesn't want connections any more, and removes them. */
export function removingConnections(failure: () => Markup) {
  const removing = sending(failure, { mayRepeat: true })
  async function remove(member_connection_ids: number[], then: () => unknown) {
    const { commonUtils, doctorsService } = Orvia.services
    // Dismissed with true when there was nothing to choose from, and without anything by the member.
    const reason = await commonUtils.openRemoveConnectionModal().result.catch((hasFailed: unknown) => {
      if (hasFailed === true) removing.failure = failure()
    })
    if (!reason) return
    const { other, reasonId: reason_id } = reason
    await removing.send(() => doctorsService.dismissPortalCredentials({ member_connection_ids, reason_id, ...other && { other } }), then)
  }
  return Object.assign(removing, { remove })
}
