import { translate } from './texts'

/** "A, B and C" in the member's language. */
export const enumerate = (names: string[], word: 'and' | 'or' = 'and') =>
  [names.slice(0, -1).join(', '), names.at(-1)].filter(Boolean).join(` ${translate(word)} `)
