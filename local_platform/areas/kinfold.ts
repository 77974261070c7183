/*
 * Serves sample data for a member's Kinfold: the people in it, their rights, invitations, the
 * activity feed and acting for a relative. Two links tie accounts together: `family` on an account
 * names the member who may act for it, and an entry in a circle points to an account by
 * `username`. Circles and feeds are obtained through `platform.own` and changed in place, so
 * handlers find an entry, alter it, and mostly answer with a translated copy from `shownTo`.
 * Ending a link has to touch both sides, which is the work of `leave`.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { PageName } from '@/core/routes'
import type {
  KinfoldActivity, KinfoldMember, KinfoldPermissionSet, KinfoldRelationshipChoice, KinfoldSectionChoice, KinfoldSwitchChoice,
} from '@/shared/records/kinfoldMember'
import { hundreds } from '../hundreds'
import { keptMember } from '../members'
import type { SampleMember } from '../members'
import { isSpanish, refuse, Refusal, wordFor as wordOf } from '../platform'
import type { Asked, Handlers, Platform } from '../platform'
import { ageOf, born } from '../world'
import { idOf, isTaken, signedIn } from './accounts'

const {
  ADULT_AGE, KINFOLD_ACTIVITY_CATEGORY: ACTIVITY, KINFOLD_ALL_PERMISSION: ALL, KINFOLD_CHILDREN_RELATION, KINFOLD_INVITE_STATUS: INVITE,
  KINFOLD_MEMBER_STATUS: STATUS, KINFOLD_READ_PERMISSION: READ, SECTIONS_MAP,
} = OV_CONSTANTS
/**
 * The answer of `kinfold_permissions` for members who act for themselves, and for those without
 * `rights`. Complete access names no single sections, so the list is empty.
 */
const everything: KinfoldPermissionSet = { has_complete_access: true, notification_section_access: true, normal_sections: [] }

/**
 * The keys are the exact English texts in `RELATIONS`, `SECTIONS` and `SUMMARY`. A wording changed
 * there has to change here, too.
 */
const SPANISH: Record<string, string> = {
  'foster child': 'hijo de acogida', grandchild: 'nieto', Children: 'Hijos', Parents: 'Padres', Spouse: 'Cónyuge',
  Siblings: 'Hermanos', 'Extended Family': 'Otros familiares', Encounters: 'Consultas recientes',
}
const wordFor = (asked: Asked, text: string) => wordOf(asked, text, SPANISH)

/**
 * Names of the accounts that somebody has switched to. `??=` creates the set at the first call and
 * returns the same one later, so what `kinfold_switch` adds is still there for `switchChoices`.
 */
const switched = (platform: Platform) => (platform.kept.switched ??= new Set(['cora'])) as Set<string>

const birthdaysSeen = (platform: Platform) => (platform.kept.birthdaysSeen ??= new Set()) as Set<string>

/** The signed-in member, then everybody for whom they may act. The list stays the same while they act for somebody. */
export const familyOf = ({ helper, member, platform }: Asked) => {
  // While somebody acts for a relative, `member` is the relative and `helper` the person who
  // signed in. The filter goes one step deep: relatives of a relative are not in the list.
  const owner = helper ?? member
  return [owner, ...platform.members.filter(({ family }) => family === owner.name)]
}
/**
 * Searches the family alone, so an id that belongs to any other account ends in a 404 as well. Ids
 * are compared as text because the one in the request is text.
 */
export function relativeIn(asked: Asked): SampleMember {
  const found = familyOf(asked).find((one) => String(idOf(asked.platform, one)) === asked.ids[0])
  if (!found) throw new Refusal(404, { detail: 'Not found.' })
  return found
}
/** The relative's entry in the Kinfold of the member who may act for them. */
export function knownAs(asked: Asked, relative: SampleMember) {
  // Starts from the relative's `family`, not from `asked.member`, so the result is the same
  // whoever asks. Replacing `member` makes `circleOf` read the owner's circle. The result is
  // undefined without an owner or an entry.
  const owner = asked.platform.members.find(({ name }) => name === relative.family)
  return owner && circleOf({ ...asked, member: owner }).find(({ username }) => username === relative.name)
}

