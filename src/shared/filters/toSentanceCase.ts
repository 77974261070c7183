import { Orvia } from '@/core/orvia'

export const toSentanceCase = <Text extends string | null | undefined>(text: Text): Text =>
  text && text[0]!.toUpperCase() + text.slice(1).toLowerCase() as Text

declare module '@/core/orvia' { interface Filters { toSentanceCase: typeof toSentanceCase } }
Orvia.filter('toSentanceCase', toSentanceCase)
