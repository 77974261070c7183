import { openPage } from '@/core/openPage'

/** Opens the form that authorises a release, and leads back here when it is signed. */
export function openGetMedicalRecordAuthorization(
  providerId: number, isFacility?: boolean, reAuthorize?: boolean,
): void {
  void openPage('medical_record_authorize', { providerId, reAuthorize, isFacility }, { waits: true })
}
