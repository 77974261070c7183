import { OV_CONSTANTS } from '../constants/first'
import type { ListPage } from '../loading/endlessList'
import type { ApiError } from './client'
import { recordsOf } from './recordsOf'

/** The rows of all pages, for lists that are shown or searched as a whole. */
export async function everyPage<Row>(ask: (page: number) => Promise<ListPage<Row>>): Promise<Row[]> {
  const rows: Row[] = []
  for (let page = 1, last = ''; ; page++) {
    const { next, results }: ListPage<Row> = await ask(page).catch((error: ApiError) => {
      if (page > 1 && error.status === OV_CONSTANTS.settings.NOT_FOUND) return {}
      throw error
    })
    const found = recordsOf(results)
    const text = JSON.stringify(found)
    // Some platforms always name a next page, and repeat the last one for ever.
    if (!found.length || text === last) return rows
    rows.push(...found)
    if (!next) return rows
    last = text
  }
}
