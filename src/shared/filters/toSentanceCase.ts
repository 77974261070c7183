import { Orvia } from '@/core/orvia'

/** Makes only the first letter a capital, also after a "¿" as in Spanish. */
export const toSentanceCase = <Text extends string | null | undefined>(text: Text): Text =>
  text && text.toLowerCase().replace(/^[^\p{L}\p{N}]*\p{L}/u, (start) => start.toUpperCase()) as Text

declare module '@/core/orvia' { interface Filters { toSentanceCase: typeof toSentanceCase } }
Orvia.filter('toSentanceCase', toSentanceCase)
