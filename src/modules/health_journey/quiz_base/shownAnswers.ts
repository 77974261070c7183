import { OV_CONSTANTS } from '@/core/constants'
import { isSameId } from '@/core/isSameId'
import { Orvia } from '@/core/orvia'
import { shownDay } from '@/core/texts/days'
import { plainText } from '@/core/texts/plainText'
import { translate } from '@/core/texts/texts'
import { getReadOnlyQuestionKeys } from '../quiz_forms'
import { isEmpty, isYes, partsOf, timeOf } from './quiz'
import type { Asked } from './quiz'

const yesOrNo = (value: unknown) => translate(isYes(value) ? 'YES' : 'NO')

/** The answer on record, as members read it. */
export function shownAnswer(question: Asked): string | undefined {
  const { current_value: value, display_value, options = [], type } = question.answer
  const textOf = (one: unknown) => options.find(({ id }) => isSameId(id, one))?.display_text
    ?? (type === 'data' && typeof one !== 'object' ? String(one) : undefined)
  if (isEmpty(value)) return undefined
  if (type === 'text-for-choice') return display_value
  if (question.is_height_question || question.is_height_dropdown) return Orvia.filters.toFeetInch(Number(value), 'in')
  const parts = partsOf(question)
  if (parts) {
    const [hours, minutes] = question.is_duration_question ? [Math.floor(Number(value) / 60), Number(value) % 60] : [value].flat()
    return [hours, parts[0]?.placeholder, minutes, parts[1]?.placeholder].filter((part) => part !== undefined).join(' ')
  }
  if (type === 'boolean') return yesOrNo(value)
  if (type === 'date') return shownDay(String(value))
  if (type === 'time') return timeOf(value, OV_CONSTANTS.SHORT_TIME_FORMAT)
  if (type === 'text') return String(value)
  if (question.is_weight_question) return translate('[[weight]] pounds', { weight: String(value) })
  const texts = [value].flat().map(textOf).filter((text) => text !== undefined)
  return texts.length ? texts.join(', ') : typeof value === 'object' ? undefined : String(value)
}

/** "You have no ...", if nothing is on record. Undefined for an answer that `shownAnswer` can't word. */
export const noneOf = ({ answer, text }: Asked) =>
  isEmpty(answer.current_value) ? translate('You have no [[text]]', { text: plainText(text) }) : undefined

/** Entries from the member's records, each as lines such as "Relation: Mother". */
export function recordLines({ answer: { current_value }, key }: Asked): string[][] {
  const known = getReadOnlyQuestionKeys(key)
  if (!known || !Array.isArray(current_value)) return []
  return (current_value as Record<string, unknown>[]).map((entry) => known.keys
    .filter(({ id, type }) => type === 'boolean' ? entry[id] !== undefined : !isEmpty(entry[id]))
    .map(({ display_text, id, type }) => `${translate(display_text)}: ${type === 'boolean' ? yesOrNo(entry[id]) : String(entry[id])}`))
    .filter((lines) => lines.length)
}
