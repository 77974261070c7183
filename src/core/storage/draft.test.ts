import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import '@/services'
import { ApiError } from '../rest/client'
import { sending } from '../sending/sending'
import { draftOf } from './draft'

test.each([
  ['arrives: it stands in no form again', undefined, 1],
  ['is refused: it can be sent again', new ApiError(400, { status: 400, data: {}, config: { url: '', method: 'POST', params: {} } }), 0],
])('whoever comes back to a draft while it is sent, and it %s', async (_, refusal, times) => {
  const open = () => effectScope().run(() => draftOf<{ pain: number }>('quiz'))!
  const first = open()
  first.set({ pain: 3 })
  let answer = () => {}
  const sent = sending(() => 'Not sent.').send(() => new Promise<void>((arrive, refuse) => {
    answer = () => refusal ? refuse(refusal) : arrive()
  }).then(first.forget))
  const taken = vi.fn()
  open().whenTaken(taken)
  answer()
  await sent
  await flushPromises()
  expect(taken).toHaveBeenCalledTimes(times)
})
