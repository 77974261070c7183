import { expect, test } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import type { MedicalRecordConnectionDetail } from '../recordConnections'
import { stateOf } from './MedicalConnectionDetailCtrl'

const {
  ACCUMULATED_DOCTOR_PROFILE_STATUS: { ACCEPTED, PENDING, REJECTED }, AUTH_STATUS: { ACTIVE, EXPIRED, REVOKED, WARNED_FOR_EXPIRATION },
  MEDICAL_RECORDS_REJECT_REASONS: { WRONG_CREDENTIALS },
} = OV_CONSTANTS

test.each<[text: string, request: number, authorization: number | null, needsCredentials: boolean, reason: number | null, actions: string]>([
  ['Expired', ACCEPTED, EXPIRED, true, null, 'isOver'],
  ['Revoked', REJECTED, REVOKED, false, WRONG_CREDENTIALS, 'isOver isRefused'],
  ['Failed To Connect', REJECTED, ACTIVE, true, WRONG_CREDENTIALS, 'isRefused'],
  ['Not Connected', PENDING, ACTIVE, true, null, 'needsCredentials'],
  ['as the platform says', PENDING, ACTIVE, false, null, ''],
  ['as the platform says', REJECTED, ACTIVE, false, null, ''],
  ['as the platform says', ACCEPTED, null, false, null, ''],
  ['as the platform says', ACCEPTED, WARNED_FOR_EXPIRATION, false, null, 'endsSoon'],
])('%s', (text, request, authorization, credentials_required, reject_reason, actions) => {
  const state = stateOf({
    request_status: { id: request, display_value: 'as the platform says' }, authorization: authorization && { status: { id: authorization } },
    credentials_required, reject_reason,
  } as MedicalRecordConnectionDetail)
  expect(state.text).toBe(text)
  expect((['isOver', 'isRefused', 'needsCredentials', 'endsSoon'] as const).filter((name) => state[name]).join(' ')).toBe(actions)
})
