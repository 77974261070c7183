/*
 * Joins answers into one quoted phrase, leaving out undefined and empty ones but keeping 0.
 */
import { translate } from '@/core/texts/texts'

/** `"a", "b" AND "c"` */
export function quotedAnswers(answers: (string | number | undefined)[]) {
  const quoted = answers.filter((answer) => (answer ?? '') !== '').map((answer) => `"${answer}"`)
  // Taken off so that it can follow the AND. A lone answer stands without it, and no answers give
  // ''.
  const last = quoted.pop()
  return quoted.length ? `${quoted.join(', ')} ${translate('AND')} ${last}` : last ?? ''
}
