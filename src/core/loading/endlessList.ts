import { reactive } from 'vue'
import { latest } from '../latest'
import type { ApiError } from '../rest/client'

export interface ListPage<Row> {
  results: Row[]
  /** Absent on the last page. */
  next?: unknown
}

/** A list that goes on while the member scrolls. `<endless-list>` shows it. */
export interface EndlessList<Row> {
  rows: Row[]
  isLoading: boolean
  error?: unknown
  /** Nothing comes after the last row. */
  isComplete: boolean
  /** The next page, or once more the one that failed. */
  more(): Promise<void>
  /** Begins anew: the question has changed. */
  restart(): Promise<void>
}

const NO_MORE_PAGES = 404

/** Asks for the first page, which is number 1, at once. */
export function endlessList<Row>(ask: (page: number) => Promise<ListPage<Row>>): EndlessList<Row> {
  const newest = latest()
  let loaded = 0
  const list = reactive({ rows: [], isLoading: false, error: undefined, isComplete: false, more, restart }) as unknown as
    EndlessList<Row>

  async function more() {
    if (list.isLoading || list.isComplete) return
    list.isLoading = true
    list.error = undefined
    try {
      const { results, next } = await newest(ask(loaded + 1))
      list.rows = loaded ? [...list.rows, ...results] : results
      list.isComplete = !next
      loaded++
    } catch (error) {
      if (loaded && (error as ApiError).status === NO_MORE_PAGES) list.isComplete = true
      else list.error = error
      // What answered the last question is no answer to this one.
      if (!loaded) list.rows = []
    }
    list.isLoading = false
  }

  function restart() {
    loaded = 0
    list.isLoading = list.isComplete = false
    return more()
  }
  void more()
  return list
}
