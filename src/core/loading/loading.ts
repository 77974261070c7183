import { reactive } from 'vue'
import { latest } from '../latest'
import { askAgain } from '../rest/askAgain'
import { loadPageAnew, needsNewPage } from './lostFile'

/** One part of a screen that has to be fetched. `<load-state>` shows it. */
export interface Loading<T> {
  /** The last answer stays while the next one is on its way. */
  data?: T
  isLoading: boolean
  error?: unknown
  load(): Promise<void>
}

/** Requests the data at once. Only the newest answer counts. */
export function loading<T>(ask: () => Promise<T>): Loading<T> {
  const newest = latest()
  const part = reactive({ isLoading: false, error: undefined, load }) as Loading<T>

  async function load() {
    const isAgain = !!part.error
    const isShown = isAgain || part.data !== undefined
    part.isLoading = true
    part.error = undefined
    try {
      // Call `ask` a moment later: it may read the screen's `vm`, which is still being created.
      part.data = await newest(Promise.resolve().then(isShown ? () => askAgain(ask) : ask))
    } catch (error) {
      if (isAgain && await newest(needsNewPage(error))) void loadPageAnew()
      part.data = undefined
      part.error = error
    }
    part.isLoading = false
  }
  void load()
  return part
}
