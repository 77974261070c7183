/*
 * Keeps each member's relatives and answers the requests for the family tree, invitations and the
 * health questionnaires that relatives fill in. All handlers for relatives work on one array per
 * member, which is created on first use and then changed in place. Saved answers hold only ids of
 * diseases and ages, which are turned into texts when details or the clinical summary are read. A
 * questionnaire can also be reached through an inviting member's name, and then that member's
 * array is used. The lists of registered members and of family choices come from other modules
 * instead.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type {
  FamilyHistoryTree, FamilyMemberDetail, FamilyMemberEntry, FamilyMemberList, FamilyQuestionnaire,
  FamilyQuestionnaireAnswers, FamilySelectorChoice, FamilyTreeMember,
} from '@/modules/settings/family_history/familyMembers'
import type { MedicalHistoryPayload } from '@/modules/health_journey/quiz_forms/records'
import type { SummaryFamilyDiagnosis } from '@/modules/my_health/clinical_summary/clinicalSummary'
import { choices } from '../choices'
import { dependentsOf } from '../dependents'
import { hundreds } from '../hundreds'
import { extentOf } from '../members'
import { isSpanish, refuse, Refusal, wordFor } from '../platform'
import type { Asked, Handlers } from '../platform'
import { idOf } from './accounts'
import { familyOf } from './kinfold'
import { profileOf } from './profile'

const { RELATIONSHIP_CHOICES_KEY: PLACES, settings: { BAD_REQUEST, NOT_FOUND } } = OV_CONSTANTS
/** In the order of `RELATIONSHIP_CHOICES_KEY`: its values are places in this list, not ids. */
const relations = choices(
  'Father', 'Mother', 'Brother', 'Sister', 'Paternal Grandfather', 'Paternal Grandmother', 'Maternal Grandfather',
  'Maternal Grandmother',
).map((one) => ({ ...one, id: one.id + 1 }))
/**
 * Turns places into ids: a key with place 3 gets the id of `relations[2]`, the brother. A place
 * outside the list would fail as soon as the module loads.
 */
const RELATION = Object.fromEntries(Object.entries(PLACES).map(([key, place]) => [key, relations[place - 1]!.id])) as typeof PLACES
/**
 * Gender is derived from the relation alone, and whatever is missing here counts as male. A new
 * female relation has to be added.
 */
const FEMALE = [RELATION.MOTHER, RELATION.SISTER, RELATION.PATERNAL_GRANDMOTHER, RELATION.MATERNAL_GRANDMOTHER]

/**
 * What is stored for a relative. The three fields added here are for internal use and are taken
 * out by `inTree` before a relative is listed.
 */
interface Relative extends FamilyTreeMember {
  relation: number
  /** Without the diseases, which are in `answers`. */
  details?: Partial<FamilyMemberDetail>
  /**
   * Missing until the questionnaire has been answered.
   */
  answers?: FamilyQuestionnaireAnswers
}
/**
 * `none_option` needs its one entry, as `questionnaireFor` reads the first without checking that
 * it is there.
 */
const withDisease = (id: number, value: number): FamilyQuestionnaireAnswers =>
  ({ diseases: [{ id, value }], other_diseases: [], detailed_diseases_category: [], none_option: [{ value: false }] })
/**
 * A function, so that each call gives new objects and one member's changes don't show up for
 * another.
 */
