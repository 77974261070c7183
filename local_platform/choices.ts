import type { Choice } from '@/shared/records/choice'

/** Numbered from 1. */
export const choices = (...texts: string[]): Choice[] => texts.map((display_text, index) => ({ id: index + 1, display_text }))
