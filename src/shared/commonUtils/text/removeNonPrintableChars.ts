/** Keeps plain ASCII alone. */
export const removeNonPrintableChars = (text: string): string => text.replace(/[^\0-\x7f]/g, '')