const switchChoices = (asked: Asked): KinfoldSwitchChoice[] => familyOf(asked).map((one, place) => {
  // The first in the list is the signed-in member, who has no entry in the Kinfold.
  const known = place > 0 ? knownAs(asked, one) : undefined
  // These defaults describe the signed-in member, for whom `known` is undefined. They also fill in
  // for a relative who has no entry in the circle.
  const { kinfold_id, relation_category = '', relationship_raw = 'self', status = STATUS.ACTIVE } = known ?? {}
  // Either sign is enough. Dan's entry is active but has `parent_attestation_exists`, so it is
  // reported as `DELEGATED`, just as one with the status `ATTESTATION_SIGNED`.
  const isSignedFor = known?.parent_attestation_exists || status === INVITE.ATTESTATION_SIGNED
  return {
    id: idOf(asked.platform, one), username: one.name, display_text: `${one.first_name} ${one.last_name}`, email: one.email, photo: one.photo,
    relationship: wordFor(asked, relationship_raw), relation_category, status: isSignedFor ? STATUS.DELEGATED : status,
    age: ageOf(one), gender: one.gender, gender_code: one.gender[0], invitee_first_name: one.first_name, invitee_last_name: one.last_name,
    invitee_date_of_birth: one.date_of_birth, kinfold_invitee_id: kinfold_id, invitee_switched: switched(asked.platform).has(one.name),
    // The app asks about a child who is old enough for an account and has none yet.
    show_birthday_modal: status === INVITE.PENDING_TRANSFER && !birthdaysSeen(asked.platform).has(one.name),
  }
})

// Members, invitations and activity

const RELATIONS: [category: string, ids: string[]][] = [
  ['Children', ['son', 'daughter', 'foster child']], ['Parents', ['mother', 'father']], ['Spouse', ['husband', 'wife']],
  ['Siblings', ['brother', 'sister']], ['Extended Family', ['aunt', 'uncle', 'cousin', 'grandchild']],
  ['Others', ['friend', 'caregiver']],
]
/**
 * Needs at least one character. Only the first letter changes: `foster child` becomes `Foster
 * child`.
 */
const titled = (text: string) => text[0]!.toUpperCase() + text.slice(1)
/**
 * `id` stays English in both languages, and only the display texts are translated. The form sends
 * the id back as `relationship`, and `categoryOf` could not place a translated word.
 */
export const relationsFor = (asked: Asked): KinfoldRelationshipChoice[] => RELATIONS.flatMap(([category, ids]) => ids.map((id) => ({
  id, category, display_text: titled(wordFor(asked, id)), category_display: wordFor(asked, category),
})))
/**
 * Gives undefined for a relation in none of the lists. That happens to `niece`, the fallback in
 * `helpersOf`; such an entry counts as family, since `isFriend` looks for `Others`.
 */
const categoryOf = (relationship?: string) => RELATIONS.find(([, ids]) => ids.includes(String(relationship)))?.[0]

type SectionKey = keyof typeof SECTIONS_MAP
/**
 * The order here is the order in the answer. Keys are typed by `SECTIONS_MAP`, so a section
 * without an id there does not compile.
 */
const SECTIONS: [key: SectionKey, name: string][] = [
  ['all', 'All'], ['claims', 'Claims & Financials'],
  ['clinicalSummaryAll', 'Health Summary'], ['labs', 'Labs'],
  ['medication', 'Medicines'], ['pharmacies', 'Pharmacies'],
  ['healthSurvey', 'Health Assessments'], ['myFitness', 'Connected Health'],
  ['doctors', 'Providers'], ['scheduling', 'Appointments'],
  ['teladoc', 'Virtual Health'], ['visit', 'Visits'],
  ['digitalWallet', 'Digital Wallet'], ['myPolicy', 'Insurance Plans'],
  ['journeys', 'Health Journey'], ['healthCalendar', 'Calendar'],
  ['profileSettings', 'Profile'], ['dataSharing', 'Data Sharing'],
]
const SUMMARY: typeof SECTIONS = [
  ['allergy', 'Allergies'], ['careNeeds', 'Care Needs'],
  ['carePlans', 'Care Plans'], ['diagnose', 'Diagnoses'],
  ['encounter', 'Encounters'], ['familyHistory', 'Family Health History'],
  ['immunization', 'Immunizations'], ['procedure', 'Procedures'],
  ['surgery', 'Surgeries'], ['vital', 'Vitals'],
]
function sectionsFor(asked: Asked): KinfoldSectionChoice[] {
  const choice = ([key, name]: typeof SECTIONS[number]): KinfoldSectionChoice =>
    ({ id: SECTIONS_MAP[key], display_text: wordFor(asked, name) })
  // The labs choice with the right it must have at least, used below as the dependency of
  // `doctors`. The `!` holds as long as `SECTIONS` contains `labs`.
  const labs = { ...choice(SECTIONS.find(([key]) => key === 'labs')!), permission: READ }
  // Spreading `false` adds nothing, so `doctors` and `clinicalSummaryAll` get their extra field
  // and the other sections stay at id and text.
  return SECTIONS.map((section) => ({
    ...choice(section),
    // Full rights to providers need reading rights to labs.
    ...section[0] === 'doctors' && { dependency: { [ALL]: [labs] } },
    ...section[0] === 'clinicalSummaryAll' && { sub_categories: SUMMARY.map(choice) },
  }))
}

/**
 * Without a `kinfold_id` the person has no account here: no username, no permissions, not
 * registered. `more` comes last and replaces any default, even with undefined, which is how Iris
 * loses her permissions.
 */
