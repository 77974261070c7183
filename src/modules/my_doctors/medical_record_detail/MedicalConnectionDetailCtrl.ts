import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import { openAddress } from '@/core/native/openAddress'
import type { Services } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import type { ScreenInputs } from '@/core/screens'
import type { Markup } from '@/core/texts/markup'
import type { MedicalRecordConnectionDetail } from '../recordConnections'
import { failureOf } from '../recordsFlow'

const {
  ACCUMULATED_DOCTOR_PROFILE_STATUS: { ACCEPTED, PENDING, REJECTED }, AUTH_STATUS: { EXPIRED, NOTIFIED_FOR_EXPIRATION, REVOKED, WARNED_FOR_EXPIRATION },
  MEDICAL_RECORDS_REJECT_REASONS: { WRONG_CREDENTIALS }, templateUrls,
} = OV_CONSTANTS

/** How a connection stands, and what can be done about it. */
export function stateOf({ authorization, credentials_required, reject_reason, request_status }: MedicalRecordConnectionDetail) {
  const { id: authorized } = authorization.status
  const { id: request } = request_status
  const isOver = authorized === EXPIRED || authorized === REVOKED
  const isRefused = request === REJECTED && reject_reason === WRONG_CREDENTIALS
  return {
    text: authorized === EXPIRED ? 'Expired' : authorized === REVOKED ? 'Revoked' : isRefused ? 'Failed To Connect'
      : request === PENDING && credentials_required ? 'Not Connected' : request_status.display_value,
    isExpired: authorized === EXPIRED, isRevoked: authorized === REVOKED, isOver, isRefused,
    isRunning: request === ACCEPTED || request === PENDING, isAccepted: request === ACCEPTED,
    needsCredentials: credentials_required && !isOver && !isRefused,
    endsSoon: authorized === NOTIFIED_FOR_EXPIRATION || authorized === WARNED_FOR_EXPIRATION,
  }
}

export function MedicalConnectionDetailCtrl({ commonUtils, doctorsService, loginFactory, modalService }: Services, { params }: ScreenInputs) {
  const connectionId = Number(params.connectionId)
  const newest = latest()

  const connection = loading(() => doctorsService.medicalConnectionDetail(connectionId))
  const vm = reactive({
    connection, state: computed(() => connection.data && stateOf(connection.data)), mayChange: mayChange('doctors'),
    apiError: undefined as Markup | undefined, isBusy: false,
    connect, authorize, remove, revoke, share, download, goBack,
    chat: () => loginFactory.liveChat(),
  })
  const lead = (state: string, own: RouteParams, extras = {}) => { void commonUtils.goToState(state, own, 'medical_connection_detail', params, extras) }

  function connect() { lead('provide_portal_credential', { connectionId }, { finalSuccessState: 'medical_connection_list' }) }
  function authorize() {
    const { physician_id, practice_id } = connection.data!
    lead('medical_record_authorize', { providerId: physician_id ?? practice_id, isFacility: !physician_id })
  }
  async function end(action: Promise<unknown>, failure: string) {
    vm.isBusy = true
    vm.apiError = undefined
    try {
      await newest(action)
      goBack()
    } catch (error) {
      vm.apiError = failureOf(error, failure)
    } finally {
      vm.isBusy = false
    }
  }
  async function remove() {
    const failure = 'An error occurred while removing Member Connection. Please contact us at [[email]].'
    const reason = await commonUtils.openRemoveConnectionModal().result.catch((hasFailed: unknown) => {
      if (hasFailed === true) vm.apiError = failureOf({}, failure)
    })
    if (!reason) return
    const { other, reasonId } = reason
    await end(doctorsService.dismissPortalCredentials({ member_connection_ids: [connectionId], reason_id: reasonId, ...other && { other } }), failure)
  }
  async function revoke() {
    const { linked_physicians = [], linked_practices = [] } = connection.data!
    const isSure = await modalService.open({
      templateUrl: templateUrls.connectionRevokeConfirmationModal, size: 'SIZE_414', windowClass: 'animate-bottom',
      resolve: { names: [...linked_physicians, ...linked_practices] },
    }).result.then(() => true, () => false)
    if (isSure) {
      await end(doctorsService.medicalConnectionRevoke(connectionId),
        'An error occurred while revoking Medical Connection Authorization. Please contact us at [[email]].')
    }
  }
  function share() {
    modalService.open({
      templateUrl: templateUrls.medicalShareAuthModal, controller: 'MedicalrecordAuthShareCtrl', size: 'SIZE_414', windowClass: 'animate-bottom',
      resolve: { doctorId: connectionId, authId: connection.data!.authorization.id },
    })
  }
  function download() { openAddress(connection.data!.authorization.authorization_pdf) }
  function goBack() { void commonUtils.goBackToState(params.params, 'medical_connection_list', {}, { showModals: undefined }) }
  return vm
}
export type MedicalConnectionDetailCtrl = ReturnType<typeof MedicalConnectionDetailCtrl>
