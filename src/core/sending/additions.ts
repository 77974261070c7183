import { within } from '../timers'

const LONGEST_WAIT = 3_000

/**
 * After a lost answer: finds the new record by comparing the list with a first reading,
 * as an older record may look just the same. If that reading failed, `find` returns null.
 */
export function additions<Answer>(read: () => Promise<Answer>) {
  let known: { answer: Answer } | undefined
  let isOut = false
  const before = read().then((answer) => { if (!isOut) known = { answer } }, () => {})
  return {
    /**
     * For a list that is first read when the change is sent: waits for that reading, but not
     * for long. If it arrives later, it is ignored, as it may hold the new record already.
     */
    async isRead() {
      await within(LONGEST_WAIT, before)
      isOut = true
    },
    /** Finds the new one among the records that `alike` picks. Records without ids count as new when there are more of them than before. */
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
