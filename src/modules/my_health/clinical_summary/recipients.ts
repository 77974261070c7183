import type { Moment } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import { toDay } from '@/core/texts/days'
import { translate } from '@/core/texts/texts'
import type { FamilyHistoryTree, FamilyMemberList, FamilySlot } from '@/modules/settings/family_history/familyMembers'
import type { KinfoldMember } from '@/shared/records/kinfoldMember'
import type { ProviderUser } from '@/shared/records/providerRecords'

const { COMMON_RELATION: { SPOUSE, WIFE } } = OV_CONSTANTS

/** Somebody with whom the summary may be shared. */
export interface Recipient {
  display_text: string
  firstName: string
  lastName: string
  email: string
  /** In the words of the relationship choices. */
  relationship?: string
}

const RELATIONS: Record<string, string> = {
  father: 'Father', mother: 'Mother', brother: 'Brother', sister: 'Sister',
  paternal_grandfather: 'Paternal Grandfather', paternal_grandmother: 'Paternal Grandmother',
  maternal_grandfather: 'Maternal Grandfather', maternal_grandmother: 'Maternal Grandmother',
  1: 'Husband', 2: 'Wife', 3: 'Son', 4: 'Daughter', 5: 'Others', 6: 'Step Son', 7: 'Step Daughter', 8: 'Domestic Partner', 9: 'Child',
}

const ELDERS = [
  'mother', 'father', 'paternal_grandfather', 'paternal_grandmother', 'maternal_grandfather', 'maternal_grandmother',
] as const

type Person = Partial<Exclude<FamilySlot, { id?: undefined }>>
function entry(person: Person | ProviderUser, relation?: string | number | null): Recipient {
  const relationship = RELATIONS[relation ?? ''] ?? (relation ? String(relation) : undefined)
  const [firstName, lastName] = [person.first_name ?? '', person.last_name ?? '']
  return { display_text: [firstName, lastName].filter(Boolean).join(' '), firstName, lastName, email: person.email?.toLowerCase() ?? '', relationship }
}

const isSame = (one: Recipient, other: Recipient) => one.firstName === other.firstName && one.lastName === other.lastName
  && (one.relationship?.toLowerCase() === other.relationship?.toLowerCase() || (other.relationship === SPOUSE && one.relationship === WIFE))

interface People {
  family: FamilyMemberList
  tree: Partial<FamilyHistoryTree>
  kinfold: KinfoldMember[]
  providers: ProviderUser[]
}

/** Family who live and are of age, Kinfold members, providers, and whoever isn't listed. */
export function recipientsOf({ family, kinfold, providers, tree }: People, ofAgeBefore: Moment): Recipient[] {
  const mayReceive = ({ date_of_birth, date_of_death, id }: Person) =>
    !!id && !date_of_death && !toDay(date_of_birth)?.isAfter(ofAgeBefore)
  const relatives: [Person, string | number | undefined][] = [
    ...(family.registered_members ?? []).map((one) => [one, one.family_subscriber_relation] as [Person, string]),
    ...(family.invited_members ?? []).map((one) => [one, one.subscriber_relation] as [Person, string]),
    ...(tree.brother ?? []).map((one) => [one, 'brother'] as [Person, string]),
    ...(tree.sister ?? []).map((one) => [one, 'sister'] as [Person, string]),
    ...ELDERS.map((relation) => [tree[relation] ?? {}, relation] as [Person, string]),
  ]
  const listed = relatives.filter(([person]) => mayReceive(person)).map(([person, relation]) => entry(person, relation))
  for (const { email, first_name, last_name, subscriber_relation_raw } of kinfold) {
    const member = entry({ email, first_name, last_name }, subscriber_relation_raw)
    if (!listed.some((one) => isSame(one, member))) listed.push(member)
  }
  return [
    ...listed,
    ...providers.map((provider) => {
      const { first_name, last_name, name_prefix } = provider
      return { ...entry(provider, 'Provider'), display_text: [name_prefix, first_name, last_name].filter(Boolean).join(' ') }
    }),
    { display_text: translate('Others'), firstName: '', lastName: '', email: '' },
  ]
}
