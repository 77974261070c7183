/*
 * Finds the price of a drug by name. A search text first goes to the price service's own drug
 * search, and the best candidate's name is then used to compare prices. `wanted` carries the text
 * from `searchFor` to `findPrices`, which `vm.prices` runs at each load. Suggestions come from the
 * drug names of all categories instead, and the address keeps the search for a reload.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import { openAddress } from '@/core/native/openAddress'
import { noteInAddress } from '@/core/noteInAddress'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { sendQuietly } from '@/core/sending/sending'
import { toTitleCase } from '@/shared/filters/toTitleCase'
import type { Choice } from '@/shared/records/choice'
import { drugNames, withText } from '../medications/drugNames'
import { pricesOf } from '../medicineRecords'
import type { DrugPrice, DrugPriceComparison, OfferKind } from '../medicineRecords'

const { DEFAULT_MIN_SEARCH_LENGTH, settings } = OV_CONSTANTS
const SUGGESTIONS = 5

/** What any drug costs without insurance. */
export function PricingComparisonCtrl({ prescriptionService }: Services, { params }: ScreenInputs) {
  const newest = latest()
  /** Drug names of all categories, which `drugNames` caches. Those that failed are loaded again. */
  const names = () => prescriptionService.getPrescriptionCategoryChoices()
    .then(({ choices }) => Promise.all(choices.map(({ id }) => drugNames(id).catch((): Choice<string>[] => []))))
    .then((all) => all.flat(), () => [])
  const search = String(params.search ?? '')
  // A text from the address that is too short counts as no search, though the field still shows
  // it.
  let wanted = search.length >= DEFAULT_MIN_SEARCH_LENGTH ? search : ''

  const vm = reactive({
    text: search,
    /** The drug's name at the price service. */
    drug: undefined as string | undefined,
    prices: loading(findPrices),
    suggest: async (text: string) => withText(await names(), text).slice(0, SUGGESTIONS)
      .map(({ display_text, id }) => ({ id, text: toTitleCase(display_text) })),
    search: searchFor, clear, openOffer,
  })

  // Loads the names ahead of the first suggestion. Nothing needs catching, as `names` turns
  // failures into empty lists.
  void names()

  function searchFor(term: string) {
    wanted = vm.text = term
    // The old prices go before loading starts, so that they don't show under the new search.
    vm.prices.data = undefined
    void vm.prices.load()
    void noteInAddress({ search: term || undefined })
  }
  /** Runs when the member clears the text. Prices that show stay until the next search. */
  function clear() {
    if (!pricesOf(vm.prices.data).length) searchFor('')
    else void noteInAddress({ search: undefined })
  }

  /** Undefined without a search, `{}` for a drug without prices. */
  async function findPrices(): Promise<DrugPriceComparison | undefined> {
    vm.drug = undefined
    if (!wanted) return undefined
    // A second search may start while this one runs, so the drug search goes through `newest`
    // before its result sets `vm.drug`.
    const { candidates } = await newest(prescriptionService.goodRXDrugSearch({ query: wanted }))
    vm.drug = candidates?.[0]
    if (!vm.drug) return {}
    // A refusal as a bad request means that the drug has no prices and gives `{}`, as does an
    // empty answer. Other errors are thrown on, so that they show as a failed load.
    return prescriptionService.goodRXPriceCompare({ name: vm.drug }).then((prices) => prices ?? {}, (error: ApiError) => {
      if (error.status === settings.BAD_REQUEST) return {}
      throw error
    })
  }
  function openOffer({ url }: DrugPrice, type: OfferKind) {
    // A click is reported only for a coupon whose address could be opened.
    if (openAddress(url) && type === 'coupon') sendQuietly(prescriptionService.goodRXGetCouponClick())
  }
  return vm
}
export type PricingComparisonCtrl = ReturnType<typeof PricingComparisonCtrl>
