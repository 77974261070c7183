/** Replaces every match of each key, which is a pattern, in the order of the map. */
export const allReplace = (text: string, replacements: Record<string, string>): string =>
  Object.entries(replacements).reduce((done, [pattern, by]) => done.replace(new RegExp(pattern, 'g'), by), text)