const person = (kinfold_id: number | undefined, first_name: string, last_name: string, relation: string, more: Partial<KinfoldMember> = {}): KinfoldMember => ({
  kinfold_id, first_name, last_name, username: kinfold_id ? first_name.toLowerCase() : null, status: INVITE.ACTIVE,
  email: `${first_name.toLowerCase()}@sample.test`, relationship: relation, relationship_raw: relation,
  subscriber_relation: relation, subscriber_relation_raw: relation, relation_category: categoryOf(relation),
  is_editable: true, is_removable: true, is_registered: !!kinfold_id, sensitive_data_access: 0,
  permissions: kinfold_id ? { [SECTIONS_MAP.labs]: READ, [SECTIONS_MAP.medication]: ALL } : undefined, ...more,
})
/**
 * Has no `kinfold_id`, so it can be found by `invite_id` only. `more` can turn the pending status
 * into another one, as for Ida, whose invitation has expired.
 */
const invited = (invite_id: number, first_name: string, last_name: string, relation: string, more: Partial<KinfoldMember> = {}) =>
  person(undefined, first_name, last_name, relation, {
    invite_id, is_invited: true, status: INVITE.PENDING, invite_permissions: { [SECTIONS_MAP.labs]: READ }, ...more,
  })

/**
 * Sets the birthday in two fields because `inAccount` adds the account's birthday only to entries
 * that have `invitee_date_of_birth`.
 */
const child = (years: number, daysAgo: number) =>
  ({ email: '', date_of_birth: born(years, daysAgo), invitee_date_of_birth: born(years, daysAgo) })
/**
 * Replaces the default permissions of `person` as a whole. Nora, with `labs` and `scheduling`,
 * therefore has no right to `medication`.
 */
const read = (...keys: SectionKey[]) => ({ permissions: Object.fromEntries(keys.map((key) => [SECTIONS_MAP[key], READ])) })
/**
 * Used for the entry in the circle and for the details of the activity about it. Both carry the
 * username `nell`, so `leave` can remove the activity together with the entry.
 */
const suggested = (family: string) => person(undefined, 'Nell', `${family}-Delaney`, 'cousin', {
  username: 'nell', status: INVITE.SUGGESTION, invitee_date_of_birth: born(38),
})
/**
 * Makes ids and names from the index: with 1000 and `cousin`, index 3 gives the id 1003 and the
 * username `cousin-3`. The first ids of the two groups lie 1000 apart, so larger groups would
 * overlap.
 */
const numbered = (firstId: number, relation: string) => (index: number, first: string, last: string) =>
  person(firstId + index, first, last, relation, { username: `${relation}-${index}`, email: `${first}.${last}.${index}@sample.test`.toLowerCase() })
/**
 * Functions rather than lists, so each call makes new objects and later changes to an entry never
 * reach these samples. Ids need to be unique within one circle only: 101 is Ben for Alma and Iris
 * for Gwen.
 */
const circles: Record<string, () => KinfoldMember[]> = {
  ada: () => [
    person(111, 'Nora', 'Fenwick', 'sister', read('labs', 'scheduling')), person(112, 'Omar', 'Fenwick', 'brother'), suggested('Fenwick'),
    person(301, 'Jo', 'Whitfield', 'friend'),
    person(113, 'Thomas', 'Fenwick', 'husband'), person(114, 'Theo', 'Fenwick', 'son', child(9, 100)),
  ],
  // Hal has an account and a pending invitation, so he can be found by either id. Otto's
  // `proxy_requested` keeps him out of `newsIn`, although he is a suggestion, too.
  alma: () => [
    person(101, 'Ben', 'Marsh', 'son', child(12, 290)),
    person(102, 'Cora', 'Marsh', 'mother', read('labs', 'medication', 'pharmacies', 'doctors', 'scheduling')),
    person(103, 'Dan', 'Marsh', 'brother', { parent_attestation_exists: true }), person(104, 'Eve', 'Marsh', 'sister'),
    person(105, 'Flo', 'Marsh', 'aunt'),
    person(106, 'Ira', 'Marsh', 'uncle', read('clinicalSummaryAll')), person(107, 'Gil', 'Marsh', 'son', child(12, 120)),
    person(108, 'Hal', 'Marsh', 'cousin', { status: INVITE.PENDING, invite_id: 201 }),
    invited(202, 'Ida', 'Marsh', 'aunt', { status: INVITE.EXPIRED }), suggested('Marsh'),
    person(undefined, 'Otto', 'Marsh', 'uncle', { proxy_requested: true, status: INVITE.SUGGESTION }),
    person(301, 'Jo', 'Whitfield', 'friend'), invited(302, 'Milo', 'Grant', 'caregiver', { status: INVITE.EXPIRED }),
  ],
  // `PENDING_TRANSFER` is the status that makes `switchChoices` ask for the birthday window, until
  // `kinfold_birthday_modal` has noted the child's name.
  gwen: () => [
    person(101, 'Iris', 'Arden', 'daughter', { ...child(15, 0), status: INVITE.PENDING_TRANSFER, permissions: undefined }),
    person(102, 'Paul', 'Arden', 'husband'),
  ],
  orla: () => [person(111, 'Nora', 'O’Brien', 'sister'), person(112, 'Finn', 'O’Brien', 'son', child(8, 40)), person(301, 'Jo', 'Whitfield', 'friend')],
}
const many = () => [...hundreds(numbered(1_000, 'cousin')), ...hundreds(numbered(2_000, 'friend'))]
/**
 * `hasHundreds` wins over a circle under the member's name. Members with neither start with an
 * empty list. Helpers are not included; `circleOf` adds them.
 */
