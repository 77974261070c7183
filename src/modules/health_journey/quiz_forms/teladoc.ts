import { translate } from '@/core/texts/texts'
import { known, ownAge, ownDisease } from './diseases'
import type { ConditionModel, DiseaseOption, EntryRow, Id } from './records'

type Row = EntryRow<Pick<ConditionModel, 'id' | 'value' | 'subId'>>

/** Fills `known` with the telehealth partner's own list of diseases. */
export function createTeladocDiseaseFieldsMap(options: DiseaseOption[]) {
  known.diseases = Object.fromEntries(options.map((option) => [option.id, option]))
}

export const getTeladocDiseaseFieldsCurrentValues = (diseases: { id: Id, value: Id }[]): Row[] => diseases.length
  ? diseases.map(({ id, value }, place) => ({ id: place, model: { id: ownDisease(id), value: ownAge(value) } })) : [{ id: 0, model: {} }]

const complete = (rows: Row[]) => rows.map(({ model }) => model).filter(({ id, value }) => id && value)

export const getTeladocDiseaseAnswers = (rows: Row[]) => ({
  diseases: complete(rows).map(({ id, subId, value }) => ({
    disease: known.diseases[id!]?.display_text ?? [translate('Other'), subId].filter(Boolean).join(' - '),
    onsetAge: known.dependentChoices[value!]?.display_text,
  })),
})
export const getTeladocDiseasesPayload = (rows: Row[]) => ({
  diseases: complete(rows).map(({ id, value }) => ({ id: id!, value: value! })),
})
