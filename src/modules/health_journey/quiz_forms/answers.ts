import { OV_CONSTANTS } from '@/core/constants'
import { translate } from '@/core/texts/texts'
import { typedReactions } from './allergies'
import { known } from './diseases'
import type {
  AllergyFields, ConditionFields, EntryRow, Id, OtherAllergy, OtherDisease, OtherSurgery, ReactionMapping, SubOptionMap,
  SurgeryFields,
} from './records'
import { chosenTexts, firstOfMonth } from './rows'
import type { OtherSurgeryField } from './surgeries'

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
}

export const getAnswers = (answered: Answered): MedicalHistorySummary => ({
  diseases: diseasesOf(answered), surgeries: surgeriesOf(answered), allergies: allergiesOf(answered),
})

const ageOf = (id?: Id) => known.dependentChoices[id!]?.display_text
const entriesOf = <Field extends { selected: boolean }>(fields: Record<string, Field>) =>
  Object.entries(fields).filter(([, { selected }]) => selected)

const diseasesOf = ({ conditions, diseaseKinds = {}, otherDiseases = [] }: Answered) => [
  ...entriesOf(conditions).flatMap(([medicalCondition, { currentValues }]) => currentValues
    .filter(({ model }) => model.id && model.value)
    .map(({ model: { id, subId, value } }) => ({
      medicalCondition, disease: known.diseases[id!]?.display_text ?? `${translate('Other')} - ${subId}`,
      onsetAge: ageOf(value), type: chosenTexts(diseaseKinds[id!]),
    }))),
  ...otherDiseases.filter(({ model }) => model.id)
    .map(({ model: { id, age } }) => ({ disease: id!, medicalCondition: translate('Other'), onsetAge: ageOf(age) })),
]

function surgeriesOf({ surgeries, surgeryDetails = {}, surgeryKinds = {}, otherSurgeries = [] }: Answered) {
  const others = Array.isArray(otherSurgeries) ? otherSurgeries : otherSurgeries.selected ? [otherSurgeries] : []
  return [
    ...entriesOf(surgeries).filter(([, { model }]) => model.month && model.year)
      .map(([surgery, { id, model }]) => ({
        surgery, onsetAge: `${String(model.month).padStart(2, '0')}-${model.year}`, detail: model[surgeryDetails[id]!],
        type: surgeryKinds[id] && chosenTexts(surgeryKinds[id]),
      })),
    ...others.filter(({ model }) => model.id && model.month && model.year)
      .map(({ model }) => ({ surgery: model.id!, onsetAge: firstOfMonth(model) })),
  ]
}

const allergiesOf = ({ allergies = {}, reactions = {}, otherAllergies = [] }: Answered) => [
  ...entriesOf(allergies).flatMap(([Type, field]) => field.allergies.filter(({ selected }) => selected)
    .flatMap((allergy) => {
      const had = [
        ...typedReactions(allergy, reactions).map(({ model }) => model.name),
        ...(reactions[allergy.id] ?? []).filter((choice) => choice.selected && choice.id !== OTHER_REACTION_ID)
          .map((choice) => choice.display_text),
      ].filter((Reaction) => Reaction !== undefined)
      return (had.length ? had : ['']).map((Reaction) => ({ Type, Allergy: allergy.display_text, Reaction }))
    })),
  ...otherAllergies.filter(({ model }) => model.name)
    .map(({ model }) => ({ Type: translate('Other'), Allergy: model.name!, Reaction: model.reaction ?? '' })),
]