export const circleAtFirst = ({ hasHundreds, name }: SampleMember) => hasHundreds ? many() : circles[name]?.() ?? []
/** What Alma and Gwen are to a relative, by what the relative is to them. */
const IN_RETURN: Record<string, string> = {
  son: 'mother', daughter: 'mother', mother: 'daughter', husband: 'wife', brother: 'sister', sister: 'sister', cousin: 'cousin',
}
/** A parent manages a minor's account until the minor takes it over. */
const isKept = (account: SampleMember) => !account.passwordHash && ageOf(account) < ADULT_AGE
/** Those who may act for this member, with their rights. */
function helpersOf(asked: Asked): KinfoldMember[] {
  const { member, platform } = asked
  const helper = platform.members.find(({ name }) => name === member.family)
  // Reads the helper's circle, which may be created by this very call and then looks for the
  // helper's own helper. The chain of `family` names must therefore end somewhere; two members
  // naming each other would never finish.
  const known = helper && knownAs(asked, member)
  // Before they accept, invited members share nothing.
  if (!known || known.status === INVITE.PENDING) return []
  // Turns the list of rights into the record that entries use, from section to permission. A
  // member with a helper who is past the pending state must have `rights` with `normal_sections`,
  // or this line throws.
  const permissions = Object.fromEntries(member.rights!.normal_sections!.map(({ permission, section }) => [section, permission]))
  // Id 100 is used in none of the sample circles. The relation is the reverse of the helper's
  // entry: a `brother` sees a `sister`, while an `uncle` is not in `IN_RETURN` and sees a `niece`.
  return [person(100, helper.first_name, helper.last_name, IN_RETURN[known.relationship_raw!] ?? 'niece', { permissions })]
}
/**
 * The other functions count on getting the same array at every call, since `personIn` pushes to it
 * and `leave` splices it. A change made to a copy would be lost.
 */
const circleOf = (asked: Asked) =>
  asked.platform.own(asked.member, 'circle', () => [...circleAtFirst(asked.member), ...helpersOf(asked)])
const isFriend = ({ relation_category }: KinfoldMember) => relation_category === 'Others'
/**
 * Looks in the circle of the current member only. Text that is no number becomes NaN, which equals
 * nothing, and so ends in the 404.
 */
function find(asked: Asked, key: 'kinfold_id' | 'invite_id') {
  const found = circleOf(asked).find((one) => one[key] === Number(asked.ids[0]))
  if (!found) throw new Refusal(404, { detail: 'Not found.' })
  return found
}
/**
 * Finds only accounts for which the member may act. The link has one direction: a child's entry
 * for the parent gives undefined here, even though the parent has an account.
 */
const accountOf = ({ member, platform }: Asked, { username }: Partial<KinfoldMember>) =>
  platform.members.find(({ family, name }) => family === member.name && name === username)
/** Removes an entry with its activity, and the right to act for the relative. */
function leave(asked: Asked, member?: KinfoldMember) {
  // Lets callers pass on the result of a search that found nothing. It also ends the calls between
  // the two circles further down.
  if (!member) return
  const circle = circleOf(asked)
  const account = accountOf(asked, member)
  // Must come after `accountOf`, which finds the account by this very field. From here on the
  // account is no longer in the member's `familyOf`.
  delete account?.family
  // An account that the parent manages ends, too, so its email address is free again.
  if (account && isKept(account)) account.email = ''
  // Compares objects, so `member` must be the stored entry and not a copy from `shownTo`. For a
  // copy `indexOf` gives -1, and `splice` would remove the last entry instead.
  circle.splice(circle.indexOf(member), 1)
  drop(asked, ({ details: { username } }) => !!username && username === member.username)
  // The member's own entry in that person's Kinfold goes, too.
  const { family, name } = asked.member
  // If a parent removes a child, the other side is the account found above. If the child removes
  // the parent, there is no such account, and the other side is the member named in the child's
  // `family`.
  const other = account ?? asked.platform.members.find((one) => one.name === family && family === member.username)
  // Does the same from the other side. It ends because this side's entry has already been spliced
  // out: the search for it then finds nothing, and `leave` returns at once.
  if (other) leave({ ...asked, member: other }, circleOf({ ...asked, member: other }).find(({ username }) => username === name))
}
/**
 * Builds a copy for the answer and leaves the stored entry alone. `relationship_raw` keeps the
 * English word, which `categoryOf`, `keep` and later translations start from.
 */
