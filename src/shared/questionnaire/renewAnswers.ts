import { isAlike } from '@/core/sending/isAlike'
import type { Id } from './records'

export type OnRecord = [question: Id, answer: unknown][]

/** Fits a draft to newer answers on record: those that have changed since take the place of what was begun, all others stay. */
export function renewAnswers<Draft extends { answers: Record<Id, unknown> }>(
  draft: Draft, before: OnRecord = [], now: OnRecord, newest: Draft['answers'],
): Draft {
  const known = Object.fromEntries(before)
  const changed = now.filter(([id, answer]) => id in newest && !isAlike(answer, known[id]))
  return { ...draft, answers: { ...draft.answers, ...Object.fromEntries(changed.map(([id]) => [id, newest[id]])) } }
}
