/*
 * Controls the list of allergies with its filter, and the confirmation that a member has none. The
 * current filter is shared state: each load reads it, and a choice in the filter's pop-up replaces
 * it and loads again. Data also arrives through a confirmation or a return to the tab, and each of
 * these ways uses `loadAllergies`, so the list is sorted and marked as filtered or not in the same
 * manner.
 */
import { reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { lookFirst } from '@/core/sending/overNewest'
import { sending, whenSent } from '@/core/sending/sending'
import { isCalled } from '@/core/texts/isCalled'
import { translateMarkup } from '@/core/texts/markup'
import { readWayBack } from '@/core/wayBack'
import { whenBackInFront } from '@/core/whenBackInFront'
import type { AllergyEntry, AllergyFilterPayload } from './allergiesService'

const unfiltered = (): AllergyFilterPayload => ({ severity: null, status: null, type: null })
/** If the text is "Other", the member's own word counts. */
const ownWord = (text?: string | null, own?: string | null) => (isCalled(text, 'Other') ? own : text) || undefined

/**
 * The own name counts if the kind is "Other" or has no name: 'Other' with 'Latex' shows 'Latex',
 * and so does a missing kind. The result is '' at worst, which sorting relies on.
 */
export const shownName = ({ allergy, name }: AllergyEntry): string => (isCalled(allergy?.name, 'Other') && name) || allergy?.name || name || ''
export const shownReaction = ({ other_reaction, reactions }: AllergyEntry) => ownWord(reactions, other_reaction)
export const shownTreatment = ({ other_treatment, treatment }: AllergyEntry) => ownWord(treatment, other_treatment)

export function AllergiesCtrl(services: Services) {
  const { allergiesService, modalService, myHealthService } = services
  const { back } = readWayBack()
  // Replaced as a whole by a choice, because a late answer is recognised by comparing the object
  // itself.
  let filter = unfiltered()

  const vm = reactive({
    mayChange: mayChange('allergy'),
    isBackEnabled: !!back && back !== 'login',
    list: loading(loadAllergies),
    filterCount: 0,
    confirming: sending(() => translateMarkup('An error occurred. Please contact us at [[email]].'), { mayRepeat: true }),
    markHasNoAllergies, openFiltersModal,
    addAllergy: () => void openPage('add_allergy'),
    editAllergy: ({ id }: AllergyEntry) => void openPage('edit_allergy', { allergyId: id }),
  })

  async function loadAllergies() {
    // Noted before the request, so the mark describes the filter that the data was asked with,
    // even if another is chosen meanwhile.
    const isFiltered = !!filter.isFilteredData
    const reply = await allergiesService.getAllergies(filter)
    const nameOf = (entry: AllergyEntry) => shownName(entry).toLowerCase()
    return { ...reply, isFiltered, allergies: [...reply.allergies].sort((one, other) => nameOf(one).localeCompare(nameOf(other))) }
  }

  /** Confirms that there are no allergies. If one was added elsewhere meanwhile, it shows instead. */
  function markHasNoAllergies() {
    return vm.confirming.send(async () => {
      const newest = await lookFirst(loadAllergies)
      // Confirms just if the fresh list is still empty and not confirmed yet, so a repeated click
      // sends nothing more.
      if (!newest.allergies.length && !newest.has_no_allergies) await allergiesService.markHasNoAllergies()
      // An empty list counts as confirmed from here on; with one entry the result is false, and
      // that entry shows.
      return { ...newest, has_no_allergies: !newest.allergies.length }
    }, (newest) => { vm.list.data = newest })
  }

  async function openFiltersModal() {
    const chosen = await modalService.open({
      templateUrl: OV_CONSTANTS.templateUrls.allergiesFilterModal, controller: 'AllergiesFilterCtrl',
      resolve: { filterPayload: filter },
    }).result.catch(() => undefined)
    // Closing the pop-up without a choice rejects the promise, which ends up as undefined here and
    // leaves filter and list alone.
    if (!chosen) return
    filter = chosen
    // Counts the kinds of filter in use, not the chosen values: a type of [1] with null for the
    // others gives 1.
    vm.filterCount = [chosen.type, chosen.status, chosen.severity].filter(Boolean).length
    scrollTo({ top: 0 })
    void vm.list.load()
  }

  whenSent(() => vm.list.load())
  // An allergy added elsewhere must show before the member confirms that there are none.
  whenBackInFront(async () => ({ asked: filter, data: await loadAllergies() }), ({ asked, data }) => {
    // An answer to a replaced filter is dropped, as is one that arrives during a normal load,
    // which will bring its own data. Otherwise it also clears an earlier error.
    if (asked === filter && !vm.list.isLoading) Object.assign(vm.list, { data, error: undefined })
  })
  // Waits for the first data and then runs once. The list does not depend on the intro, so its
  // failure is ignored.
  watch(() => !!vm.list.data, () => { myHealthService.provideGeneralIntro().catch(() => {}) }, { once: true })
  return vm
}
export type AllergiesCtrl = ReturnType<typeof AllergiesCtrl>