function shownTo(asked: Asked, member: KinfoldMember): KinfoldMember {
  const relation = titled(wordFor(asked, member.relationship_raw ?? ''))
  // While a parent manages the child's account, the child can't edit or remove that parent.
  const isParent = !!member.username && member.username === asked.member.family && isKept(asked.member)
  // The order matters: details from the account replace those of the entry, then come the
  // translated relations, and the limits for a parent win over the flags of the entry.
  return {
    ...member, ...inAccount(asked, member), subscriber_relation: relation, relationship: relation,
    ...isParent && { is_editable: false, is_removable: false },
  }
}
/** The relative's details as in their own account. Email and birthday are only included if the entry has them. */
function inAccount(asked: Asked, member: KinfoldMember): Partial<KinfoldMember> | undefined {
  const account = accountOf(asked, member)
  if (!account) return undefined
  // The account's email needs an active entry. While an invitation is pending, the answer shows
  // the address stored in the entry.
  const { date_of_birth, email, first_name, last_name, photo } = account
  return {
    first_name, last_name, profile_photo: photo, ...member.email && email && member.status === INVITE.ACTIVE && { email },
    ...member.invitee_date_of_birth && { date_of_birth, invitee_date_of_birth: date_of_birth },
  }
}

/** A page in the account of somebody for whom the member may act. */
export const pageOf = (username: string, name: PageName) =>
  `/kinfold-switch/${username}/?redirectTo=${encodeURIComponent(JSON.stringify({ name }))}`

/**
 * The token is made from the id, so 1 gives `INV1`. `kinfold_invite_accept` and
 * `kinfold_invite_decline` find the activity by it, so ids must differ within a feed.
 */
const invitation = (id: number, first_name: string, last_name: string, relationship: string): KinfoldActivity => ({
  id, category: ACTIVITY.KINFOLD_INVITE, text: `${first_name} ${last_name} invited you to join her support team.`,
  details: { token: `INV${id}`, first_name, last_name, relationship },
})
const fromRosa = () => invitation(1, 'Rosa', 'Delgado', 'friend')
const fromFamily = () => [invitation(9, 'Liv', 'Nyland', 'sister'), invitation(10, 'Greta', 'Nyland', 'mother')]
const suggestion = (family: string): KinfoldActivity => ({
  id: 2, category: ACTIVITY.FAMILY_SUGGESTION, text: `Nell ${family}-Delaney may belong to your family.`,
  details: { ...suggested(family), can_invite: true },
})
/**
 * New objects at each call, as with `circles`. The usernames in `details` tie an activity to a
 * person: `leave` drops by them, and the list filters by them.
 */
const feeds: Record<string, () => KinfoldActivity[]> = {
  ada: () => [
    fromRosa(), suggestion('Fenwick'),
    { id: 4, category: 'ACCOUNT', text: 'Nora Fenwick accepted your invitation.', details: { username: 'nora' } },
  ],
  alma: () => [
    fromRosa(), suggestion('Marsh'),
    {
      id: 3, category: ACTIVITY.PROXY_DATA_REQUEST, details: { id: 31, username: 'cora' },
      text: 'Cora Marsh’s health data has been requested. It can take up to 30 days.',
    },
    {
      id: 4, category: 'SHARED', text: 'Cora Marsh shared her medicines with you.',
      details: { username: 'cora', redirect_url: pageOf('cora', 'medications_pharmacies') },
    },
    { id: 5, category: 'ACCOUNT', text: 'Ben Marsh’s account is ready.', details: { username: 'ben' } },
  ],
}
/**
 * The patterns match the feed's sentences word for word, including the curved apostrophe, but not
 * the final full stop, which stays in place. `Ben Marsh’s account is ready.` becomes `La cuenta de
 * Ben Marsh está lista.`
 */
const SENTENCES: [english: RegExp, spanish: string][] = [
  [/^(.+) invited you to join her support team/, '$1 le invita a su equipo de apoyo'],
  [/^(.+) may belong to your family/, '$1 podría ser de su familia'],
  [/^(.+)’s health data has been requested. It can take up to 30 days/, 'Se han pedido los datos de salud de $1. Puede tardar hasta 30 días'],
  [/^(.+) accepted your invitation/, '$1 aceptó su invitación'],
  [/^(.+) shared her medicines with you/, '$1 comparte sus medicamentos con usted'],
  [/^(.+)’s account is ready/, 'La cuenta de $1 está lista'],
]
/**
 * Tries each pattern in turn, and a text that matches none comes back unchanged.
 */
