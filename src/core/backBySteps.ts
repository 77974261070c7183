import { onScopeDispose, watch } from 'vue'
import { Orvia } from './orvia'

const isOfSteps = () => !!(history.state as { isOfSteps?: boolean } | null)?.isOfSteps

/**
 * On a page of several steps the browser's and the phone's own Back lead to the step before; from the first one they leave.
 * One more entry in the history stands for all steps behind the first.
 */
export function backBySteps(isFirst: () => boolean, back: () => void) {
  let isBehind = isOfSteps()
  let address = location.href

  function keepEntry() {
    if (isBehind || isFirst()) return
    isBehind = true
    address = location.href
    history.pushState({ isOfSteps: true }, '')
  }
  function onMove() {
    const isBack = isBehind && !isOfSteps() && location.href === address
    isBehind = isOfSteps()
    if (!isBack) return
    if (isFirst()) return history.back()
    const { modalService } = Orvia.services
    if (modalService.stack.length) modalService.dismissAll()
    else back()
    keepEntry()
  }
  watch(isFirst, keepEntry, { immediate: true })
  addEventListener('popstate', onMove)
  onScopeDispose(() => removeEventListener('popstate', onMove))
}
