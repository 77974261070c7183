import type { MfConnectClient, MfDirectoryEntry, MfLocation } from './mfConnectClient'

export const startCase = (text?: string | null) => (text ?? '').replace(/['’]/g, '').replace(/(\p{Ll})(\p{Lu})/gu, '$1 $2').split(/[^\p{L}\p{M}\p{N}]+/u)
  .filter(Boolean).map((word) => word[0]!.toUpperCase() + word.slice(1)).join(' ')

/** Removes duplicates. Entries without the key stay, as a place may belong to no practice. */
const eachOnce = (entries: MfDirectoryEntry[], key: 'providerId' | 'practiceId') =>
  entries.filter((entry, place) => !entry[key] || entries.findIndex((one) => one[key] === entry[key]) === place)

/** Doctors and practices near a place, each once. */
export async function findDirectoryLocations(client: MfConnectClient, term: string, zip: string) {
  const found = await client.findAllDirectorySearch({ searchQuery: term.trim().replace(/^dr[. ]/i, ''), zip })
  return {
    providers: eachOnce(found.filter(({ providerId }) => providerId), 'providerId'),
    practices: eachOnce(found.filter(({ providerId }) => !providerId), 'practiceId'),
  }
}

export function getFullLocationAddress(record: MfDirectoryEntry['address']) {
  const { address, city, state, zipcode } = record ?? {}
  return [[address, city, state].filter(Boolean).join(', '), zipcode].filter(Boolean).join(' ')
}
export function getLocationName({ address, name, practice }: MfDirectoryEntry) {
  const [own, whole] = [name, practice?.name].map((text) => startCase(text?.toLowerCase()))
  return (own === whole ? own : [whole, own].filter(Boolean).join(': ')) || getFullLocationAddress(address)
}

/** The office or facility of a search result, as portals are only listed for these. */
export function selectDirectoryObject({ facilityId, officeId, sourceId, type }: MfDirectoryEntry): MfLocation {
  if (officeId || type === 'OFFICE') return { id: officeId ?? sourceId!, type: 'OFFICE' }
  if (facilityId || type === 'FACILITY') return { id: facilityId ?? sourceId!, type: 'FACILITY' }
  throw new Error('Neither an office nor a facility.')
}
