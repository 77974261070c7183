/*
 * Serves each member's allergy list to the app, through routes with ids and GraphQL operations
 * with texts. The list lives in one box per member: `entryOf` turns its ids into texts for
 * reading, and `inIds` turns texts into ids for writing. Adding and editing by request pass
 * `problemOf` before the box changes. The summary and the quiz read the same box, and
 * `reportAllergies` brings the medical history into it without that check.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { searchable } from '@/core/texts/contains'
import type { Choice } from '@/shared/records/choice'
import type {
  AllergiesReply, AllergyAddChoices, AllergyBody, AllergyDetail, AllergyEntry, AllergyFilterChoices, AllergyNameChoice,
} from '@/modules/settings/allergies/allergiesService'
import { extentOf } from '../members'
import { isSpanish, Refusal, Whole, wordFor } from '../platform'
import type { Asked, Handlers } from '../platform'
import { doneAt } from './journeys'

const { images, REACTION_OTHER_ID, TREATMENT_OTHER_ID } = OV_CONSTANTS
/**
 * Number-like keys come out in ascending order, however they are written: the severities are
 * listed as 10, 20, 30, 50, 60, with "Severe" first. Keys are strings, hence `Number`.
 */
const choices = (texts: Record<number, string>): Choice[] =>
  Object.entries(texts).map(([id, display_text]) => ({ id: Number(id), display_text }))

const severities = choices({ 30: 'Mild', 20: 'Moderate', 10: 'Severe', 50: 'Life-Threatening', 60: 'Not Applicable' })
const ACTIVE = 1
const statuses = choices({ [ACTIVE]: 'Active', 2: 'Inactive', 3: 'Resolved' })
const types = choices({ 1: 'Medicine', 2: 'Food', 3: 'Environment', 4: 'Other' })
const reactions = choices({
  1: 'Hives', 2: 'Itching', 3: 'Rash', 4: 'Runny Nose', 5: 'Swelling', 6: 'Trouble Breathing', 7: 'Nausea',
  [REACTION_OTHER_ID]: 'Other',
})
const treatments = choices({
  1: 'Antihistamine', 2: 'Avoiding It', 3: 'Epinephrine', 4: 'Nasal Spray', 5: 'Skin Cream',
  [TREATMENT_OTHER_ID]: 'Other',
})
const SPANISH = { Inactive: 'Inactiva', Resolved: 'Resuelta' }
/**
 * Indexed by type minus one: type 1, medicine, has the capsule and the other three share an icon.
 */
const pictures = [images.capsule, images.allergiesIcon, images.allergiesIcon, images.allergiesIcon]
/**
 * Has to equal the place of "Other" in `names`, counted from 1. A longer list needs a new number
 * here.
 */
const OTHER = 12
/**
 * Ids are places in this list: "Penicillin" is 3, "Peanuts" 6, "Latex" 9. The samples refer to
 * them, so a name put in between would change what the samples mean.
 */
const names: (AllergyNameChoice & { type: number })[] = [
  ['Amoxicillin', 1], ['Aspirin', 1], ['Penicillin', 1], ['Sulfa Drugs', 1],
  ['Eggs', 2], ['Peanuts', 2], ['Shellfish', 2],
  ['Dust Mites', 3], ['Latex', 3], ['Pollen', 3], ['Pet Dander', 3], ['Other', 4],
].map(([name, type], index) =>
  ({ id: index + 1, name: String(name), type: Number(type), is_other_allergy: index + 1 === OTHER }))

/** An allergy as the app sent it: reaction and treatment are ids, or typed text from the health summary's short form. */
interface Allergy extends AllergyBody { id: number, self_reported: boolean }
const allergy = (id: number, kind: number, more: Partial<Allergy> = {}): Allergy =>
  ({ id, allergy: kind, severity: null, status: ACTIVE, reactions: null, treatment: null, self_reported: false, ...more })

/**
 * Functions, so that every call makes new objects: the handlers change allergies in place, and
 * members must not share them.
 */
