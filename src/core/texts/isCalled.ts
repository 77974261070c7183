import { searchable } from './contains'
import { translate } from './texts'

/** In Spanish they agree with what they stand beside. */
const OTHER = ['other', 'otro', 'otra', 'otros', 'otras']

/**
 * Whether the platform calls something by one of these English names. It words its lists in the member's language. Where a
 * record has an id of its own, that is safer.
 */
export function isCalled(text: string | null | undefined, ...names: string[]): boolean {
  const called = searchable(text).trim()
  return !!called && names.some((name) =>
    [name, translate(name), ...name === 'Other' ? OTHER : []].some((one) => searchable(one) === called))
}
