/*
 * Lists the rewards that match the chosen filters and, where it fits, suggests that the member
 * pick a goal. Filters are replaced as a whole, by the dialog or by `reset`, and a watcher then
 * empties the list and loads it again. Each list that arrives goes through `hint`, which uses the
 * session's goal marks to decide whether to open its dialog.
 */
import { computed, reactive, shallowRef, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import type { Loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { whenSent } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { openInfoModal } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import { HAS_GOAL, HINT_SHOWN, isMarked, remember } from './goalMarks'
import type { RewardFilters } from './rewards_filter.vue'
import type { RewardFilterChoices, RewardList } from './rewardsService'

/**
 * A function, because each reset needs a new object: the watcher compares identity and would miss
 * a reset to the same one.
 */
const none = (): RewardFilters => ({ types: [], brands: [], isAffordable: undefined })
/** `choices` may still be loading when the dialog opens. */
export interface RewardsFilterInputs { page: { choices: Loading<RewardFilterChoices>, filters: RewardFilters, reset(): void } }

export function RewardsCtrl({ commonUtils, modalService, rewardsService }: Services) {
  // Shallow, so changing `types` or `brands` in place loads nothing. Assign a new object to
  // `vm.filters` instead.
  const filters = shallowRef(none())
  // `filterCount` counts the kinds of filter in use, not the choices: three types and one brand
  // make 2, and `isAffordable` would add one more.
  const vm = reactive({
    title: commonUtils.getTranslatedTitle('rewards'),
    mayFilter: !!Orvia.rootScope.kinfoldSectionPermissions?.journeys?.read,
    choices: loading(rewardsService.getRewardsFilterChoices),
    filters,
    filterCount: computed((): number =>
      [vm.filters.types.length, vm.filters.brands.length, vm.filters.isAffordable].filter(Boolean).length),
    list: loading(ask),
    reset: () => { vm.filters = none() },
    openFilters,
    openReward: (rewardId: number) => void openPage('reward_details', { rewardId }),
    openHistory: () => void openPage('rewards_history'),
    goBack: () => { void leadBack('journeys') },
  })

  function ask(): Promise<RewardList> {
    // Reads the ref and not `vm.filters`, since `loading` may call this while `vm` is still being
    // built.
    const { brands, isAffordable: enough_points, types } = filters.value
    return rewardsService.getRewards({ enough_points, reward_partner: brands.map(({ id }) => id), reward_type: types.map(({ id }) => id) })
  }

  function openFilters() {
    // The dialog gets the page's own `vm`, so choices that arrive late still show in it.
    // Dismissing it, or closing it without a value, leaves the filters as they are.
    modalService.open<RewardFilters>({
      templateUrl: OV_CONSTANTS.templateUrls.rewardsFilterModal,
      resolve: { page: vm },
    }).result.then((filters) => { if (filters) vm.filters = filters }, () => {})
  }

  /** Suggests, once, that members without a goal set one. */
  function hint({ rewards }: RewardList) {
    // Stands before the filter test on purpose: a goal seen in a filtered list is still proof that
    // there is one.
    if (rewards.some(({ is_targeted }) => is_targeted)) return remember(HAS_GOAL)
    // A filtered list may leave out the member's goal, so don't conclude that there is none.
    if (vm.filterCount || !mayChange('journeys') || isMarked(HINT_SHOWN) || isMarked(HAS_GOAL)) return
    // Marked before the dialog opens, so that a list loaded meanwhile can't open a second one.
    remember(HINT_SHOWN)
    const modal: ModalInstance = openInfoModal({
      heading: translate('Select a Reward Goal!'),
      paragraphs: [translate('Select your reward goal, then complete challenges to earn your reward!')],
      buttons: [{ id: 'okay-button', text: translate('Okay'), onClick: () => modal.dismiss() }],
    })
  }

  watch(() => vm.filters, () => {
    // While the list loads, no rewards of the old filters show.
    vm.list.data = undefined
    void vm.list.load()
  })
  // Skips the undefined that the watcher above sets when the filters change.
  watch(() => vm.list.data, (list) => { if (list) hint(list) })
  whenSent(() => vm.list.load())
  return vm
}
export type RewardsCtrl = ReturnType<typeof RewardsCtrl>