const samples = {
  full: () => [
    allergy(101, 3, { severity: 10, reactions: 3, treatment: 2 }),
    allergy(102, 6, { severity: 50, reactions: 6, treatment: 3 }),
    allergy(
      103, 9, { severity: 30, reactions: 2, treatment: TREATMENT_OTHER_ID, other_treatment: 'Gloves without latex' },
    ),
    allergy(104, 10),
    allergy(105, OTHER, {
      name: 'Bee Venom', severity: 20, reactions: REACTION_OTHER_ID, other_reaction: 'The whole arm swells',
      treatment: 1, self_reported: true,
    }),
  ],
  some: () => [allergy(104, 10, { severity: 30, reactions: 4, treatment: 4 })],
  none: () => [],
}
/**
 * The flag is the member's own statement. An empty list doesn't imply it: the sample "none" starts
 * with no allergies and the flag false.
 */
interface Box { allergies: Allergy[], has_no_allergies: boolean }
/**
 * Callers change the box directly and write nothing back, so they count on getting the same object
 * each time.
 */
const boxOf = ({ member, platform }: Asked) =>
  platform.own<Box>(member, 'allergies', () => ({ allergies: samples[extentOf(member)](), has_no_allergies: false }))

/**
 * Typed text is returned as it is, and an id is looked up. No value, or an unknown id, gives null.
 */
const textOf = (list: Choice[], value?: number | string | null) =>
  typeof value === 'string' ? value : list.find(({ id }) => id === value)?.display_text ?? null

/** Choices with their texts in the member's language. */
const spoken = (asked: Asked, list: Choice[]) =>
  list.map((one) => ({ ...one, display_text: wordFor(asked, one.display_text!, SPANISH) }))

/**
 * Sample 101 has kind 3, reaction 3 and treatment 2: it becomes "Penicillin" with the capsule,
 * "Rash" and "Avoiding It".
 */
function entryOf(
  asked: Asked, { allergy: kind, id, name, severity, reactions: reaction, treatment, self_reported, ...own }: Allergy,
): AllergyEntry {
  // An unknown kind is shown as "Other". Ids begin at 1, hence the minus one.
  const { name: kindName, type } = names.find((one) => one.id === kind) ?? names[OTHER - 1]!
  return {
    id, name, self_reported, severity: textOf(spoken(asked, severities), severity), severity_id: Number(severity) || null,
    allergy: { name: kindName, type: { image: pictures[type - 1]! } },
    reactions: textOf(reactions, reaction), other_reaction: own.other_reaction,
    treatment: textOf(treatments, treatment), other_treatment: own.other_treatment,
  }
}
export const summaryAllergies = (asked: Asked) => boxOf(asked).allergies.map((one) => {
  const entry = entryOf(asked, one)
  // Looked up again, because `entryOf` passes on the type's image but not its name.
  const { type } = names.find(({ id }) => id === one.allergy) ?? names[OTHER - 1]!
  return {
    ...entry,
    allergy: { name: entry.allergy.name, type: { name: textOf(types, type)!, image: entry.allergy.type.image } },
  }
})

export const allergiesInQuiz = (asked: Asked) => boxOf(asked).allergies.map((one) => {
  const { allergy, id, name, other_reaction, reactions } = entryOf(asked, one)
  // Typed texts win over listed ones, which would only say "Other": sample 105 gives "Bee Venom"
  // and "The whole arm swells".
  return { id, name: name || allergy.name, reaction: other_reaction || reactions, current_allergy: one.status === ACTIVE }
})

function listed(asked: Asked, wanted: (key: string) => string[]): AllergiesReply {
  // A key without wanted values lets everything pass. Values of one key are alternatives, while
  // all keys must fit: severity 10 or 50 with type 1 leaves only 101 of the full samples. Both
  // sides are compared as strings.
  const fits = (key: string, value: unknown) => !wanted(key).length || wanted(key).includes(String(value))
  const { allergies: all, has_no_allergies } = boxOf(asked)
  return {
    has_no_allergies,
    allergies: all.filter((one) => fits('severity', one.severity) && fits('status', one.status)
      && fits('type', names.find(({ id }) => id === one.allergy)?.type)).map((one) => entryOf(asked, one)),
  }
}