const sayTo = (asked: Asked, text: string) =>
  isSpanish(asked) ? SENTENCES.reduce((said, [english, spanish]) => said.replace(english, spanish), text) : text
const feedOf = ({ member, platform }: Asked) =>
  platform.own(member, 'feed', () => feeds[member.name]?.() ?? (member.isInvited ? fromFamily() : []))
const drop = (asked: Asked, isGone: (activity: KinfoldActivity) => boolean) => {
  const feed = feedOf(asked)
  // Refills the same array instead of making a new one, since `feedOf` has to keep returning it.
  // The filter has finished before `splice` begins to remove anything.
  feed.splice(0, feed.length, ...feed.filter((one) => !isGone(one)))
}

/**
 * Lower case makes the comparisons below independent of how the address was typed.
 */
const addressIn = ({ body }: Asked) => ((body.invitee_email ?? body.email) as string | undefined)?.toLowerCase()
/** Refuses the member's own email address, and those of others in the Kinfold. `about` is the entry that gets the address. */
function checkAddress(asked: Asked, about?: KinfoldMember) {
  const address = addressIn(asked)
  if (!address) return
  // The entry that gets the address is left out, so somebody can be invited again with the address
  // they already have. Suggestions don't block an address either.
  const others = circleOf(asked).filter((one) => one !== about && one.status !== INVITE.SUGGESTION)
  // Takes both addresses of a relative, the one shown and the one in the account. They can differ
  // while an invitation is pending.
  const known = others.flatMap((one) => [shownTo(asked, one).email, accountOf(asked, one)?.email])
  const refusal = address.startsWith('taken@') ? 'This email is taken.'
    : address === asked.member.email ? 'This email belongs to this account.'
      : known.includes(address) ? 'Somebody in your list has this email already.' : undefined
  if (refusal) refuse({ invitee_email: [refusal] })
}
/** Returns the entry for the person in the form. If there is only a suggestion or an invitation, a new entry replaces it. */
function personIn(asked: Asked): KinfoldMember {
  const { body } = asked
  const {
    invitee_date_of_birth, invitee_first_name = '', invitee_last_name = '', invitee_profile_photo: profile_photo, relationship,
  } = body as Partial<KinfoldMember>
  const email = addressIn(asked)
  // How an entry is recognised depends on its kind: a suggestion by email or by first and last
  // name together, an entry with an account by its id or username, and a mere invitation by
  // `invite_id`.
  const known = circleOf(asked).find(({ email: address, first_name, invite_id, kinfold_id, last_name, status, username }) =>
    status === INVITE.SUGGESTION ? address === email || (first_name === invitee_first_name && last_name === invitee_last_name)
      : kinfold_id ? kinfold_id === body.kinfold_id || username === body.related_member_username : invite_id === body.invite_id)
  checkAddress(asked, known)
  // An entry with an account stays the same object, so its id, username and account remain. The
  // names and birthday in the form are not copied to it.
  if (known?.kinfold_id) return known
  leave(asked, known)
  // The new entry has no `kinfold_id` or `invite_id` yet. The caller must go on with `invite` or
  // `keep`, which supply one.
  const added = person(undefined, invitee_first_name, invitee_last_name, String(relationship), { email, invitee_date_of_birth, profile_photo })
  circleOf(asked).push(added)
  return added
}

/** Sets the email address with which the child will sign in. */
export function giveAddress(asked: Asked, account: SampleMember, address: string) {
  if (isTaken(asked.platform, address, account)) refuse({ email: ['This email is taken.'] })
  const email = account.email = address.toLowerCase()
  // The address is kept in the account and in the entry of whoever manages it, and both must
  // agree. Without an entry the assignment goes to an object that is thrown away.
  Object.assign(knownAs(asked, account) ?? {}, { email })
}
function invite(asked: Asked, member: KinfoldMember, email?: string) {
  const account = accountOf(asked, member)
  // Only a child whose account the member manages gets a new address for signing in. For everybody
  // else the address is stored in the entry alone.
  if (account && email && member.relation_category === KINFOLD_CHILDREN_RELATION) giveAddress(asked, account, email)
  // An existing `invite_id` is kept. When Ida is invited again, she is still 202, and her status
  // goes from expired to pending.
  Object.assign(member, {
    invite_id: member.invite_id ?? asked.platform.newId(), is_invited: true, status: INVITE.PENDING, email: email || member.email,
  })
}

