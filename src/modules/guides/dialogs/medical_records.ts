/*
 * Maps names to functions that open the dialogs about connecting medical records. Most go through
 * commonUtils with fixed ids and names, and two open a template directly through openSample. Texts
 * are translated inside the entries, so this happens when a dialog is opened and not at import.
 */
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { PortalDoctorList } from '@/shared/records/portals'
import { openSample } from '../openSample'

const { commonUtils } = Orvia.services
/**
 * Base record for the portal lists below; an entry there that needs another portal spreads it and
 * replaces what differs.
 */
const portal = {
  id: 1, name: 'Northgate Portal', physician_names: ['Hannah Ivers'], practice_names: [],
  affected_member_connections: [1], request_status: 1,
}
/**
 * Two of the groups are filled, so one object serves both the dialog of found doctors and the one
 * of unsupported portals. The second portal gets its own id, 2, to stay distinct from the first,
 * but the copy is shallow: both portals hold the same physician_names array.
 */
const portals: PortalDoctorList = {
  credentials_required_portals: [portal], practice_pending_credentials: [], cx_validation_requiring_portals: [],
  practice_pending_on_cx: [], wrong_credentials_portals: [], connected_portals: [],
  unsupported_portals: [{ ...portal, id: 2, name: 'Elm Street Portal' }],
}

export default {
  'First the authorization': () => commonUtils.openMedicalRecordModal(1),
  'Connected': () => commonUtils.openAuthorisationSuccessfulModal(translate('Next steps'), [], ''),
  'Credentials': () => commonUtils.openCredentialModal(1, 'Hannah Ivers', 'Northgate Portal'),
  'Found Doctor Modal': () => commonUtils.openPortalListModal(portals),
  'Unsupported Portal modal': () => commonUtils.openUnsupportedPortalModal(portals),
  'Unknown portal': () => commonUtils.openUnsupportedOrUnknownPortalModal(1),
  'Records are on their way': () => commonUtils.openWaitingStateModal(
    translate('Sit back and relax'), translate('Your records are on their way.')),
  'Need assistance': () => commonUtils.openNeedAssistanceModal(),
  'Remove a connection': () => commonUtils.openRemoveConnectionModal(),
  'Without the records': () => commonUtils.medicalConnectionRefusalInfo(),
  'Why not?': () => commonUtils.isMedicalConnectionRefusalSurvey(1),
  'What waits after sign-in': () => commonUtils.openDashboardMRCModals(),
  'Health Information Modal': () => openSample(
    'healthInformationModal', {}, { controller: 'HealthInformationModalCtrl' }),
  'Revoke a connection': () => openSample('connectionRevokeConfirmationModal', { names: ['Hannah Ivers'] }),
}