/**
 * Returns the stored object, not a copy: `PUT` writes to it and `DELETE` looks up its index.
 */
function find(asked: Asked) {
  const found = boxOf(asked).allergies.find(({ id }) => String(id) === asked.ids[0])
  if (!found) throw new Refusal(OV_CONSTANTS.settings.NOT_FOUND)
  return found
}

/** Turns texts into ids: for newer clients the app sends texts. */
function inIds(asked: Asked, body: AllergyBody): AllergyBody {
  // Tries the English texts, then those in the member's language, so "Rash" becomes 3. Ids and
  // unlisted texts come back unchanged.
  const idOf = (list: Choice[], value: number | string | null) =>
    [...list, ...spoken(asked, list)].find(({ display_text }) => display_text === value)?.id ?? value
  // An unlisted allergy text becomes "Other", while an unknown number stays and is refused by
  // `problemOf`.
  return {
    ...body, allergy: typeof body.allergy === 'string' ? names.find(({ name }) => name === body.allergy)?.id ?? OTHER : body.allergy,
    severity: idOf(severities, body.severity), reactions: idOf(reactions, body.reactions), treatment: idOf(treatments, body.treatment),
  }
}
/**
 * Returns the problem instead of throwing, because GraphQL reports it differently from `check`.
 * `own` is the allergy being edited, which must not count as its own duplicate.
 */
function problemOf(asked: Asked, body: AllergyBody, own?: Allergy) {
  const kind = names.find(({ id }) => id === body.allergy)
  if (!kind) return 'Choose an allergy.'
  // Kind and name count together, so several "Other" allergies may stand side by side under
  // different names.
  const isKnown = boxOf(asked).allergies.some((one) => one !== own && one.allergy === body.allergy && one.name === body.name)
  return isKnown ? `${body.name || kind.name} ${isSpanish(asked) ? 'ya está en su lista' : 'is already reported'}.` : undefined
}
function check(asked: Asked, body: AllergyBody, own?: Allergy) {
  const problem = problemOf(asked, body, own)
  if (problem) throw new Refusal(400, { data: { allergy: [problem] } })
}
/** Ignores capitals and accents, which members may leave out. */
export const isSameName = (one?: string | null, other?: string | null) => searchable(one) === searchable(other)
export interface ToldAllergy { name: string, reaction: string }
/**
 * Takes over the allergies told in the medical history. It names all current
 * ones, so others are removed. Fields that it lacks, like the severity, stay.
 */
export function reportAllergies(asked: Asked, told: ToldAllergy[]) {
  const box = boxOf(asked)
  // A typed name goes first, so that sample 105 is found as "Bee Venom" and not as "Other".
  const isCalled = (wanted: string) => ({ allergy: kind, name }: Allergy) =>
    isSameName(name || names.find(({ id }) => id === kind)?.name, wanted)
  // "Hives, Rash" and "Rash, Hives" come out the same, so a new order alone is no change.
  const inAnyOrder = (reaction?: string | null) => searchable(reaction).split(', ').sort().join()
  // Inactive and resolved allergies stay even when they aren't told.
  box.allergies = box.allergies.filter((one) => one.status !== ACTIVE || told.some(({ name }) => isCalled(name)(one)))
  box.has_no_allergies = !told.length
  for (const { name, reaction } of told) {
    const known = reactions.find(({ display_text }) => isSameName(display_text, reaction))?.id
    // "Rash" is stored as 3. "Hives, Rash" matches no single choice, so it becomes "Other" with
    // the text beside it. An empty reaction gives null.
    const news = { reactions: known ?? (reaction ? REACTION_OTHER_ID : null), other_reaction: known ? undefined : reaction }
    // Searched anew each time, so a name told twice updates the entry that its first mention
    // added.
    const own = box.allergies.find(isCalled(name))
    if (own) {
      const had = entryOf(asked, own)
      // An inactive allergy that is told becomes active again. If the reaction is the same, the
      // last argument is `false`, which `Object.assign` ignores, and the stored reaction stays.
      Object.assign(own, { status: ACTIVE }, inAnyOrder(had.other_reaction || had.reactions) !== inAnyOrder(reaction) && news)
    } else {
      const kind = names.find((one) => isSameName(one.name, name))?.id ?? OTHER
      add(asked, { allergy: kind, name: kind === OTHER ? name : undefined, severity: null, treatment: null, ...news })
    }
  }
}

