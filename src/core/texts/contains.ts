/** Replaces the ’ that phones type by ', as in the names of the platform's lists. Texts by members and editors may have either. */
export const asListed = (typed?: string | null) => typed?.replaceAll('’', '\'')

/** A text without accents and capitals, for searching. All characters keep their positions. */
export const searchable = (text?: string | null) =>
  asListed(text)?.replace(/[^\0-\x7f]/g, (sign) => sign.normalize('NFD')[0]!).toLowerCase() ?? ''

export const contains = (text: string | null | undefined, typed: string) => searchable(text).includes(searchable(typed).trim())