const MEN = ['son', 'father', 'husband', 'brother', 'uncle'], WOMEN = ['daughter', 'mother', 'wife', 'sister', 'aunt']
/** Sets the status of an entry. Without an account it gets one that the member manages. */
function keep(asked: Asked, member: KinfoldMember, status: string) {
  const { first_name = '', invitee_date_of_birth: date_of_birth = '', last_name = '', profile_photo: photo, relationship_raw = '' } = member
  // Somebody who already has a `kinfold_id` only gets the new status, so a second call makes no
  // second account.
  if (!member.kinfold_id) {
    const kinfold_id = asked.platform.newId()
    // Relations that fit either, such as `cousin` or `friend`, are in neither list and give
    // `Unknown`.
    const gender = MEN.includes(relationship_raw) ? 'Male' : WOMEN.includes(relationship_raw) ? 'Female' : 'Unknown'
    const account = keptMember(`relative-${kinfold_id}`, asked.member, { first_name, last_name, date_of_birth, gender, photo })
    asked.platform.members.push(account)
    // The username is the account's name, for instance `relative-57` for the id 57. `accountOf`
    // and `knownAs` join entry and account by it.
    Object.assign(member, { kinfold_id, username: account.name, is_registered: true })
  }
  member.status = status
}

/**
 * With `exclude_invites` the `friends` filter is not applied: of Alma's thirteen sample entries,
 * eight remain, Jo among them. Without it the list holds either friends or family, never both.
 */
const listed = (asked: Asked) => circleOf(asked).filter((one) => asked.query.exclude_invites
  ? ![INVITE.PENDING, INVITE.EXPIRED, INVITE.SUGGESTION].includes(one.status) : isFriend(one) === (asked.query.friends === 'true'))
/**
 * Holds the entries themselves, not their ids. An entry that replaces a seen one is a different
 * object and counts as unseen.
 */
const seenBy = ({ member, platform }: Asked) => platform.own(member, 'seen in the lists', () => new Set<KinfoldMember>())
/** Suggestions and expired invitations that the member hasn't seen yet. */
const newsIn = (asked: Asked) => listed(asked).filter((one) =>
  [INVITE.EXPIRED, INVITE.SUGGESTION].includes(one.status) && !one.proxy_requested && !seenBy(asked).has(one))

