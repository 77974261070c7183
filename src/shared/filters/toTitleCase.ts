/*
 * Capitalizes the first letter of each word, lowers the rest and registers this as a filter.
 */
import { Orvia } from '@/core/orvia'

/**
 * An apostrophe inside a word doesn't end it, but a hyphen does: "o'brien-smith" gives
 * "O'brien-Smith".
 */
const WORDS = /[\p{L}\p{M}\p{N}_]+(?:['’][\p{L}\p{M}\p{N}_]+)*/gu

/** Writes "o'brien-smith" as "O'Brien-Smith". */
export const toTitleCase = <Text extends string | null | undefined>(text: Text): Text =>
  text && text.replace(WORDS, (word) => word[0]!.toUpperCase() + word.slice(1).toLowerCase()) as Text

declare module '@/core/orvia' { interface Filters { toTitleCase: typeof toTitleCase } }
Orvia.filter('toTitleCase', toTitleCase)
