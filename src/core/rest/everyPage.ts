import type { ListPage } from '../loading/endlessList'
import { recordsOf } from './recordsOf'

/** The rows of all pages, for what shows or is searched as a whole. */
export async function everyPage<Row>(ask: (page: number) => Promise<ListPage<Row>>): Promise<Row[]> {
  const rows: Row[] = []
  for (let page = 1; ; page++) {
    const { next, results } = await ask(page)
    rows.push(...recordsOf(results))
    if (!next || !results?.length) return rows
  }
}
