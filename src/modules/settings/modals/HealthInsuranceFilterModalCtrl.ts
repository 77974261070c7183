/*
 * Fills a form with a copy of the filter in force and offers three states and a date picker whose
 * latest date is the current moment. Applying closes the modal with the edited copy, while
 * resetting closes it with a filter that holds the status alone, so a chosen day is dropped.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { ALL } from '../health_assessments/HealthAssessmentsCtrl'
import type { AssessmentFilter } from '../health_assessments/HealthAssessmentsCtrl'

interface Inputs { filterPayload: { params: AssessmentFilter }, modalInstance: ModalInstance<AssessmentFilter> }

/** Limits the health assessments to a state, or to those completed by a day. */
export function HealthInsuranceFilterModalCtrl({ commonUtils }: Services, { filterPayload, modalInstance }: Inputs) {
  // The spread copies the params one level deep, so edits leave the caller's filter as it was.
  const vm = reactive({
    filter: { ...filterPayload.params },
    choices: [{ id: ALL, text: translate('All') }, { id: '1', text: translate('Completed') }, { id: '0', text: translate('Not Started') }],
    dates: commonUtils.getDateConfig({ maxDate: moment() }),
    format: OV_CONSTANTS.dateFormats[5],
    apply: () => modalInstance.close(vm.filter),
    reset: () => modalInstance.close({ status: ALL }),
  })
  return vm
}
export type HealthInsuranceFilterModalCtrl = ReturnType<typeof HealthInsuranceFilterModalCtrl>
