/*
 * Checks how `overNewest` puts a form's changes over the newest record, and what it remembers
 * between tries. The table covers single merges, the last test a series of tries that share one
 * `before` list.
 */
import { expect, test } from 'vitest'
import { overNewest } from './overNewest'

interface Body { name?: string, day?: string, time?: string, alert?: object | null, rows?: { id: number, kind?: string }[] }
const rows = (...ids: (number | [number, string])[]) => ids.map((id) => Array.isArray(id) ? { id: id[0], kind: id[1] } : { id })

// After the title come the form as it opened, the form now, the newest record and what is to be
// sent. In the case of single rows, 1 was taken out here, 3 added here and 4 added elsewhere. Ids
// of the newest record come first, which gives 2, 4, 3.
test.each<[string, Body, Body, Body, Body]>([
  ['what was changed elsewhere stays, what was changed here counts',
    { name: 'Ada', day: 'Monday' }, { name: 'Eve', day: 'Monday' }, { name: 'Ada', day: 'Friday' }, { name: 'Eve', day: 'Friday' }],
  ['both have changed it: the last one counts', { name: 'Ada' }, { name: 'Eve' }, { name: 'Ann' }, { name: 'Eve' }],
  ['what was emptied here is empty', { name: 'Ada' }, { name: undefined }, { name: 'Ann' }, {}],
  ['what only means something together goes together',
    { day: 'Monday', time: '8:00' }, { day: 'Monday', time: '9:00' }, { day: 'Friday', time: '10:00' }, { day: 'Monday', time: '9:00' }],
  ['parts of a part are compared, too',
    { alert: { time: '8:00', note: '' } }, { alert: { time: '8:00', note: 'With milk' } }, { alert: { time: '9:00', note: '' } },
    { alert: { time: '9:00', note: 'With milk' } }],
  ['a date is one value', { alert: new Date(1) }, { alert: new Date(1) }, { alert: new Date(2) }, { alert: new Date(2) }],
  ['a part that is gone stays away', { alert: { time: '8:00' } }, { name: 'Eve', alert: { time: '8:00' } }, { alert: null }, { name: 'Eve', alert: null }],
  ['rows are added and taken out one by one', { rows: rows(1, 2) }, { rows: rows(2, 3) }, { rows: rows(1, 2, 4) }, { rows: rows(2, 4, 3) }],
  ['all rows of one id are one thing', { rows: rows([1, 'a']) }, { rows: rows([1, 'a'], [1, 'b']) }, { rows: rows([1, 'c'], 2) },
    { rows: rows([1, 'a'], [1, 'b'], 2) }],
])('%s', async (_, before, now, newest, sent) => {
  // `toEqual` ignores fields that are undefined, so `{}` matches a `name` that was emptied.
  expect(await overNewest([before], now, async () => newest, [['day', 'time']])).toEqual(sent)
})

test('what a lost try may have saved can be set back; a look that fails is no try', async () => {
  const before: Body[] = [{ name: 'Ada' }]
  const lost = overNewest(before, { name: 'Ben' }, () => Promise.reject(new Error('lost')))
  await expect(lost).rejects.toMatchObject({ isUnsent: true })
  // The failed look has left `before` alone. With 'Ben' in it, 'Ada' would count as a change and
  // overwrite 'Eve'.
  expect(await overNewest(before, { name: 'Ada' }, async () => ({ name: 'Eve' }))).toEqual({ name: 'Eve' })
  await overNewest(before, { name: 'Ben' }, async () => ({ name: 'Eve' }))
  // `before` holds 'Ben' by now, so going back to 'Ada' is a change and wins.
  expect(await overNewest(before, { name: 'Ada' }, async () => ({ name: 'Ben' }))).toEqual({ name: 'Ada' })
})
