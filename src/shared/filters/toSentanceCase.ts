import { Orvia } from '@/core/orvia'

/** In Spanish a "¿" may stand before the first letter. */
export const toSentanceCase = <Text extends string | null | undefined>(text: Text): Text =>
  text && text.toLowerCase().replace(/^[^\p{L}\p{N}]*\p{L}/u, (start) => start.toUpperCase()) as Text

declare module '@/core/orvia' { interface Filters { toSentanceCase: typeof toSentanceCase } }
Orvia.filter('toSentanceCase', toSentanceCase)
