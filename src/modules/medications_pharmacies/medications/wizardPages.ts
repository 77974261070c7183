export interface WizardPage {
  name: 'FIND_MEDICATION' | 'ADD_MEDICATION' | 'ADD_REMINDER' | 'ADD_PHOTOS' | 'ADD_MEDICATION_SUCCESS'
  title: string
  /** Counts in "Step 1 of 3". */
  isStep: boolean
}

/** The short flow has no pages for reminder and photos. */
export function wizardPages({ hasReminder, isEditing, isShort }: Record<'hasReminder' | 'isEditing' | 'isShort', boolean>): WizardPage[] {
  const details: WizardPage[] = isShort ? [] : [
    { name: 'ADD_REMINDER', title: isEditing && hasReminder ? 'Edit Reminder' : 'Add Reminder', isStep: true },
    { name: 'ADD_PHOTOS', title: 'Add Photos', isStep: true },
  ]
  return [
    ...isShort && isEditing ? [] : [{ name: 'FIND_MEDICATION', title: 'Search Medicine', isStep: !isEditing } as const],
    { name: 'ADD_MEDICATION', title: isEditing ? 'Edit Medicine' : 'Add Medicine', isStep: true },
    ...details,
    { name: 'ADD_MEDICATION_SUCCESS', title: 'Confirmation', isStep: false },
  ]
}
