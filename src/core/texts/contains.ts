/**
 * A typed name as the platform's own lists write it: with ', where phones type ’, and without the full stop that phones put after
 * dictated words. Texts by members and editors may have either sign, so a search among those goes out as it was typed.
 */
export const asListed = (typed?: string | null) => typed?.replaceAll('’', '\'').replace(/\.\s*$/, '')

/** A text without accents and capitals, for searching. All characters keep their positions. */
export const searchable = (text?: string | null) =>
  text?.replace(/[^\0-\x7f]/g, (sign) => sign === '’' ? '\'' : sign.normalize('NFD')[0]!).toLowerCase() ?? ''

export const contains = (text: string | null | undefined, typed: string) => searchable(text).includes(searchable(asListed(typed)).trim())
