import { expect, test } from 'vitest'
import { additions } from './additions'

const walk = (id?: number) => ({ id, name: 'Walk' })
const run = { id: 8, name: 'Run' }

test.each([
  ['one that was there before looks the same', [walk(1)], [run, walk(1)], undefined],
  ['it came beside one that looks the same', [walk(1)], [walk(1), walk(2)], 2],
  ['an older one has gone meanwhile', [walk(1)], [walk(2)], 2],
  ['records have no id and there is none more', [walk()], [run, walk()], undefined],
  ['nobody knows what was there', new Error('lost'), [walk(1)], undefined],
])('what was sent is found only when it was added: %s', async (_, before, now, id) => {
  const answers = [before, now]
  const added = additions(async () => {
    const answer = answers.shift()!
    if (answer instanceof Error) throw answer
    return answer
  })
  await added.isRead
  expect((await added.find((all) => all.filter(({ name }) => name === 'Walk')))?.id).toBe(id)
})

test('one more without an id is new', async () => {
  const answers = [[walk()], [walk(), walk()]]
  expect(await additions(async () => answers.shift()!).find((all) => all)).toEqual(walk())
})
