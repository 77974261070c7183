import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { endlessList } from './loading/endlessList'
import { latest } from './latest'
import { Orvia } from './orvia'
import { ApiError } from './rest/client'
import './storage/appStorage'

const soon = () => new Promise((done) => setTimeout(done))
function question() {
  let answer!: (value: string) => void
  const promise = new Promise<string>((resolve) => { answer = resolve })
  return { promise, answer }
}

test.each([
  ['an older question', (ask: (text: Promise<string>) => unknown) => { void ask(Promise.resolve('new')) }, ['new']],
  ['a screen that is gone', (_: unknown, leave: () => void) => leave(), []],
  ['another session', () => { Orvia.services.appStorage.set('auth_token', 'of the next') }, []],
  ['the question that is open', () => {}, ['old']],
])('an answer to %s', async (_, meanwhile, outcome) => {
  Orvia.services.appStorage.set('auth_token', 't')
  const shown: string[] = []
  const screen = effectScope()
  const newest = screen.run(latest)!
  const ask = (text: Promise<string>) => newest(text).then((answer) => { shown.push(answer) })
  const first = question()
  void ask(first.promise)
  meanwhile(ask, () => screen.stop())
  first.answer('old')
  await soon()
  expect(shown).toEqual(outcome)
})

test('a list goes on to its end, asks again for a page that failed, and begins anew for another question', async () => {
  const refused = (status: number) => new ApiError(status, { status, data: {}, config: { url: '', method: 'GET', params: {} } })
  const pages: (number[] | ApiError)[] = [[1, 2], refused(500), [3], refused(404)]
  const ask = vi.fn(async (_page: number) => {
    const page = pages.shift()!
    if (page instanceof ApiError) throw page
    return { results: page, next: 'next' }
  })
  const list = endlessList(ask)
  for (let scrolled = 0; scrolled < 5; scrolled++) {
    await soon()
    await list.more()
  }
  expect(ask.mock.calls.flat()).toEqual([1, 2, 2, 3])
  expect(list).toMatchObject({ rows: [1, 2, 3], isComplete: true, error: undefined })

  pages.push(refused(500), [7])
  await list.restart()
  expect(list.rows).toEqual([])
  expect(list.error).toBeInstanceOf(ApiError)
  await list.more()
  expect(list.rows).toEqual([7])
})
