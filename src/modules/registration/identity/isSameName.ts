interface Name { firstName?: string, lastName?: string }

/** Ignores accents, hyphens and capitals. */
const plain = (name = '') => name.replaceAll('-', ' ').normalize('NFD').replace(/[^\p{L}\s]/gu, '').toLowerCase().trim()
const firstOf = (name?: string) => plain(name).split(/\s/)[0]
const lastOf = (name?: string) => plain(name).replace(/\s/g, '')

/** Further first names are often left out, so they don't count. */
export const isSameName = (one: Name, other: Name) =>
  !!firstOf(one.firstName) && firstOf(one.firstName) === firstOf(other.firstName) && lastOf(one.lastName) === lastOf(other.lastName)
