/*
 * Runs the page of modal samples, with its search text and its list of contents.
 */
import { onScopeDispose, reactive } from 'vue'
import { search } from './search'

/** Wider pages show the list of contents beside the samples. */
const WIDE = 1200

export function ModalsStaticCtrl() {
  // `search` is shared by module, so text from an earlier visit would otherwise remain.
  search.value = ''
  const vm = reactive({
    search,
    showContent: false,
    showHideContent() { vm.showContent = !vm.showContent },
  })

  // Only ever opens the list: 1201 pixels open it, and shrinking the window doesn't close it
  // again.
  const showWhereWide = () => { vm.showContent ||= document.body.clientWidth > WIDE }
  showWhereWide()
  window.addEventListener('resize', showWhereWide)
  onScopeDispose(() => window.removeEventListener('resize', showWhereWide))
  return vm
}
export type ModalsStaticCtrl = ReturnType<typeof ModalsStaticCtrl>
