import type { Moment } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import { isAlike } from '@/core/sending/isAlike'
import { toDay } from '@/core/texts/days'
import { translate } from '@/core/texts/texts'
import type { FamilyHistoryTree, FamilyMemberList, FamilySlot } from '@/modules/settings/family_history/familyMembers'
import type { KinfoldMember } from '@/shared/records/kinfoldMember'
import { namesakes, providerLines } from '@/shared/records/namesakes'
import type { ProviderRecord, ProviderUser } from '@/shared/records/providerRecords'

const { COMMON_RELATION: { SPOUSE, WIFE } } = OV_CONSTANTS

export interface Recipient {
  display_text: string
  firstName: string
  lastName: string
  email: string
  /** Id of a relationship choice, maybe with other capital letters. */
  relationship?: string
  /** Shown below the name when several recipients share it. */
  lines?: string[]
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

const isSame = (one: Recipient, other: Recipient) => isAlike(one.firstName, other.firstName) && isAlike(one.lastName, other.lastName)
  && (one.relationship?.toLowerCase() === other.relationship?.toLowerCase() || (other.relationship === SPOUSE && one.relationship === WIFE))

interface People {
  family: FamilyMemberList
  tree: Partial<FamilyHistoryTree>
  kinfold: KinfoldMember[]
  providers: ProviderRecord[]
}

/** Living relatives of age, Kinfold members, providers, and "Others" for anybody else. */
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
  const relativesListed = relatives.filter(([person]) => mayReceive(person)).map(([person, relation]) => entry(person, relation))
  const members = kinfold.map(({ email, first_name, invitee_first_name, invitee_last_name, last_name, subscriber_relation_raw }) => entry(
    { email, first_name: first_name || invitee_first_name, last_name: last_name || invitee_last_name }, subscriber_relation_raw))
  const people = [
    // List relatives who are Kinfold members, too, only once. Two friends of one name both stay.
    ...relativesListed, ...members.filter((member) => !relativesListed.some((one) => isSame(one, member))),
    ...providers.map((provider): Recipient => {
      const { first_name, last_name, name_prefix } = provider.user
      return {
        ...entry(provider.user, 'Provider'), display_text: [name_prefix, first_name, last_name].filter(Boolean).join(' '),
        lines: providerLines(provider),
      }
    }),
  ]
  const alike = namesakes(people, ({ display_text }) => display_text)
  return [
    ...people.map((one) => ({ ...one, lines: alike.has(one) ? one.lines ?? [one.email].filter(Boolean) : [] })),
    { display_text: translate('Others'), firstName: '', lastName: '', email: '' },
  ]
}
