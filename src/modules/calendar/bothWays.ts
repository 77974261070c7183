import { reactive } from 'vue'
import { latest } from '@/core/latest'
import { keepPlace, leadTo } from './keepPlace'

type Way = 'earlier' | 'later'
interface Found<Row> {
  rows: Row[]
  /** Nothing more comes that way. */
  isEnd: boolean
}

/** Rows in the order of time, to which more come before the first and after the last one. */
export interface BothWays<Row> {
  rows: Row[]
  loading?: Way
  failed?: Way
  ends: Record<Way, boolean>
  load(way: Way): Promise<void>
  /** Begins anew: the question has changed. */
  restart(): Promise<void>
}

/** `ask` goes on from the first or last row, if there is one. No more than `most` are held, by their `size`. */
export function bothWays<Row>(
  ask: (way: Way, from?: Row) => Promise<Found<Row>>, most: number, size: (row: Row) => number = () => 1,
): BothWays<Row> {
  const newest = latest()
  const list = reactive({ rows: [], ends: {}, loading: undefined, failed: undefined, load, restart }) as unknown as BothWays<Row>

  async function load(way: Way) {
    if (list.loading || list.ends[way]) return
    Object.assign(list, { loading: way, failed: undefined })
    try {
      const { isEnd, rows } = await newest(ask(way, list.rows.at(way === 'later' ? -1 : 0)))
      await keepPlace(() => {
        list.rows = way === 'later' ? [...list.rows, ...rows] : [...rows, ...list.rows]
        list.ends[way] = isEnd
        dropFarthest(way)
      })
    } catch {
      list.failed = way
    }
    list.loading = undefined
  }

  /** It is asked for again on the way back. */
  function dropFarthest(way: Way) {
    let held = list.rows.reduce((sum, row) => sum + size(row), 0)
    while (held > most && list.rows.length > 1) {
      held -= size((way === 'later' ? list.rows.shift() : list.rows.pop())!)
      list.ends[way === 'later' ? 'earlier' : 'later'] = false
    }
  }

  async function restart() {
    Object.assign(list, { rows: [], ends: {}, loading: undefined, failed: undefined })
    await load('later')
    if (list.failed) return
    const isAhead = list.rows.length > 0
    leadTo(0)
    await load('earlier')
    if (!isAhead) leadTo(-1)
  }
  return list
}
