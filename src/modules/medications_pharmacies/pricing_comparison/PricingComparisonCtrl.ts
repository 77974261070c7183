import { reactive, shallowRef } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { openAddress } from '@/core/native/openAddress'
import { noteInAddress } from '@/core/noteInAddress'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { toTitleCase } from '@/shared/filters/toTitleCase'
import { drugNames, withText } from '../medications/drugNames'
import type { DrugPrice, DrugPriceComparison, PrescriptionChoice } from '../medicineRecords'

const { DEFAULT_MIN_SEARCH_LENGTH, settings } = OV_CONSTANTS
const SUGGESTIONS = 5

/** What any drug costs without insurance. */
export function PricingComparisonCtrl({ prescriptionService }: Services, { params }: ScreenInputs) {
  const newest = latest()
  const names = shallowRef<PrescriptionChoice[]>([])
  const vm = reactive({
    text: String(params.search ?? ''),
    prices: undefined as DrugPriceComparison | undefined,
    hasNoPrices: false,
    isLoading: false,
    error: undefined as Markup | undefined,
    suggest: (text: string) => withText(names.value, text).slice(0, SUGGESTIONS)
      .map(({ display_text, id }) => ({ id, text: toTitleCase(display_text) })),
    search, searchTypeClear, openOffer,
  })

  async function search(term: string) {
    if (!term) return searchTypeClear()
    vm.text = term
    Object.assign(vm, { isLoading: true, error: undefined, hasNoPrices: false, prices: undefined })
    void noteInAddress({ search: term })
    try {
      const { candidates: [name] } = await newest(prescriptionService.goodRXDrugSearch({ query: term }))
      if (name) await compare(name)
      else vm.hasNoPrices = true
    } catch {
      vm.error = translateMarkup('An error occurred while getting most likely drug for your search. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
    }
    vm.isLoading = false
  }
  async function compare(name: string) {
    try {
      vm.prices = await newest(prescriptionService.goodRXPriceCompare({ name }))
    } catch (error) {
      if ((error as ApiError).status === settings.BAD_REQUEST) vm.hasNoPrices = true
      else vm.error = translateMarkup('An error occurred while getting comparison data. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
    }
  }
  function searchTypeClear() {
    Object.assign(vm, { text: '', hasNoPrices: false })
    void noteInAddress({ search: undefined })
  }
  function openOffer({ types, url }: DrugPrice) {
    if (openAddress(url) && types?.includes('coupon')) prescriptionService.goodRXGetCouponClick().catch(() => {})
  }

  prescriptionService.getPrescriptionCategoryChoices().then(({ choices }) => {
    for (const { id } of choices) drugNames(id).then((more) => { names.value = [...names.value, ...more] }, () => {})
  }, () => {})
  if (vm.text.length >= DEFAULT_MIN_SEARCH_LENGTH) void search(vm.text)
  return vm
}
export type PricingComparisonCtrl = ReturnType<typeof PricingComparisonCtrl>
