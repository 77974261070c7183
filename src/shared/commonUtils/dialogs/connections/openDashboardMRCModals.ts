import { mayChange } from '@/core/guard/mayChange'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { openCredentialModal } from './openCredentialModal'
import { openPortalListModal } from './openPortalListModal'
import { openUnsupportedPortalModal } from './openUnsupportedPortalModal'

/** After sign-in: opens a dialog if the member has to do something about their patient portals. */
export async function openDashboardMRCModals(): Promise<void> {
  if (!mayChange('doctors')) return
  const { current } = router.globals
  const portals = await Orvia.services.doctorsService.getPortalDoctorList().catch(() => undefined)
  // If the member is on another page by now, the dialog would come unexpectedly.
  if (!portals || router.globals.current !== current) return
  const {
    credentials_required_portals: required, practice_pending_credentials: pending, unsupported_portals: unsupported,
    wrong_credentials_portals: wrong,
  } = portals
  if (unsupported.length === 1 && !required.length && !pending.length) return openUnsupportedPortalModal(portals)

  const waiting = [...required, ...wrong, ...pending]
  const [portal] = waiting
  // For a single portal, count its doctors and practices instead.
  const isSingle = portal && waiting.length + unsupported.length === 1
  const count = isSingle
    ? portal.physician_names.length + portal.practice_names.length : waiting.length + unsupported.length

  if (count > 1) openPortalListModal(portals)
  else if (count === 1 && isSingle) {
    openCredentialModal(
      undefined, portal.physician_names[0] || portal.practice_names[0], portal.name, true,
      wrong.length > 0 || undefined, undefined, portal.is_labs_only_portal, !pending.length)
  }
}
