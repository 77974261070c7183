import { router } from '@/core/router'
import { goToState } from '../../navigation/goToState'

/** Opens the form that authorises a release, and leads back here when it is signed. */
export function openGetMedicalRecordAuthorization(
  providerId: number, isFacility?: boolean, reAuthorize?: boolean,
): void {
  const { current, params } = router.globals
  void goToState('medical_record_authorize', { providerId, reAuthorize, isFacility }, current.name, params,
    { successState: current.name, finalSuccessState: current.name })
}
