/*
 * Checks that late or failed answers leave a screen in order, with promises and pages that the
 * tests hand out themselves. The first test drives `latest` through what may happen between a
 * question and its answer. The others scroll an `endlessList` in one or both directions and
 * compare its rows and flags. A list loads its first page on its own, so the tests wait for that
 * before they ask for more.
 */
import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { endlessList } from './loading/endlessList'
import { latest } from './latest'
import { Orvia } from './orvia'
import { ApiError } from './rest/client'
import './storage/appStorage'

const refused = (status: number) => new ApiError(status, { status, data: {}, config: { url: '', method: 'GET', params: {} } })
const soon = () => new Promise((done) => setTimeout(done))
/**
 * A request whose answer comes when the test says so, which leaves time to do something in
 * between.
 */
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
  // Set anew each time, because one of the cases changes it.
  Orvia.services.appStorage.set('auth_token', 't')
  const shown: string[] = []
  const screen = effectScope()
  // `latest` must be called within the scope, so that stopping the scope counts as leaving the
  // screen.
  const newest = screen.run(latest)!
  // Nothing catches a rejection here: an outdated answer has to stay silent, not fail.
  const ask = (text: Promise<string>) => newest(text).then((answer) => { shown.push(answer) })
  const first = question()
  void ask(first.promise)
  meanwhile(ask, () => screen.stop())
  first.answer('old')
  await soon()
  expect(shown).toEqual(outcome)
})

test('a list goes on to its end, asks again for a page that failed, and begins anew for another question', async () => {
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
  // Page 2 is asked for twice because its first answer was a 500. The 404 for page 3 counts as the
  // end, not as an error, so the last two rounds ask for nothing.
  expect(ask.mock.calls.flat()).toEqual([1, 2, 2, 3])
  expect(list).toMatchObject({ rows: [1, 2, 3], isComplete: true, error: undefined })

  pages.push(refused(500), [7])
  await list.restart()
  expect(list.rows).toEqual([])
  // The failed restart leaves the list empty with its error, and the next `more` repeats that
  // page.
  expect(list.error).toBeInstanceOf(ApiError)
  await list.more()
  expect(list.rows).toEqual([7])
})

test('a list that begins in the middle goes on in both directions, and holds no more than it may', async () => {
  const LAST = 5
  const ask = vi.fn(async (page: number) => {
    if (page > LAST) throw refused(404)
    return { results: [page], next: page < LAST }
  })
  const list = endlessList(ask, { firstPage: 3, mostPages: 2 })
  const rows: number[][] = []
  for (const load of [list.earlier, list.more, list.earlier, list.earlier, list.more, list.more, list.more, list.more]) {
    await soon()
    await load()
    rows.push([...list.rows])
  }
  // With room for two pages, each new one pushes out the page at the other end: [2, 3] and page 4
  // give [3, 4]. The last call changes nothing, as page 5 said that none follows.
  expect(rows).toEqual([[2, 3], [3, 4], [2, 3], [1, 2], [2, 3], [3, 4], [4, 5], [4, 5]])
  expect(list).toMatchObject({ firstPage: 4, isComplete: true })

  const beyond = endlessList(ask, { firstPage: 9 })
  await soon()
  // Page 9 doesn't exist, so the list falls back to page 1.
  expect(beyond).toMatchObject({ rows: [1], isAtStart: true })
})

test('a list that is open above goes on there until its earliest page, and begins anew in the middle', async () => {
  // Pages above the first count down: 1, 0, -1. `next` is false at both ends, so the third
  // `earlier` and the second `more` add nothing.
  const list = endlessList(async (page) => ({ results: [page], next: page !== -1 && page !== 2 }), { isOpenAbove: true })
  await soon()
  for (const load of [list.earlier, list.earlier, list.earlier, list.more, list.more]) await load()
  expect(list).toMatchObject({ rows: [-1, 0, 1, 2], isAtStart: true, isComplete: true })
  const begun = list.restart()
  // The old rows go at once, before the new answer is there.
  expect(list.rows).toEqual([])
  await begun
  expect(list).toMatchObject({ rows: [1], isAtStart: false, isComplete: false })
})
