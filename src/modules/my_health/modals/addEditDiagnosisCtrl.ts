import { computed, reactive, watch } from 'vue'
import type { MomentInput } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { toDay } from '@/core/texts/days'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { showRefusals } from '@/shared/forms/showRefusals'
import { useForm } from '@/shared/forms/useForm'
import type { ModalInstance } from '@/shared/modal/modalService'
import { memberDates } from '../timeframe/timeframe'

const {
  ADD_NEW_DIAGNOSIS, DIAGNOSIS_SCREEN: { ADD, EDIT, SEARCH }, ISO_DATE_FORMAT, numericConstants: { SEARCH_MINIMUM_CHARACTERS },
  settings: { NOT_FOUND }, templateUrls,
} = OV_CONSTANTS
const TITLES = { [SEARCH]: 'Search Diagnoses', [ADD]: 'Add Diagnosis', [EDIT]: 'Edit Diagnosis' }

interface Diagnosis { id: number, name: string }
const emptyForm = () => ({
  status: undefined as number | undefined, severity: undefined as number | undefined, treatment: '',
  diagnosis_end_date: undefined as MomentInput,
})

/** Records a diagnosis of the member's own, or changes what they told of it. */
export function addEditDiagnosisCtrl(services: Services, { memberHLDId, modalInstance }: { memberHLDId: number | null, modalInstance: ModalInstance<void> }) {
  const { $featureFlags, commonUtils, 'HealthData/HealthDataService': healthData, modalService, myHealthService } = services
  const takesWords = !!$featureFlags.fetchedFeatureFlags.useFHIRHealthData
  let editedId = memberHLDId
  let apiSuccess = false

  const vm = reactive({
    screen: memberHLDId ? EDIT : SEARCH,
    title: computed((): string => TITLES[vm.screen]!),
    check: useForm(),
    form: emptyForm(),
    dates: memberDates(),
    records: loading(async () => {
      const [choices, diagnoses, detail] = await Promise.all([
        myHealthService.getHLDAddChoices(), myHealthService.searchHLD(), memberHLDId ? myHealthService.getMemberHLDDetail(memberHLDId) : undefined,
      ])
      return { ...choices, diagnoses, detail }
    }),
    failure: computed((): string | Markup => (vm.records.error as ApiError | undefined)?.status === NOT_FOUND
      ? translate('Invalid member diagnose') : problem()),
    search: '',
    found: computed((): Diagnosis[] => {
      const wanted = vm.search.trim().toLowerCase()
      const all = vm.records.data?.diagnoses ?? []
      return wanted.length < SEARCH_MINIMUM_CHARACTERS ? all : all.filter(({ name }) => name.toLowerCase().includes(wanted))
    }),
    selectedDiagnose: undefined as Diagnosis | undefined,
    isSaving: false,
    apiError: undefined as string | Markup | undefined,
    fillIn() {
      // The next page begins without messages.
      vm.check.reset()
      vm.screen = ADD
    },
    save,
    close: () => modalInstance.dismiss({ apiSuccess }),
  })
  const problem = () => translateMarkup(
    'An error occurred for add diagnosis. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')

  function send() {
    const { diagnosis_end_date, severity, status, treatment } = vm.form
    const { id, name } = vm.selectedDiagnose ?? {}
    const body = {
      status: status!, severity: severity!, treatment, diagnosis_end_date: toDay(diagnosis_end_date)!.format(ISO_DATE_FORMAT),
    }
    if (editedId) return myHealthService.updateMemberHLD(editedId, body)
    return takesWords ? healthData.addDiagnosis({ ...body, diagnose: name! }) : myHealthService.addMemberHLD({ ...body, diagnose: id! })
  }

  async function save(action?: string) {
    if (vm.isSaving) return
    vm.isSaving = true
    vm.apiError = undefined
    try {
      await send()
    } catch (error) {
      const isExpected = commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)
      vm.apiError = showRefusals(vm.check, error) ?? (isExpected || !vm.check.valid ? undefined : problem())
      return
    } finally {
      vm.isSaving = false
    }
    apiSuccess = true
    const deed = editedId ? 'updated' : 'added'
    if (action !== ADD_NEW_DIAGNOSIS) {
      commonUtils.showSuccessToast(translate(`Nice! You’ve successfully ${deed} your diagnosis.`))
      return modalInstance.close()
    }
    editedId = null
    vm.check.reset()
    Object.assign(vm, { form: emptyForm(), search: '', selectedDiagnose: undefined, screen: SEARCH })
    modalService.open({
      templateUrl: templateUrls.addEditDiagnosisSuccessModal, size: 'SIZE_414', windowClass: 'animate-bottom',
      resolve: { heading: translate(deed === 'updated' ? 'Diagnosis Details Successfully Updated' : 'Diagnosis Details Successfully Added') },
    })
  }

  watch(() => vm.records.data?.detail, (detail) => {
    if (detail) {
      Object.assign(vm.form, { ...detail, treatment: detail.treatment ?? '', diagnosis_end_date: toDay(detail.diagnosis_end_date) })
    }
  })
  return vm
}
export type addEditDiagnosisCtrl = ReturnType<typeof addEditDiagnosisCtrl>
