/*
 * Tries out drafts that share the key "quiz", as when the same form is opened more than once. Each
 * `open()` gives its draft an effect scope of its own, like a separate visit to the page. Session
 * storage is cleared before each test, so that none starts with the draft of another.
 * `flushPromises` lets Vue's watchers run before the results are read.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import '@/services'
import { mayLeave } from '../askToLeave'
import { Orvia } from '../orvia'
import { ApiError } from '../rest/client'
import { sending } from '../sending/sending'
import { draftOf } from './draft'

beforeEach(() => sessionStorage.clear())

test.each([
  ['arrives: it stands in no form again', undefined, 1],
  ['is refused: it can be sent again', new ApiError(400, { status: 400, data: {}, config: { url: '', method: 'POST', params: {} } }), 0],
])('whoever comes back to a draft while it is sent, and it %s', async (_, refusal, times) => {
  const open = () => effectScope().run(() => draftOf<{ pain: number }>('quiz'))!
  const first = open()
  first.set({ pain: 3 })
  // Filled in when the request starts, so the test can open the second form while the first is
  // still sending and settle the request afterwards.
  let answer = () => {}
  const sent = sending(() => 'Not sent.').send(() => new Promise<void>((arrive, refuse) => {
    answer = () => refusal ? refuse(refusal) : arrive()
  }).then(first.forget))
  const second = open()
  const answers = ref({ pain: 3 })
  second.keep(() => answers.value)
  const taken = vi.fn(() => { answers.value = { pain: 0 } })
  second.whenTaken(taken)
  answer()
  await sent
  await flushPromises()
  expect(taken).toHaveBeenCalledTimes(times)
  expect(second.get()).toEqual(refusal && { pain: 3 })
})

test('what has been begun outlives earlier ticks in another order or as texts, but no other ones', () => {
  const open = () => effectScope().run(() => draftOf<{ pain: number }>('quiz'))!
  const first = open()
  first.startFrom([['sleep', [3, 1]], 'none'])
  first.set({ pain: 3 })
  // The same ticks as [3, 1], only sorted and as texts, so the draft stays. [1, 2] below is a
  // different choice and ends it.
  open().startFrom([['sleep', ['1', '3']], 'none'])
  expect(first.get()).toEqual({ pain: 3 })
  open().startFrom([['sleep', [1, 2]], 'none'])
  expect(first.get()).toBeUndefined()
})

test('answers that come from another device are none that somebody has begun here', async () => {
  const draft = effectScope().run(() => draftOf<{ pain: number }>('quiz'))!
  const answers = ref({ pain: 3 })
  draft.startFrom(answers.value)
  draft.keep(() => answers.value)
  // The new starting point comes before the form takes it over. The change to 5 then equals the
  // start and makes no draft, while the later 6 differs and does.
  draft.startFrom({ pain: 5 })
  answers.value = { pain: 5 }
  await flushPromises()
  expect(draft.get()).toBeUndefined()
  draft.keep(() => answers.value)
  answers.value = { pain: 6 }
  await flushPromises()
  expect(draft.get()).toEqual({ pain: 6 })
})

test.each([
  ['nothing: nobody is asked, though their place is kept', 0, false], ['something: they are asked', 3, true],
])('whoever looks elsewhere and comes back before the session ends has answered %s', async (_, pain, isAsked) => {
  // The dialog's result rejects, as if the member chose to stay. So `mayLeave` gives false where
  // they are asked.
  vi.spyOn(Orvia.services.commonUtils, 'openNavigationModal').mockImplementation(() => ({ result: Promise.reject(new Error()) }) as never)
  const form = ref({ pain: 0, step: 1 })
  const open = () => {
    const page = effectScope()
    const draft = page.run(() => draftOf<typeof form.value>('quiz'))!
    form.value = draft.get() ?? form.value
    // The second function names what counts as an answer. `step` is saved with the draft, but a
    // changed `step` alone, with `pain` still 0, leads to no question.
    draft.keep(() => form.value, () => form.value.pain)
    return { draft, page }
  }
  const first = open()
  form.value.pain = pain
  await flushPromises()
  first.draft.set(form.value)
  first.page.stop()
  const { draft, page } = open()
  form.value.step = 2
  await flushPromises()
  expect([draft.get(), await mayLeave(undefined, true)]).toEqual([{ pain, step: 2 }, !isAsked])
  page.stop()
})
