/** A property to show of each record, such as "Relation". */
interface AnswerPart { id: string, display_text: string, type: 'string' | 'boolean' | 'integer' }
/** How a quiz shows an answer that comes from the member's records, and where it can be changed. */
export interface ReadOnlyQuestion { type: 'array', state: string, stateParams: Record<string, unknown>, keys: AnswerPart[] }

const part = (id: string, display_text: string, type: AnswerPart['type'] = 'string'): AnswerPart => ({ id, display_text, type })
const question = (state: string, keys: AnswerPart[]): ReadOnlyQuestion => ({ type: 'array', state, stateParams: {}, keys })

const questions: Record<string, ReadOnlyQuestion | undefined> = {
  318: question('allergies', [
    part('reaction', 'Reaction'), part('name', 'Name'), part('current_allergy', 'Current Allergy', 'boolean'),
  ]),
  319: question('medications', [
    part('actively_taking', 'Actively Taking', 'boolean'), part('ndc_code', 'NDC'), part('frequency', 'Frequency'),
    part('name', 'Name'), part('quantity', 'Quantity'),
  ]),
  560: question('family_history', [
    part('age_of_onset', 'Age of onset'), part('relation', 'Relation'), part('disease', 'Disease'),
  ]),
  562: question('medications', [part('nsaids', 'Nsaids', 'boolean'), part('diuretics', 'Diuretics', 'boolean')]),
  563: question('activity_add', [
    part('intensity', 'Intensity', 'integer'), part('min_per_week', 'Minute/week', 'integer'),
  ]),
}

export const getReadOnlyQuestionKeys = (key: string | number) => questions[key]