const samples = (): Relative[] => [
  {
    id: 1, relation: RELATION.FATHER, first_name: 'Henry', last_name: 'Fenwick', email: 'henry@sample.test',
    date_of_birth: '1953-02-11',
    details: {
      details_added_by: 2, race: ['White'], ethnicity: 'Not Hispanic', weight: '188 lbs', height: 70, smoker: 'No',
      alcohol: 'Sometimes', exercise: 'Yes',
    },
    answers: withDisease(102, 6),
  },
  // Hasn't answered yet, and can't be asked without an email address
  { id: 2, relation: RELATION.MOTHER, first_name: 'Margaret', last_name: 'Fenwick', date_of_birth: '1955-07-30' },
  {
    id: 3, relation: RELATION.BROTHER, first_name: 'Omar', last_name: 'Fenwick', email: 'omar@sample.test',
    date_of_birth: '1981-03-19',
  },
  {
    id: 4, relation: RELATION.SISTER, first_name: 'Nora', last_name: 'Fenwick', email: 'nora@sample.test',
    date_of_birth: '1988-12-02',
  },
  {
    id: 5, relation: RELATION.SISTER, first_name: 'Ruth', last_name: 'Keller', email: 'ruth@sample.test',
    date_of_birth: '1990-05-27',
  },
  {
    id: 6, relation: RELATION.MATERNAL_GRANDMOTHER, first_name: 'Edith', last_name: 'Lowell',
    date_of_birth: '1928-10-08', date_of_death: '2009-01-16',
    details: { details_added_by: 2, race: [] }, answers: withDisease(201, 7),
  },
]
/**
 * Keeps the two samples with answers, the father and a grandmother, and adds brothers and sisters,
 * the only relations that may repeat. Index 61 becomes id 162, a brother born in 1951. Ids from
 * 101 stay clear of those of the samples, and the index in the email address keeps relatives with
 * equal names apart.
 */
const many = () => [...samples().filter(({ answers }) => answers), ...hundreds((index, first_name, last_name): Relative => ({
  id: index + 101, relation: index % 2 ? RELATION.BROTHER : RELATION.SISTER, first_name, last_name,
  email: `${first_name}.${last_name}.${index}@sample.test`.toLowerCase(), date_of_birth: `${1950 + index % 60}-03-19`,
}))]
/**
 * Handlers push to, splice and edit what this returns, so it has to be the stored array and not a
 * copy. Members whose extent isn't 'full' start without relatives, unless they have hundreds.
 */
const relativesOf = ({ member, platform }: Asked) =>
  platform.own(member, 'relatives', () => member.hasHundreds ? many() : extentOf(member) === 'full' ? samples() : [])
/**
 * Compares ids as text, as they come from the path. It throws if there is no such relative, so
 * callers can use the result unchecked. The result is the stored object itself: changing it
 * changes the tree.
 */
function find(asked: Asked, id = asked.ids[0]) {
  const found = relativesOf(asked).find((one) => String(one.id) === id)
  if (!found) throw new Refusal(NOT_FOUND)
  return found
}
const inTree = (relative: Relative): FamilyTreeMember => {
  const { answers: _answers, details: _details, relation: _relation, ...shown } = relative
  return shown
}

function treeOf(asked: Asked): FamilyHistoryTree {
  // Brothers and sisters are sent as lists. For the other relations the first match is sent, or an
  // empty object if there is none.
  const all = (relation: number) => relativesOf(asked).filter((one) => one.relation === relation).map(inTree)
  const one = (relation: number) => all(relation)[0] ?? {}
  return {
    father: one(RELATION.FATHER), mother: one(RELATION.MOTHER),
    brother: all(RELATION.BROTHER), sister: all(RELATION.SISTER),
    paternal_grandfather: one(RELATION.PATERNAL_GRANDFATHER), paternal_grandmother: one(RELATION.PATERNAL_GRANDMOTHER),
    maternal_grandfather: one(RELATION.MATERNAL_GRANDFATHER), maternal_grandmother: one(RELATION.MATERNAL_GRANDMOTHER),
  }
}
/**
 * The relation must be one of `relations`; any other id throws.
 */
const nameOf = (relation: number) => relations.find(({ id }) => id === relation)!.display_text
/**
 * Relatives without `details` get only name, email, relation and gender code. For the others,
 * stored details are spread after the birth date and gender and so win over them, while the
 * conditions are always worked out from the answers.
 */
function detailOf({ answers, date_of_birth, details, email, first_name, last_name, relation }: Relative): FamilyMemberDetail {
  const isFemale = FEMALE.includes(relation)
  return {
    first_name, last_name, email, relation: nameOf(relation), gender_code: isFemale ? 'F' : 'M',
    ...details && { date_of_birth, gender: isFemale ? 'Female' : 'Male', ...details, conditions: diseasesIn(answers) },
  }
}
/**
 * Gives one row for each disease, so a relative with two diseases appears twice and one without
 * answers not at all.
 */
