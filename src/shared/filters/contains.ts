/** Phones write ’ where lists have '. Each sign keeps its place. */
export const searchable = (text?: string | null) => (text ?? '').toLowerCase().replaceAll('’', '\'')

/** Whether an entry of a list is among those that somebody looks for. */
export const contains = (text: string | null | undefined, typed: string) => searchable(text).includes(searchable(typed).trim())
