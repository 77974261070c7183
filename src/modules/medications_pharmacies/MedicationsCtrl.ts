import { computed, reactive, shallowReactive, watch } from 'vue'
import type { Moment } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { lookFirst } from '@/core/sending/overNewest'
import { sending, whenSent } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { whenBackInFront } from '@/core/whenBackInFront'
import { filterPanel } from '@/shared/filter_button/filterPanel'
import { keptForm } from './medications/prescriptionForm'
import type { Choice } from './medicineRecords'

interface Filters { pharmacy?: Choice['id'], pharmaceutical?: Choice['id'], startDate?: Moment, endDate?: Moment }

export function MedicationsCtrl(
  { commonUtils, medicPharmaciesService, mixPanelService, prescriptionService, userInteractionService }: Services,
  { params }: ScreenInputs,
) {
  // Discards an edit that was left half-way.
  keptForm.remove()

  const filters = shallowReactive<Filters>({})
  const day = (date?: Moment) => date?.format(OV_CONSTANTS.ISO_DATE_FORMAT)
  async function search() {
    const isFiltered = commonUtils.getFilterCount(filters) > 0
    const { startDate, endDate, ...choices } = filters
    return { isFiltered, ...await medicPharmaciesService.search({ start_date: day(startDate), end_date: day(endDate), ...choices }) }
  }

  const vm = reactive({
    filters,
    filterCount: computed(() => commonUtils.getFilterCount(filters)),
    areDatesWrong: computed(() => !!filters.startDate?.isAfter(filters.endDate, 'day')),
    panel: filterPanel('Cabinet', 'Medicine Filters'),
    choices: loading(() => prescriptionService.getPrescriptionFilterChoices()),
    cabinet: loading(search),
    takes: { value: true },
    took: { value: params.collapsePast !== 'true' },
    mayChange: mayChange('medication'),
    confirming: sending(
      () => translateMarkup('An error occurred while trying to update your account to show no medicines.'), { mayRepeat: true }),
    resetForm, addMedication, goToDetails, confirmNoMedications, handleMixPanelEvent,
  })

  watch(filters, () => {
    if (vm.areDatesWrong) return
    vm.confirming.failure = undefined
    void vm.cabinet.load()
  })
  whenSent(() => vm.cabinet.load())
  whenBackInFront(async () => {
    const before = vm.cabinet.data
    return before && !vm.areDatesWrong ? { before, now: await search() } : undefined
  }, ({ before, now }) => { if (vm.cabinet.data === before && !vm.cabinet.isLoading) vm.cabinet.data = now })
  watch(() => vm.cabinet.data, (found) => {
    void userInteractionService.openExplainerModal(OV_CONSTANTS.USER_INTERACTIONS.SHOW_MEDICINES_EXPLAINER_MODAL, {
      templateUrl: OV_CONSTANTS.templateUrls.listViewExplainerModal, controller: 'MedicationsExplainerModalCtrl',
      resolve: { medicationsExist: found?.prescriptions.length ?? 0 },
    })
  }, { once: true })

  function resetForm() {
    for (const name of Object.keys(filters)) delete filters[name as keyof Filters]
  }

  function addMedication() { void openPage('add_medicine') }
  function goToDetails(memberPharmaceuticalId: number) {
    void openPage('medication_details', { memberPharmaceuticalId })
  }

  /** Saves that the member takes no medicines. If some were added elsewhere, shows them instead. */
  function confirmNoMedications() {
    void vm.confirming.send(async () => {
      const { prescriptions } = await lookFirst(() => medicPharmaciesService.search({}))
      if (!prescriptions.length) await medicPharmaciesService.markHasNoPrescriptions()
    }, vm.cabinet.load)
  }

  function handleMixPanelEvent(text: string) { mixPanelService.trackEvent(`Onboarding - Add Your Medicines - ${text}`) }
  return vm
}
export type MedicationsCtrl = ReturnType<typeof MedicationsCtrl>
