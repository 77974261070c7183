/*
 * Loads all readings of a kind at once and cuts them into pages here, so turning a page only means
 * changing `page`. Without a kind nothing loads, and there are no pages, links or rows.
 */
import { computed, reactive } from 'vue'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import { WELLNESS_KINDS } from '../../connected_health/wellnessKinds'
import { allReadings, shownReading } from '../../connected_health/wellnessReadings'

const PAGE = 20
const MOST_LINKS = 5

/** All readings of one kind, in pages. */
export function ShowAllDataModalCtrl(_: Services, { activeView }: { activeView: string }) {
  const kind = activeView === 'temperature' ? undefined : WELLNESS_KINDS[activeView]
  const vm = reactive({
    kind,
    readings: kind && loading(() => allReadings(activeView)),
    page: 1,
    pageCount: computed((): number => Math.ceil((vm.readings?.data?.length ?? 0) / PAGE)),
    /** The pages around the one that shows. */
    links: computed((): number[] => {
      // The current page stands in the middle except near the ends: of 10 pages, page 7 gives 5 to
      // 9 and page 10 gives 6 to 10. With 3 pages the inner minimum is at most -1, so the links
      // start at 1.
      const first = Math.max(1, Math.min(vm.page - Math.floor(MOST_LINKS / 2), vm.pageCount - MOST_LINKS + 1))
      return Array.from({ length: Math.min(MOST_LINKS, vm.pageCount) }, (_, index) => first + index)
    }),
    rows: computed((): ReturnType<typeof shownReading>[] => (vm.readings?.data ?? []).slice((vm.page - 1) * PAGE, vm.page * PAGE).map((row) => shownReading(activeView, row))),
  })
  return vm
}
export type ShowAllDataModalCtrl = ReturnType<typeof ShowAllDataModalCtrl>
