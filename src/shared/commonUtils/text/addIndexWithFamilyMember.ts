export const addIndexWithFamilyMember = (texts: string[]): { id: number, display_text: string }[] =>
  texts.map((display_text, id) => ({ id, display_text }))
