import { OV_CONSTANTS } from '@/core/constants'
import { translate } from '@/core/texts/texts'
import { typedReactions } from './allergies'
import { known } from './diseases'
import type {
  AllergyFields, ConditionFields, EntryRow, Id, OtherAllergy, OtherDisease, OtherSurgery, ReactionMapping, SubOptionMap,
  SurgeryFields,
} from './records'
import { chosenTexts, dayOf } from './rows'
import type { OtherSurgeryField } from './surgeries'
import { unlistedSurgeries } from './unlisted'
import type { Unlisted } from './unlisted'

const { OTHER_REACTION_ID } = OV_CONSTANTS

export interface MedicalHistorySummary {
  diseases: { medicalCondition: string, disease: string, onsetAge?: string, type?: string }[]
  surgeries: { surgery: string, onsetAge: string, detail?: string | number, type?: string }[]
  allergies: { Type: string, Allergy: string, Reaction: string }[]
}
interface Answered {
  conditions: ConditionFields
  diseaseKinds?: SubOptionMap
  otherDiseases?: EntryRow<OtherDisease>[]
  surgeries: SurgeryFields
  surgeryDetails?: Record<string, string>
  surgeryKinds?: SubOptionMap
  otherSurgeries?: EntryRow<OtherSurgery>[] | OtherSurgeryField
  allergies?: AllergyFields
  reactions?: ReactionMapping
  otherAllergies?: EntryRow<OtherAllergy>[]
  unlisted?: Unlisted
}

export const getAnswers = (answered: Answered): MedicalHistorySummary => ({
  diseases: diseasesOf(answered), surgeries: surgeriesOf(answered), allergies: allergiesOf(answered),
})

const ageOf = (id?: Id) => known.dependentChoices[id!]?.display_text
const entriesOf = <Field extends { selected: boolean }>(fields: Record<string, Field>) =>
  Object.entries(fields).filter(([, { selected }]) => selected)

const diseasesOf = ({ conditions, diseaseKinds = {}, otherDiseases = [], unlisted }: Answered) => [
  ...entriesOf(conditions).flatMap(([medicalCondition, { currentValues }]) => currentValues
    .filter(({ model }) => model.id && model.value)
    .map(({ model: { id, subId, value } }) => ({
      medicalCondition, disease: known.diseases[id!]?.display_text ?? `${translate('Other')} - ${subId}`,
      onsetAge: ageOf(value), type: chosenTexts(diseaseKinds[id!]),
    }))),
  ...otherDiseases.filter(({ model }) => model.id)
    .map(({ model: { id, age } }) => ({ disease: id!, medicalCondition: translate('Other'), onsetAge: ageOf(age) })),
  ...(unlisted?.diseases ?? []).map(({ value }) => ({ disease: '', medicalCondition: translate('Other'), onsetAge: ageOf(value) })),
  ...(unlisted?.other_diseases ?? []).map(({ id, value }) => ({ disease: id, medicalCondition: translate('Other'), onsetAge: ageOf(value) })),
]

function surgeriesOf({ surgeries, surgeryDetails = {}, surgeryKinds = {}, otherSurgeries = [], unlisted }: Answered) {
  const others = Array.isArray(otherSurgeries) ? otherSurgeries : otherSurgeries.selected ? [otherSurgeries] : []
  return [
    ...entriesOf(surgeries).flatMap(([surgery, { id, model, more = [] }]) => [model, ...more].filter(({ month, year }) => month && year)
      .map(({ month, year, ...one }) => ({
        surgery, onsetAge: `${String(month).padStart(2, '0')}-${year}`, detail: one[surgeryDetails[id]!],
        type: surgeryKinds[id] && chosenTexts(surgeryKinds[id]),
      }))),
    ...others.filter(({ model }) => model.id && model.month && model.year)
      .map(({ model }) => ({ surgery: model.id!, onsetAge: dayOf(model) })),
    ...(unlisted ? unlistedSurgeries(unlisted) : []).map(({ value }) => ({ surgery: translate('Other'), onsetAge: value })),
  ]
}

const allergiesOf = ({ allergies = {}, reactions = {}, otherAllergies = [], unlisted }: Answered) => [
  ...entriesOf(allergies).flatMap(([Type, field]) => field.allergies.filter(({ selected }) => selected)
    .flatMap((allergy) => {
      const had = [
        ...typedReactions(allergy, reactions).map(({ model }) => model.name),
        ...(reactions[allergy.id] ?? []).filter((choice) => choice.selected && choice.id !== OTHER_REACTION_ID)
          .map((choice) => choice.display_text || translate('Other')),
      ].filter((Reaction) => Reaction !== undefined)
      return (had.length ? had : ['']).map((Reaction) => ({ Type, Allergy: allergy.display_text, Reaction }))
    })),
  ...otherAllergies.filter(({ model }) => model.name)
    .map(({ model }) => ({ Type: translate('Other'), Allergy: model.name!, Reaction: model.reaction ?? '' })),
  ...(unlisted?.allergies ?? []).map(() => ({ Type: translate('Other'), Allergy: '', Reaction: '' })),
]
