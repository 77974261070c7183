/*
 * Supplies a screen with its list of points and its ways on: to authorizing records for the
 * provider in the params, to the doctor search, or to the dashboard.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { leaveFor, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'

export const NiceWorkCtrl = (_: Services, { params }: ScreenInputs) => ({
  points: OV_CONSTANTS.FIRST_ONBOARDING_TODO_POINTS,
  hasProvider: !!params.providerId,
  // Anything but `true` itself, such as a missing param, is passed on as `false`.
  getRecords: () => {
    void leaveFor('medical_record_authorize', { providerId: params.providerId, isFacility: params.isFacility === true })
  },
  goToDoctorSearch: () => { void openPage('find_a_doctor') },
  skip: () => { void leaveFor('dashboard') },
})
export type NiceWorkCtrl = ReturnType<typeof NiceWorkCtrl>
