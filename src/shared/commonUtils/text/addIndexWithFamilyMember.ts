/*
 * Turns texts into choices whose `id` is the text's zero-based position.
 */
import type { Choice } from '../../records/choice'

export const addIndexWithFamilyMember = (texts: string[]): Choice[] =>
  texts.map((display_text, id) => ({ id, display_text }))
