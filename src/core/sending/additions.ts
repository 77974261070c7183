import { within } from '../timers'

const LONGEST_WAIT = 3_000

/**
 * Finds a new record after a lost answer. An older one may look the same, so
 * the list is read at once, for comparison. If that fails, `find` returns null.
 */
export function additions<Answer>(read: () => Promise<Answer>) {
  let known: { answer: Answer } | undefined
  let isOut = false
  const before = read().then((answer) => { if (!isOut) known = { answer } }, () => {})
  return {
    /**
     * Await this before sending, if the first reading has only just begun. A reading
     * that takes too long is ignored, as it may hold the new record already.
     */
    async isRead() {
      await within(LONGEST_WAIT, before)
      isOut = true
    },
    /** Returns the new one of the records that `alike` picks. Records without ids count as new when there are more of them than before. */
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
