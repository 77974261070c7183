/*
 * Loads the list of contents, groups it by section and keeps track of which sections are open.
 * That state is noted in the page's address and read from there at the start, so it outlives a
 * visit to another page.
 */
import { reactive, watch } from 'vue'
import { loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { encodeWayBack, readWayBack } from '@/core/wayBack'
import type { SectionalChallenge } from './covidContentService'

/** Articles and videos by section. Open sections stay open for members who come back. */
export function CovidContentCtrl({ covidContentService }: Services, { params }: ScreenInputs) {
  const record = readWayBack()
  const isOpenCard = reactive({ ...record.isOpenCard })

  async function load() {
    const sections = new Map<string, SectionalChallenge[]>()
    for (const item of await covidContentService.getContentList()) {
      // Items keep the order of the answer within their section; only the section names are
      // sorted.
      sections.set(item.challenge_class, [...sections.get(item.challenge_class) ?? [], item])
    }
    const names = [...sections.keys()].sort()
    // Fills in new sections as closed and leaves those restored from the address as they were.
    for (const name of names) isOpenCard[name] ??= { value: false }
    return names.map((name) => ({ name, items: sections.get(name)! }))
  }
  const vm = reactive({ sections: loading(load), isOpenCard })
  watch(isOpenCard, () => {
    const noted = encodeWayBack({ ...record, isOpenCard })
    // Filling in closed sections during loading triggers this watcher too, so nothing is noted
    // before there is data. The comparison skips a state that the address already holds.
    if (vm.sections.data && noted !== params.params) void noteInAddress({ params: noted })
  }, { deep: true })
  return vm
}
export type CovidContentCtrl = ReturnType<typeof CovidContentCtrl>

declare module '@/core/wayBack' {
  interface BackParams { isOpenCard?: Record<string, { value: boolean }> }
}
