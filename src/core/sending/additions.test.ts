/*
 * Checks that `additions` calls a record new only if comparing two readings of the list proves it.
 * The scripted readings come in order: the list before the change, then the list after it. In the
 * results undefined means that nothing was added, null that nobody can tell.
 */
import { expect, test, vi } from 'vitest'
import { additions } from './additions'

const walk = (id?: number) => ({ id, name: 'Walk' })
const run = { id: 8, name: 'Run' }

test.each([
  ['one that was there before looks the same', [walk(1)], [run, walk(1)], undefined],
  ['it came beside one that looks the same', [walk(1)], [walk(1), walk(2)], 2],
  ['an older one has gone meanwhile', [walk(1)], [walk(2)], 2],
  ['records have no id and there is none more', [walk()], [run, walk()], undefined],
  ['nobody knows what was there', new Error('lost'), [walk(1)], null],
])('what was sent is found only when it was added: %s', async (_, before, now, id) => {
  const answers = [before, now]
  const added = additions(async () => {
    const answer = answers.shift()!
    if (answer instanceof Error) throw answer
    return answer
  })
  await added.isRead()
  const found = await added.find((all) => all.filter(({ name }) => name === 'Walk'))
  expect(found && found.id).toBe(id)
})

test('a slow list holds nothing up for long, and what it may hold of the change itself doesn\'t count', async () => {
  vi.useFakeTimers()
  let answer = (_: object[]) => {}
  const added = additions(() => new Promise<object[]>((arrive) => { answer = arrive }))
  const isRead = added.isRead()
  await vi.advanceTimersByTimeAsync(3_000)
  await isRead
  // Arrives once the wait of 3,000 ms is over, so it isn't kept for comparison and `find` gives
  // null without reading again.
  answer([walk(1)])
  expect(await added.find((all) => all)).toBeNull()
  vi.useRealTimers()
})

test('one more without an id is new', async () => {
  // Without `isRead`, `find` itself awaits the first reading. Two rows against one make the first
  // match count as new.
  const answers = [[walk()], [walk(), walk()]]
  expect(await additions(async () => answers.shift()!).find((all) => all)).toEqual(walk())
})
