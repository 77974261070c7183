/*
 * Searches pharmacies by position, text, filters and page, and hands the chosen one to whoever
 * opened the dialog. `found` reads `position`, `searched`, `vm.page` and `vm.filters` when it
 * loads, so each action changes these first and starts the load afterwards. Searching by name and
 * filtering by place exclude each other: either one clears the other and starts again at page 1.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { plainParams, router } from '@/core/router'
import type { Pharmacy } from '@/modules/medications_pharmacies/pharmaciesService'
import type { LocationSelection } from '@/shared/filters/location/locationSelection'

const { templateUrls } = OV_CONSTANTS

/** Finds a pharmacy for a form. Closes with the chosen one. */
export function PharmaciesSearchCtrl(
  { commonUtils, locationFactory, modalService, pharmaciesService }: Services,
  { modalInstance }: { modalInstance: ModalInstance<Pharmacy> },
) {
  // Parameters of the page below the dialog.
  const { filterMemberState, filters, from, page, search } = plainParams(router.globals.params)
  const { LOCATION_CHOICES, RADIUS_CHOICES } = OV_CONSTANTS[commonUtils.getCurrentLanguageCode()]
  // Never rejects: without a position it resolves to an empty object, and the search goes on
  // without coordinates.
  const locate = () => new Promise<{ latitude?: number, longitude?: number }>((resolve) => {
    locationFactory.getLocation(
      ({ coords: { latitude, longitude } }) => resolve({ latitude, longitude }), () => resolve({}), () => resolve({}))
  })
  let position = locate()
  locationFactory.whenAllowed(() => {
    // The promise has to be replaced before loading, since `found` awaits whichever one `position`
    // holds.
    position = locate()
    void found.load()
  })

  const vm = reactive({
    search: String(search ?? ''),
    page: Number(page) || 1,
    /** Taken over from the page below the dialog. The next search by name clears them. */
    filters: commonUtils.decodeParams(filters) as LocationSelection,
    needsHelp: from === 'talk_to_doctor',
    mayAdd: mayChange('pharmacies'),
    pharmacySearch, changePage, toggleFilters, pharmacyAdd,
    pharmacyDetails: (pharmacy: Pharmacy) => modalInstance.close(pharmacy),
  })
  /** The text last searched for. `vm.search` may have changed since. */
  let searched = vm.search
  const found = loading(async () => pharmaciesService.getPharmacySearchResult({
    ...await position, search: searched || undefined, page: vm.page, distance: vm.filters.distance?.id, zipcode: vm.filters.zipcode,
    ...filterMemberState ? { filter_member_state: true } : {},
  }))

  function showPage(number: number) {
    vm.page = number
    // Drops the results of the page before, so that they don't stand under the new number.
    found.data = undefined
    void found.load()
  }
  function pharmacySearch() {
    searched = vm.search
    vm.filters = {}
    showPage(1)
  }
  function changePage(by: number) {
    // Presses during a load are ignored. `by` is a difference: -1 on page 3 shows page 2.
    if (!found.isLoading) showPage(vm.page + by)
  }

  function toggleFilters() {
    // The zip code is only the default; a choice already among the filters overrides it.
    const here = { locationSelect: LOCATION_CHOICES.zip_code, ...vm.filters }
    commonUtils.openLocationFilterModal(
      RADIUS_CHOICES, [LOCATION_CHOICES.zip_code], [], here, 'Search Results',
    ).result.then((chosen) => {
      searched = vm.search = ''
      vm.filters = chosen
      vm.needsHelp = false
      showPage(1)
    }, () => {})
  }

  function pharmacyAdd() {
    modalService.open({ templateUrl: templateUrls.pharmacy_add, controller: 'PharmacyAddCtrl' }).result.then((added) => {
      // A pharmacy that was just added counts as chosen and closes this dialog, too. Otherwise the
      // same page is loaded again.
      if (added) modalInstance.close(added)
      else void found.load()
    }, () => {})
  }

  return Object.assign(vm, { found })
}
export type PharmaciesSearchCtrl = ReturnType<typeof PharmaciesSearchCtrl>