function add(asked: Asked, body: AllergyBody) {
  const box = boxOf(asked)
  const id = asked.platform.newId()
  // The body may replace the status, but not `id` and `self_reported`, which come after it.
  box.allergies.push({ status: ACTIVE, ...body, id, self_reported: true })
  box.has_no_allergies = false
  return doneAt(asked, '/health-id/allergies/', { id })
}

export const allergies: Handlers = {
  allergies: {
    GET: (asked): AllergiesReply | AllergyDetail => {
      if (!asked.ids.length) return listed(asked, asked.every)
      const found = find(asked)
      const { allergy: kind, severity, name } = entryOf(asked, found)
      const { other_reaction, other_treatment, reactions: reaction, treatment } = found
      // Reaction and treatment go out as ids here, unlike in the list. Typed text has no id:
      // `Number` gives NaN, which becomes null.
      return {
        allergy: kind, name, severity, reactions: Number(reaction) || null, treatment: Number(treatment) || null,
        other_reaction, other_treatment,
      }
    },
    PUT: (asked) => {
      const found = find(asked)
      const body = inIds(asked, asked.body as unknown as AllergyBody)
      // Checked before the change, so a refused request leaves the allergy as it was.
      check(asked, body, found)
      // An allergy from the list has no `name`, so one that was typed before is cleared.
      Object.assign(found, { name: undefined }, body)
    },
    DELETE: (asked) => {
      const box = boxOf(asked)
      // For an unknown id `find` throws first. Otherwise `indexOf` could give -1, and `splice`
      // would remove the last allergy.
      box.allergies.splice(box.allergies.indexOf(find(asked)), 1)
    },
  },
  allergy_add: {
    POST: (asked) => {
      // Expects ids: without `inIds`, a text in `allergy` is refused with "Choose an allergy."
      const body = asked.body as unknown as AllergyBody
      check(asked, body)
      return add(asked, body)
    },
  },
  allergy_mark_none: { POST: (asked) => { boxOf(asked).has_no_allergies = true } },
  allergy_add_choices: {
    GET: (asked): AllergyAddChoices => ({
      severity_choices: spoken(asked, severities), status_choices: spoken(asked, statuses),
      reaction_choices: spoken(asked, reactions), treatment_choices: spoken(asked, treatments),
      allergy_name_choices: names.map(({ id, name, is_other_allergy }) => ({ id, name, is_other_allergy })),
    }),
  },
  allergy_filter_choices: {
    GET: (asked): AllergyFilterChoices => ({
      severity_choices: spoken(asked, severities), status_choices: spoken(asked, statuses), allergy_types_choices: spoken(asked, types),
    }),
  },

  // Allergies through GraphQL, for newer clients: with texts instead of ids
  'fhir.AllergyIntolerances': {
    POST: (asked) => {
      const { filter } = asked.body.variables as { filter: Record<string, number[] | undefined> }
      // A key that the filter lacks gives an empty list and so no limit. Numbers become strings,
      // as `listed` compares strings.
      return { allergyIntolerances: listed(asked, (key) => (filter[key] ?? []).map(String)) }
    },
  },
  'fhir.AddAllergyIntolerance': {
    POST: (asked) => {
      const body = inIds(asked, (asked.body.variables as { input: AllergyBody }).input)
      const problem = problemOf(asked, body)
      // GraphQL carries errors in the body of the answer, so the problem is returned and not
      // thrown.
      return problem ? new Whole({ errors: [{ message: problem }] }) : add(asked, body)
    },
  },
}
