import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'

/** The first to-do is done; here is the next. */
export const NiceWorkCtrl = ({ commonUtils }: Services, { params }: ScreenInputs) => ({
  points: OV_CONSTANTS.FIRST_ONBOARDING_TODO_POINTS,
  hasProvider: !!params.providerId,
  getRecords: () => {
    void commonUtils.goToState('medical_record_authorize', { providerId: params.providerId, isFacility: params.isFacility === true })
  },
  goToDoctorSearch: () => { void commonUtils.goToState('find_a_doctor', {}, 'nice_work', router.globals.params) },
  skip: () => { void commonUtils.goToState('dashboard') },
})
export type NiceWorkCtrl = ReturnType<typeof NiceWorkCtrl>
