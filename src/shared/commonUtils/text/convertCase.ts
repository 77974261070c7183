/*
 * Picks a text filter by its name; a kind without a filter, such as "upper", leaves the text as it
 * is.
 */
import { toSentanceCase } from '../../filters/toSentanceCase'
import { toTitleCase } from '../../filters/toTitleCase'

const CASES = { titleCase: toTitleCase, sentenceCase: toSentanceCase }

export const convertCase = (kind: string, text: string): string => CASES[kind as keyof typeof CASES]?.(text) ?? text
