import { within } from '../timers'

const LONGEST_WAIT = 3_000

/**
 * For a lost answer: what has been added since the list was read here first. An older record may look just like the one that was
 * sent, and where nobody knows what was there, nobody can tell.
 */
export function additions<Answer>(read: () => Promise<Answer>) {
  let known: { answer: Answer } | undefined
  let isOut = false
  const before = read().then((answer) => { if (!isOut) known = { answer } }, () => {})
  return {
    /** Where only what is sent tells which list to read, it waits for this, but not for long. A later list may hold it already. */
    async isRead() {
      await within(LONGEST_WAIT, before)
      isOut = true
    },
    /** Of what looks like it. Records without an id are counted. */
    async find<Row>(
      alike: (answer: Answer) => Row[] | undefined, idOf: (row: Row) => unknown = (row) => (row as { id?: unknown } | null)?.id,
    ): Promise<Row | null | undefined> {
      if (!isOut) await before
      if (!known) return null
      const [older = [], all = []] = [alike(known.answer), alike(await read())]
      const ids = older.map(idOf)
      return all.find((row) => idOf(row) === undefined ? all.length > older.length : !ids.includes(idOf(row)))
    },
  }
}
