/**
 * Writes a typed name as the platform's lists do: with ' where phones type ’, and without the full stop that they add to
 * dictated words. Not for searching texts by members and editors, which may have either.
 */
export const asListed = (typed?: string | null) => typed?.replaceAll('’', '\'').replace(/\.\s*$/, '')

/** A text without accents and capitals, for searching. All characters keep their positions. */
export const searchable = (text?: string | null) =>
  text?.replace(/[^\0-\x7f]/g, (sign) => sign === '’' ? '\'' : sign.normalize('NFD')[0]!).toLowerCase() ?? ''

export const contains = (text: string | null | undefined, typed: string) => searchable(text).includes(searchable(asListed(typed)).trim())