export const summaryFamily = (asked: Asked) => relativesOf(asked).flatMap(({ answers, relation }) =>
  diseasesIn(answers).map(({ diagnosis_age, disease }): SummaryFamilyDiagnosis => ({ diagnosis: disease, family_member: wordFor(asked, nameOf(relation)), diagnosis_age })))

/** Only brothers and sisters can be in the tree more than once. */
function check(asked: Asked, { email, relation, send_health_questionnaire }: FamilyMemberEntry) {
  // The member's own address is refused only if a questionnaire would be sent to it.
  if (send_health_questionnaire && email === asked.member.email) refuse({ email: ['You can not invite yourself.'] })
  const isOnlyOne = ![RELATION.BROTHER, RELATION.SISTER].includes(Number(relation))
  // The relative being edited is left out of the search, so a father can be saved again as the
  // father. For a new relative there is no id in the path, and any stored one with that relation
  // counts.
  const isTaken = isOnlyOne && relativesOf(asked).some((one) => one.relation === Number(relation) && String(one.id) !== asked.ids[0])
  if (isTaken) refuse({ relation: [isSpanish(asked) ? 'Ya agregó a este familiar.' : `You have already added your ${nameOf(Number(relation)).toLowerCase()}.`] })
}

// The relatives' questionnaire

const diseases: Record<string, [name: string, ...diseases: string[]]> = {
  brain: ['Brain and Nerves', 'Dementia', 'Epilepsy', 'Parkinson’s Disease', 'Stroke'],
  heart: ['Heart', 'Atrial Fibrillation', 'Heart Attack', 'Heart Failure', 'High Blood Pressure'],
  cancer: ['Cancer', 'Breast Cancer', 'Colon Cancer', 'Lung Cancer', 'Skin Cancer'],
  metabolism: ['Diabetes and Metabolism', 'High Cholesterol', 'Type 1 Diabetes', 'Type 2 Diabetes'],
}
/**
 * Ids depend on the order of `diseases`: each category adds 100 times its place, counted from 0,
 * so heart adds 100 and cancer 200. The sample answers 102 and 201 rely on this. New categories
 * and diseases belong at the end of their lists, or saved answers would change their meaning, and
 * a category must stay below 100 diseases.
 */
export const diseaseOptions = () => Object.fromEntries(Object.entries(diseases).map(([key, [display_name, ...names]], category) =>
  [key, { display_name, options: choices(...names).map((one) => ({ ...one, id: one.id + category * 100 })) }]))
/**
 * Answers hold the ids of these ages, so changing the order would change answers already saved.
 */
export const diagnosisAges = () => choices(
  'Under 10', '10 to 19', '20 to 29', '30 to 39', '40 to 49', '50 to 59', '60 to 69', '70 to 79', '80 or older')

type Answers = Pick<MedicalHistoryPayload, 'diseases' | 'other_diseases'>
/** Turns the ids of diseases and ages into texts. */
export function diseasesIn({ diseases = [], other_diseases = [] }: Partial<Answers> = {}) {
  const categories = Object.entries(diseaseOptions())
  const ageOf = (age: unknown) => diagnosisAges().find(({ id }) => id === Number(age))?.display_text ?? ''
  // Listed diseases are looked up by number in all categories, and an id that isn't found gives no
  // row. For diseases the relative typed in, `id` is the name itself, and an unknown category
  // becomes 'Other'. An unknown age becomes an empty text in both cases.
  return [
    ...diseases.flatMap(({ id, value }) => categories.flatMap(([, { display_name: type, options }]) =>
      options.filter((one) => one.id === Number(id)).map(({ display_text: disease }) => ({ disease, type, diagnosis_age: ageOf(value) })))),
    ...other_diseases.map(({ category, id: disease, value }) =>
      ({ disease, type: categories.find(([key]) => key === category)?.[1].display_name ?? 'Other', diagnosis_age: ageOf(value) })),
  ]
}

/**
 * Earlier answers are sent along as current values, so the form can be opened again and changed.
 * Before the first answer these are empty lists and `false`.
 */
