/**
 * Joins the names that are present, so a missing middle name leaves no double space.
 */
interface PersonName { first_name?: string | null, middle_name?: string | null, last_name?: string | null }

export const getFullName = ({ first_name, middle_name, last_name }: PersonName): string =>
  [first_name, middle_name, last_name].filter(Boolean).join(' ')
