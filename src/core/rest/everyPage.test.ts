import { expect, test, vi } from 'vitest'
import { ApiError } from './client'
import { everyPage } from './everyPage'

const refused = (status: number) => new ApiError(status, { data: {}, config: {} } as never)

test.each([
  ['is empty', async () => ({ results: null, next: true })],
  ['is the last one again', async () => ({ results: [{ id: 2 }], next: true })],
  ['isn’t there', () => Promise.reject(refused(404))],
])('a list ends where its platform says that another page follows, and that one %s', async (_, behind) => {
  const ask = vi.fn(async (page: number) => page > 2 ? behind() : { results: [{ id: page }], next: true })
  expect(await everyPage<unknown>(ask)).toEqual([{ id: 1 }, { id: 2 }])
  expect(ask).toHaveBeenCalledTimes(3)
})

test('part of a list isn’t told to be all of it', async () => {
  await expect(everyPage(async (page) => page > 1 ? Promise.reject(refused(500)) : { results: [{}], next: true })).rejects.toThrow()
})
