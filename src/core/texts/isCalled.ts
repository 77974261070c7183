import { searchable } from './contains'
import { translate } from './texts'

/** Spanish has several forms of "Other". */
const OTHER = ['other', 'otro', 'otra', 'otros', 'otras']

/**
 * Whether a text of the platform is one of these English names or its translation: its
 * lists come in the member's language. If records have ids, compare those instead.
 */
export function isCalled(text: string | null | undefined, ...names: string[]): boolean {
  const called = searchable(text).trim()
  return !!called && names.some((name) =>
    [name, translate(name), ...name === 'Other' ? OTHER : []].some((one) => searchable(one) === called))
}
