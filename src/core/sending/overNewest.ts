import type { ApiError } from '../rest/client'

/** For a request made right before a change. If it fails, `isUnsent` says that the change hasn't gone out. */
export const lookFirst = <Answer>(look: () => Promise<Answer>): Promise<Answer> =>
  look().catch((error: ApiError) => { throw Object.assign(error, { isUnsent: true }) })

/** The status of a change that isn't sent, as a record that it rests on has changed meanwhile. `news` says how. */
export const OUTDATED = -2
export const outdated = (news: string) => Object.assign(new Error(news), { status: OUTDATED, isUnsent: true })

type Fields = Record<string, unknown>
/** A Date is one value, not a record of fields. */
const isFields = (value: unknown): value is Fields => !!value && Object.getPrototypeOf(value) === Object.prototype
type Row = { id: unknown }
const isRows = (value: unknown): value is Row[] => Array.isArray(value) && value.every((row) => isFields(row) && 'id' in row)

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)
const choose = (before: unknown[], now: unknown, newest: unknown) => before.every((one) => isSame(one, now)) ? newest : now

function merge(before: unknown[], now: unknown, newest: unknown, together: string[][]): unknown {
  const all = [newest, now, ...before]
  if (isRows(newest) && all.every((one) => one === undefined || isRows(one))) {
    const ids = new Set(all.flatMap((rows = []) => (rows as Row[]).map(({ id }) => String(id))))
    return [...ids].flatMap((wanted) => {
      const [newestRows, rowsNow, ...rowsBefore] = all.map((rows = []) => (rows as Row[]).filter(({ id }) => String(id) === wanted))
      return choose(rowsBefore, rowsNow, newestRows)
    })
  }
  if (!isFields(now) || !isFields(newest)) return choose(before, now, newest)
  const fieldsBefore = before.map((one) => isFields(one) ? one : {})
  const isChanged = (name: string) => fieldsBefore.some((one) => !isSame(one[name], now[name]))
  const names = new Set([newest, now].flatMap(Object.keys))
  return Object.fromEntries([...names].map((name) => {
    const group = together.find((one) => one.includes(name))
    return [name, group ? (group.some(isChanged) ? now : newest)[name]
      : merge(fieldsBefore.map((one) => one[name]), now[name], newest[name], together)]
  }))
}

/**
 * For forms that send a whole record: puts the member's changes over the platform's newest record, so that
 * what was saved elsewhere meanwhile stays. All records have the form's shape. `before` holds the form as
 * it opened, and each version sent since. Any of these may be saved by now, so setting a field back is a
 * change, too. If one field of a group in `together` was changed, the whole group comes from the form.
 */
export async function overNewest<Body extends object | undefined>(
  before: Body[], now: Body, look: () => Promise<Body>, together: string[][] = [],
): Promise<Body> {
  const newest = await lookFirst(look)
  const body = merge(before, now, newest, together) as Body
  before.push(now)
  return body
}
