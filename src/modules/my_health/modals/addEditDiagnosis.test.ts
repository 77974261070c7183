/*
 * Checks that the diagnosis form keeps a separate set of entries for each chosen diagnosis.
 */
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { runController } from '@/core/screens'
import '@/services'
import '@/modules/my_health/clinicalSummaryService'
import '@/modules/my_health/healthDataService'
import '@/modules/my_health/myHealthService'
import { getDateConfig } from '@/shared/commonUtils/dates/getDateConfig'
import { addEditDiagnosisCtrl } from './addEditDiagnosisCtrl'

const { commonUtils, myHealthService } = Orvia.services
Object.assign(commonUtils, { getDateConfig })

test('what was told of one diagnosis holds for no other, and waits for whoever comes back to it', () => {
  // Neither request ever answers, so no loaded record can get into the form.
  vi.spyOn(myHealthService, 'getHLDAddChoices').mockReturnValue(new Promise(() => {}))
  vi.spyOn(myHealthService, 'searchHLD').mockReturnValue(new Promise(() => {}))
  const vm = runController(addEditDiagnosisCtrl, { params: {}, modalInstance: {} }).vm as addEditDiagnosisCtrl
  const treatmentOf = (id: number) => {
    vm.selectedDiagnose = { id, name: `Diagnosis ${id}` }
    vm.fillIn()
    return vm.form.treatment
  }
  treatmentOf(1)
  vm.form.treatment = 'Insulin'
  // Diagnosis 2 comes first: its form must be blank although 'Insulin' was just typed for 1, and
  // going back to 1 must bring that text back.
  expect([2, 1].map(treatmentOf)).toEqual(['', 'Insulin'])
})