function questionnaireFor(relative: Relative, member: { first_name: string, last_name: string }): FamilyQuestionnaire {
  const { answers, date_of_birth, date_of_death, first_name, last_name } = relative
  return {
    questionnaire: {
      diseases: { answer: { options: diseaseOptions(), dependent_field_options: diagnosisAges(), current_value: answers?.diseases ?? [] } },
      other_diseases: { answer: { current_value: answers?.other_diseases ?? [] } },
      none_option: { answer: { current_value: answers?.none_option[0].value ?? false } },
    },
    family_member: { first_name, last_name, date_of_birth, date_of_death },
    member: { first_name: member.first_name, last_name: member.last_name },
  }
}
/** Links for relatives without an account hold two ids: the inviting member's name, and the relative's own id. */
function questionedBy(asked: Asked) {
  const { ids, member, platform } = asked
  // With a single id, the relative is one of the signed-in member's own.
  if (ids.length === 1) return { relative: find(asked), member }
  const inviter = platform.members.find(({ name }) => name === ids[0])
  // `relativesOf` goes by the member in the request, so the inviter is put in that place. An
  // unknown inviter and an unknown relative get the same refusal.
  const relative = inviter && relativesOf({ ...asked, member: inviter }).find(({ id }) => String(id) === ids[1])
  if (!relative) throw new Refusal(BAD_REQUEST, { detail: 'This link has run out.' })
  return { relative, member: inviter }
}

export const familyHistory: Handlers = {
  relation_choices: { GET: () => ({ choices: relations }) },
  'family_history_tree.base': {
    GET: (asked) => asked.ids.length ? detailOf(find(asked)) : treeOf(asked),
    // `indexOf` works because `find` returns the very object in this array. For an unknown id
    // `find` throws before the splice, which would otherwise get -1 and remove the last relative.
    DELETE: (asked) => {
      const all = relativesOf(asked)
      all.splice(all.indexOf(find(asked)), 1)
    },
  },
  'family_history_tree.re_invite': { POST: (asked) => { find(asked) } },
  'invite_family_member.base': {
    POST: (asked) => {
      const entry = asked.body as unknown as FamilyMemberEntry
      check(asked, entry)
      const family_member_id = asked.platform.newId()
      // The new id comes after the entry's fields, so an id sent by the app can't replace it.
      relativesOf(asked).push({ ...entry, id: family_member_id })
      return { family_member_id }
    },
  },
  update_family_member: {
    // Only the fields that were sent and the two dates change. Answers and details saved earlier
    // stay with the relative.
    PUT: (asked) => {
      check(asked, asked.body as unknown as FamilyMemberEntry)
      // The app leaves out dates that were cleared.
      Object.assign(find(asked), { date_of_birth: undefined, date_of_death: undefined }, asked.body)
    },
  },
  add_family_member_email: {
    PUT: (asked) => {
      if (asked.body.email === asked.member.email) refuse({ email: ['This is your own address.'] })
      find(asked).email = String(asked.body.email)
    },
  },
  'invite_family_member.invitation_questionnaire': {
    GET: (asked) => {
      const { member, relative } = questionedBy(asked)
      return questionnaireFor(relative, member)
    },
    // The new answers replace the old ones completely, while other details are kept. `details` has
    // to be set even if there were none, because `detailOf` shows conditions only for relatives
    // that have it.
    POST: (asked) => {
      const { relative } = questionedBy(asked)
      relative.answers = asked.body as unknown as FamilyQuestionnaireAnswers
      relative.details = { race: [], ...relative.details, details_added_by: 2 }
    },
  },
  'invite_family_member.internal_survey_base': { GET: (asked) => relativesOf(asked).map(inTree) },
  family_member_list: {
    // Lists the member's dependents, not the relatives in the tree.
    GET: ({ member }): FamilyMemberList => ({
      registered_members: dependentsOf(member).map(({ date_of_birth, email, first_name, id, last_name, relationship }) =>
        ({ id, first_name, last_name, email, date_of_birth, family_subscriber_relation: relationship })),
    }),
  },
  family_selector_choices: {
    GET: (asked): FamilySelectorChoice[] => familyOf(asked)
      .map((one) => {
        const { first_name, gender, last_name, name, phone } = one
        const { state } = profileOf(one)
        return { id: idOf(asked.platform, one), username: name, display_text: `${first_name} ${last_name}`, gender, phone, state }
      }),
  },
}