const members: Handlers = {
  kinfold_list: { GET: (asked) => listed(asked).map((one) => shownTo(asked, one)) },
  kinfold: {
    GET: (asked) => shownTo(asked, find(asked, 'kinfold_id')),
    POST: (asked) => {
      // Writes the request into the stored entry and goes on with the result. If the body has no
      // permissions, those already in the entry are used.
      const { permissions = {}, username } = Object.assign(find(asked, 'kinfold_id'), asked.body)
      // Only the entry of the member's own helper has an effect beyond the circle: its permissions
      // become the rights with which the helper acts for this member.
      if (!username || username !== asked.member.family) return
      // The reverse of the conversion in `helpersOf`, from a record to a list. Keys of an object
      // are text, hence `Number` for the section.
      asked.member.rights = {
        has_complete_access: false, notification_section_access: false,
        normal_sections: Object.entries(permissions).map(([section, permission]) => ({ section: Number(section), permission })),
      }
    },
  },
  kinfold_family_member_invite: {
    GET: (asked) => shownTo(asked, find(asked, 'invite_id')),
    PATCH: (asked) => {
      // The rights go into `invite_permissions` and `permissions`: entries with an account show the latter.
      Object.assign(find(asked, 'invite_id'), { invite_permissions: asked.body.permissions }, asked.body)
    },
    POST: (asked) => {
      const { invite_permissions, sensitive_data_access = 0 } = asked.body as Partial<KinfoldMember>
      // Puts the person into the circle, or finds them there. Both branches below then change that
      // stored entry.
      const member = personIn(asked)
      if (invite_permissions) {
        invite(asked, member, addressIn(asked))
        Object.assign(member, { permissions: invite_permissions, invite_permissions, sensitive_data_access })
      } else {
        // A child too young to decide needs no invitation, so the entry is active at once.
        keep(asked, member, INVITE.ACTIVE)
        // Nothing is shared by an entry made this way, and an entry that had permissions before
        // loses them.
        member.permissions = {}
      }
      return shownTo(asked, member)
    },
  },
  kinfold_add_parent_attestation: {
    POST: (asked) => {
      // Comes before `personIn`, so a form without a signature leaves the circle as it was.
      if (!asked.body.signature) throw new Refusal(400, { data: { signature: ['This field is required.'] } })
      const member = personIn(asked)
      keep(asked, member, INVITE.ATTESTATION_SIGNED)
      return shownTo(asked, member)
    },
  },
  kinfold_re_invite: {
    POST: (asked) => {
      const member = find(asked, 'invite_id')
      checkAddress(asked, member)
      invite(asked, member, addressIn(asked))
    },
  },
  kinfold_cancel: { POST: (asked) => leave(asked, find(asked, 'invite_id')) },
  kinfold_member_remove: { DELETE: (asked) => leave(asked, find(asked, 'kinfold_id')) },
  kinfold_remove_suggestion: {
    POST: (asked) => {
      // Fits entries and the details of activities, since both have `email` and `username`. The
      // username decides if the request has one, otherwise the email.
      const isThem = ({ email, username }: Partial<KinfoldMember>) =>
        asked.body.username ? username === asked.body.username : email === asked.body.email
      leave(asked, circleOf(asked).find(isThem))
      // `leave` drops activity by username, and nothing at all if the entry is gone already. This
      // removes the suggestion from the feed in those cases, too.
      drop(asked, ({ category, details }) => category === ACTIVITY.FAMILY_SUGGESTION && isThem(details))
    },
  },
  kinfold_relationship_choices: { GET: relationsFor },
  kinfold_section_choices: { GET: sectionsFor },
  kinfold_permission_choices: { GET: () => [{ id: READ }, { id: ALL }] },

  kinfold_activity_list: {
    GET: (asked) => {
      // An empty list means no filter. Further down, the translation goes into copies, so the
      // stored texts stay English and the same feed can be read in both languages.
      const chosen = asked.every('username_list')
      // In the filter by member, activity of people without an account here counts as the member's own.
      return feedOf(asked)
        .filter(({ details }) => !chosen.length || chosen.includes((accountOf(asked, details) ?? asked.member).name))
        .map((activity) => ({ ...activity, text: sayTo(asked, activity.text) }))
    },
    // Compares the id of the activity itself, while `activity_acknowledgement` compares the one in
    // its details. For the request about Cora these are 3 and 31.
    DELETE: (asked) => drop(asked, ({ id }) => String(id) === asked.ids[0]),
  },
  activity_acknowledgement: { PUT: (asked) => drop(asked, ({ details }) => String(details.id) === asked.ids[0]) },
  kinfold_invite_updates: {
    GET: (asked) => ({ updates_count: newsIn(asked).length }),
    // Marks just what the current filter lists, so seeing the family leaves news among the friends
    // unseen.
    PUT: (asked) => { for (const one of newsIn(asked)) seenBy(asked).add(one) },
  },
  kinfold_invite_accept: {
    POST: (asked) => {
      const { member, platform } = asked
      // Members without a sample feed have received Rosa's invitation by email.
      const letters = platform.own(member, 'letters', () => feeds[member.name] ? [] : [fromRosa()])
      const isIt = ({ details }: KinfoldActivity) => details.token === asked.body.token
      // An invitation may be in the feed or among the letters. Once accepted it is removed from
      // its place, so the same token leads to the refusal below the second time.
      const accepted = [...feedOf(asked), ...letters].find(isIt)
      if (!accepted) throw new Refusal(400, { data: { token: ['This invitation has been used.'] } })
      // There is at most one letter, so `pop` removes the right one.
      if (letters.includes(accepted)) letters.pop()
      drop(asked, isIt)
      const { first_name = '', last_name = '', relationship = '' } = accepted.details
      // The inviter is active at once and has the default permissions of `person`. No account is
      // created for them, so nobody can act for them.
      circleOf(asked).push(person(platform.newId(), first_name, last_name, relationship))
      return { inviter: { first_name, last_name } }
    },
  },
  kinfold_invite_decline: { POST: (asked) => drop(asked, ({ details }) => details.token === asked.body.token) },
}

export const kinfold: Handlers = {
  ...members,
  kinfold_permissions: {
    // Some sample members, like Lea, are signed in as if by a helper, with that helper's rights.
    GET: ({ helper, member }) => (helper || member.session.is_original_user === false) && member.rights || everything,
  },
  kinfold_switch_choices: { GET: switchChoices },
  kinfold_family_invite_list: {
    // Suggestions have no token and drop out. Of the sample invitations, those of Liv and Greta
    // remain, while Rosa's is left out because she is a friend.
    GET: (asked) => feedOf(asked).filter(({ details: { relationship, token } }) => token && relationship !== 'friend'),
  },
  kinfold_birthday_modal: {
    PUT: (asked) => { birthdaysSeen(asked.platform).add(relativeIn(asked).name) },
  },
  kf_duplicate_alert: { GET: () => ({ duplicate_kinfold: null }) },
  kinfold_switch: {
    POST: (asked) => {
      const { body, platform } = asked
      // The list begins with the signed-in member, so the same request also leads back to their
      // own account.
      const next = familyOf(asked).find(({ name }) => name === body.username)
      // Somebody who hasn't accepted yet is refused with the same answer as a stranger.
      if (!next || knownAs(asked, next)?.status === INVITE.PENDING) throw new Refusal(400, { detail: 'You can not act for this member.' })
      if (next.isLocked) throw new Refusal(430, { detail: 'This account is locked for now.' })
      switched(platform).add(next.name)
      const [owner] = familyOf(asked)
      // The owner is passed on as helper only when the account is somebody else's. On the way back
      // it is undefined, so the member is on their own again.
      return signedIn(platform, next, {}, next === owner ? undefined : owner)
    },
  },
}
