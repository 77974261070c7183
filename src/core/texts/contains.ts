/** Phones write ’ where the platform has ' in the names of its lists. What members and editors have written may have either. */
export const asListed = (typed?: string | null) => typed?.replaceAll('’', '\'')

/** Without accents and capitals, which many leave out. Each sign keeps its place. */
export const searchable = (text?: string | null) =>
  asListed(text)?.replace(/[^\0-\x7f]/g, (sign) => sign.normalize('NFD')[0]!).toLowerCase() ?? ''

/** Whether an entry of a list is among those that somebody looks for. */
export const contains = (text: string | null | undefined, typed: string) => searchable(text).includes(searchable(typed).trim())
