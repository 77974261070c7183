interface Name { firstName?: string, lastName?: string }

/** Accents, hyphens and capitals are written in many ways. */
const plain = (name = '') => name.replaceAll('-', ' ').normalize('NFD').replace(/[^\p{L}\s]/gu, '').toLowerCase().trim()
const firstOf = (name?: string) => plain(name).split(/\s/)[0]
const lastOf = (name?: string) => plain(name).replace(/\s/g, '')

/** Second first names are often left out. */
export const isSameName = (one: Name, other: Name) =>
  !!firstOf(one.firstName) && firstOf(one.firstName) === firstOf(other.firstName) && lastOf(one.lastName) === lastOf(other.lastName)
