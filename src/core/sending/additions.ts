/**
 * For a lost answer: what has been added since the list was read here first. An older record may look just like the one that was
 * sent, and where nobody knows what was there, nothing counts as new.
 */
export function additions<Answer>(read: () => Promise<Answer>) {
  const before = read().then((answer) => ({ answer }), () => undefined)
  return {
    /** Where only what is sent tells which list to read, it waits for this. */
    isRead: before.then(() => {}),
    /** Of what looks like it. Records without an id are counted. */
    async find<Row>(
      alike: (answer: Answer) => Row[] | undefined, idOf: (row: Row) => unknown = (row) => (row as { id?: unknown } | null)?.id,
    ): Promise<Row | undefined> {
      const [known, now] = await Promise.all([before, read()])
      if (!known) return
      const [older = [], all = []] = [alike(known.answer), alike(now)]
      const ids = older.map(idOf)
      return all.find((row) => idOf(row) === undefined ? all.length > older.length : !ids.includes(idOf(row)))
    },
  }
}
