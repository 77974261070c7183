import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { openAddress } from '@/core/native/openAddress'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import type { ScreenInputs } from '@/core/screens'
import { sending, whenSent } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { actionFailure } from '@/shared/api_error/actionFailure'
import type { MedicalRecordConnectionDetail } from '../recordConnections'
import { removingConnections } from '../removeConnections'

const {
  ACCUMULATED_DOCTOR_PROFILE_STATUS: { ACCEPTED, PENDING, REJECTED }, AUTH_STATUS: { EXPIRED, NOTIFIED_FOR_EXPIRATION, REVOKED, WARNED_FOR_EXPIRATION },
  MEDICAL_RECORDS_REJECT_REASONS: { WRONG_CREDENTIALS }, templateUrls,
} = OV_CONSTANTS

/** Status of a connection, and the actions that it allows. */
export function stateOf({ authorization, credentials_required, reject_reason, request_status }: MedicalRecordConnectionDetail) {
  const authorized = authorization?.status?.id
  const request = request_status?.id
  const isOver = authorized === EXPIRED || authorized === REVOKED
  const isRefused = request === REJECTED && reject_reason === WRONG_CREDENTIALS
  return {
    text: authorized === EXPIRED ? 'Expired' : authorized === REVOKED ? 'Revoked' : isRefused ? 'Failed To Connect'
      : request === PENDING && credentials_required ? 'Not Connected' : request_status?.display_value ?? '',
    isExpired: authorized === EXPIRED, isRevoked: authorized === REVOKED, isOver, isRefused,
    isRunning: request === ACCEPTED || request === PENDING, isAccepted: request === ACCEPTED,
    needsCredentials: credentials_required && !isOver && !isRefused,
    endsSoon: authorized === NOTIFIED_FOR_EXPIRATION || authorized === WARNED_FOR_EXPIRATION,
  }
}

export function MedicalConnectionDetailCtrl({ doctorsService, loginFactory, modalService }: Services, { params }: ScreenInputs) {
  const connectionId = Number(params.connectionId)
  Orvia.rootScope.headerTitle = translate('Connection Profile')

  const connection = loading(() => doctorsService.medicalConnectionDetail(connectionId))
  const vm = reactive({
    connection, state: computed(() => connection.data && stateOf(connection.data)), mayChange: mayChange('doctors'),
    removing: removingConnections(() => actionFailure(translate('removing Member Connection'))),
    revoking: sending(
      () => translateMarkup('An error occurred while revoking Medical Connection Authorization. Please contact us at [[email]].'), { mayRepeat: true }),
    connect, authorize, revoke, remove: () => vm.removing.remove([connectionId], leave),
    share, download, goBack: () => goBack(),
    chat: () => loginFactory.liveChat(),
  })
  const lead = (state: string, own: RouteParams, extras = {}) => { void openPage(state, own, { wayBack: extras }) }

  function connect() { lead('provide_portal_credential', { connectionId }, { finalSuccessState: 'medical_connection_list' }) }
  function authorize() {
    const { physician_id, practice_id } = connection.data!
    lead('medical_record_authorize', { providerId: physician_id ?? practice_id, isFacility: !physician_id })
  }
  async function revoke() {
    const { linked_physicians, linked_practices } = connection.data!
    const isSure = await modalService.open({
      templateUrl: templateUrls.connectionRevokeConfirmationModal,
      resolve: { names: [...linked_physicians ?? [], ...linked_practices ?? []] },
    }).result.then(() => true, () => false)
    if (isSure) await vm.revoking.send(() => doctorsService.medicalConnectionRevoke(connectionId), leave, { found: isRevoked })
  }
  async function isRevoked() {
    return stateOf(await doctorsService.medicalConnectionDetail(connectionId)).isRevoked || undefined
  }
  function share() {
    modalService.open({
      templateUrl: templateUrls.medicalShareAuthModal, controller: 'MedicalrecordAuthShareCtrl',
      resolve: { authId: connection.data!.authorization!.id },
    })
  }
  function download() { openAddress(connection.data!.authorization!.authorization_pdf, '_system') }
  function goBack(change?: { replace: true }) {
    void leadBack('medical_connection_list', {}, { with: { showModals: undefined }, ...change })
  }
  /** Replaces the page in the history, since the connection is gone. */
  function leave() { goBack({ replace: true }) }
  whenSent(() => connection.load())
  return vm
}
export type MedicalConnectionDetailCtrl = ReturnType<typeof MedicalConnectionDetailCtrl>
