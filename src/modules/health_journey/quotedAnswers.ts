import { translate } from '@/core/texts/texts'

/** `"a", "b" AND "c"` */
export function quotedAnswers(answers: string[]) {
  const quoted = answers.filter(Boolean).map((answer) => `"${answer}"`)
  const last = quoted.pop()
  return quoted.length ? `${quoted.join(', ')} ${translate('AND')} ${last}` : last ?? ''
}
