import { reactive } from 'vue'
import { latest } from '../latest'
import type { ApiError } from '../rest/client'
import { askAgain } from '../rest/askAgain'
import { recordsOf } from '../rest/recordsOf'
import { loadPageAnew, needsNewPage } from './lostFile'

export interface ListPage<Row> {
  /** Absent or null if there are no rows. */
  results?: Row[] | null
  /** Absent on the last page. */
  next?: unknown
}

/** A list that goes on while the member scrolls. `<endless-list>` shows it. */
export interface EndlessList<Row> {
  rows: Row[]
  isLoading: boolean
  error?: unknown
  /** The page that loads, or has failed, belongs above the first row. */
  isGoingUp: boolean
  /** The page that loads replaces all rows. */
  isAnew: boolean
  isAtStart: boolean
  isComplete: boolean
  firstPage: number
  /** Loads the next page, or retries the one that failed. */
  more(): Promise<void>
  /** Loads the page above the first row. */
  earlier(): Promise<void>
  /** Starts again with the first page, as after a change of the filter. */
  restart(): Promise<void>
  remove(isGone: (row: Row) => boolean): void
}

interface Extent {
  /** The page to begin with. The list goes on in both directions. */
  firstPage?: number
  /** The list also goes on above page 1, with pages 0, -1 ... The earliest has no `next`. */
  isOpenAbove?: boolean
  /** How many pages are kept. The farthest ones are dropped, and loaded again when the member comes back to them. */
  mostPages?: number
  /** Loads all pages one after the other, without scrolling. */
  isWhole?: boolean
}

const NO_MORE_PAGES = 404
const idOf = (row: unknown) => (row as { id?: unknown }).id

/** Requests the first page at once. Pages count from 1. */
export function endlessList<Row>(
  ask: (page: number) => Promise<ListPage<Row> | null>, { firstPage = 1, isOpenAbove = false, isWhole = false, mostPages = Infinity }: Extent = {},
): EndlessList<Row> {
  const newest = latest()
  let pages: Row[][] = []
  const list = reactive({
    rows: [], isLoading: false, error: undefined, isGoingUp: false, isAnew: true,
    isAtStart: !isOpenAbove && firstPage === 1, isComplete: false, firstPage,
    more: () => load(false), earlier: () => load(true), restart, remove,
  }) as unknown as EndlessList<Row>

  async function load(isGoingUp: boolean): Promise<void> {
    if (list.isLoading || (isGoingUp ? list.isAtStart : list.isComplete)) return
    const isAgain = !!list.error
    const isShown = isAgain || list.rows.length > 0
    Object.assign(list, { isLoading: true, error: undefined, isGoingUp, isAnew: !pages.length })
    if (pages.length === mostPages) dropFarthest()
    try {
      const page = list.firstPage + (isGoingUp ? -1 : pages.length)
      // Call `ask` a moment later: it may read the screen's `vm`, which is still being created.
      const answer = await newest(Promise.resolve().then(() => isShown ? askAgain(() => ask(page)) : ask(page)))
      const { results, next } = answer ?? {}
      // New records push others to the next page, so skip rows that are here already.
      const known = new Set(pages.flat().map(idOf))
      const rows = recordsOf(results).filter((row) => idOf(row) == null || !known.has(idOf(row)))
      if (isGoingUp) {
        pages.unshift(rows)
        list.firstPage--
        list.isAtStart = isOpenAbove ? !next : list.firstPage === 1
      } else {
        pages.push(rows)
        // Some platforms always name a next page. When all pages load by themselves, an empty one ends the list.
        list.isComplete = !next || (isWhole && !rows.length)
      }
      list.rows = pages.flat()
    } catch (error) {
      if (isAgain && await newest(needsNewPage(error))) void loadPageAnew()
      const isPastTheEnd = !isGoingUp && (error as ApiError).status === NO_MORE_PAGES
      if (isPastTheEnd && pages.length) list.isComplete = true
      else if (isPastTheEnd && list.firstPage > 1) return restart()
      else list.error = error
      // If the first page after a restart fails, remove the old rows: they may belong to another filter.
      if (!pages.length) list.rows = []
    }
    list.isLoading = false
    if (isWhole && !list.error) await load(false)
  }

  function dropFarthest() {
    if (list.isGoingUp) {
      pages.pop()
      list.isComplete = false
    } else {
      pages.shift()
      list.firstPage++
      list.isAtStart = false
    }
    list.rows = pages.flat()
  }

  function remove(isGone: (row: Row) => boolean) {
    pages = pages.map((rows) => rows.filter((row) => !isGone(row)))
    list.rows = pages.flat()
  }

  function restart() {
    pages = []
    Object.assign(list, { isLoading: false, isAtStart: !isOpenAbove, isComplete: false, firstPage: 1 })
    // The list jumps back to page 1, so don't show the old rows while page 1 loads.
    if (isOpenAbove) list.rows = []
    return load(false)
  }
  void list.more()
  return list
}
