/**
 * Finds the id of the first choice with "virtual" in its name, in upper or lower case.
 */
interface FilterChoices { in_person_or_virtual?: { id: string | number, name: string }[] }

export const get_virtual_choice_id = ({ in_person_or_virtual: choices }: FilterChoices): string | number | undefined =>
  choices?.find(({ name }) => name.toLowerCase().includes('virtual'))?.id
