/*
 * Turns each file in `dialogs` into a topic, loading it twice: as a module to run and as text to
 * quote.
 */
import { callsIn } from './sources'
import { titleOf } from './titleOf'

type Openers = Record<string, () => unknown>

const openers = import.meta.glob<Openers>('./dialogs/*.ts', { eager: true, import: 'default' })
const sources = import.meta.glob<string>('./dialogs/*.ts', { eager: true, import: 'default', query: '?raw' })

export const topics = Object.entries(openers).map(([path, dialogs]) => {
  // Both globs use the same pattern, so each path exists in both.
  const calls = callsIn(sources[path]!)
  return {
    title: titleOf(path),
    dialogs: Object.entries(dialogs).map(([name, open]) => ({ name, open, call: calls.get(name) ?? '' })),
  }
})
