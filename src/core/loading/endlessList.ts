import { reactive } from 'vue'
import { latest } from '../latest'
import type { ApiError } from '../rest/client'
import { askAgain } from '../rest/askAgain'
import { recordsOf } from '../rest/recordsOf'
import { loadPageAnew, needsNewPage } from './lostFile'

export interface ListPage<Row> {
  /** Absent or null where nothing is there. */
  results?: Row[] | null
  /** Absent on the last page. */
  next?: unknown
}

/** A list that goes on while the member scrolls. `<endless-list>` shows it. */
export interface EndlessList<Row> {
  rows: Row[]
  isLoading: boolean
  error?: unknown
  /** What loads, or has failed, belongs above the first row. */
  isGoingUp: boolean
  /** What loads takes the place of all rows. */
  isAnew: boolean
  /** Nothing comes before the first row. */
  isAtStart: boolean
  /** Nothing comes after the last row. */
  isComplete: boolean
  /** The number of the page that the rows begin with. */
  firstPage: number
  /** The next page, or once more the one that failed. */
  more(): Promise<void>
  /** The page above the first row. */
  earlier(): Promise<void>
  /** Begins anew: the question has changed. */
  restart(): Promise<void>
  /** What the member has taken out stays out as the list goes on. */
  remove(isGone: (row: Row) => boolean): void
}

interface Extent {
  /** The list begins with it, and goes on in both directions. */
  firstPage?: number
  /** Pages 0, -1 ... come before the first one. The earliest has no `next`. */
  isOpenAbove?: boolean
  /** How many are held at once. Those farthest away go, and are asked for again once the member comes back to them. */
  mostPages?: number
  /** Shows and counts as a whole: the pages follow one another by themselves. */
  isWhole?: boolean
}

const NO_MORE_PAGES = 404
const idOf = (row: unknown) => (row as { id?: unknown }).id

/** Asks for its first page at once. Pages count from 1. */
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
      // A moment later, when the screen that holds the list is there for the question to look at.
      const answer = await newest(Promise.resolve().then(() => isShown ? askAgain(() => ask(page)) : ask(page)))
      const { results, next } = answer ?? {}
      // What has come in meanwhile pushes others on to the next page.
      const known = new Set(pages.flat().map(idOf))
      const rows = recordsOf(results).filter((row) => idOf(row) == null || !known.has(idOf(row)))
      if (isGoingUp) {
        pages.unshift(rows)
        list.firstPage--
        list.isAtStart = isOpenAbove ? !next : list.firstPage === 1
      } else {
        pages.push(rows)
        // Some platforms name another page for ever.
        list.isComplete = !next || (isWhole && !rows.length)
      }
      list.rows = pages.flat()
    } catch (error) {
      if (isAgain && await newest(needsNewPage(error))) void loadPageAnew()
      const isPastTheEnd = !isGoingUp && (error as ApiError).status === NO_MORE_PAGES
      if (isPastTheEnd && pages.length) list.isComplete = true
      else if (isPastTheEnd && list.firstPage > 1) return restart()
      else list.error = error
      // What answered the last question is no answer to this one.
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
    // It begins at another place.
    if (isOpenAbove) list.rows = []
    return load(false)
  }
  void list.more()
  return list
}
