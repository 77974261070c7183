import type { ApiError } from '../rest/client'

/** For what is asked right before a change. When this fails, the change hasn't gone out. */
export const lookFirst = <Answer>(look: () => Promise<Answer>): Promise<Answer> =>
  look().catch((error: ApiError) => { throw Object.assign(error, { isUnsent: true }) })

/** No status of the platform's: what a change rests on is no longer so, as `news` says, and it hasn't gone out. */
export const OUTDATED = -2
export const outdated = (news: string) => Object.assign(new Error(news), { status: OUTDATED, isUnsent: true })

type Fields = Record<string, unknown>
/** A date is one value. */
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
 * For forms that send a whole record: what the platform has by now, with what was changed here over it, so that nothing
 * goes back that somebody has saved meanwhile. All of them in the form's own shape.
 *
 * `before` is how the form has opened. Each try joins it, for it may have been saved: whoever then sets something back still
 * changes it. Fields that only mean something together go together.
 */
export async function overNewest<Body extends object | undefined>(
  before: Body[], now: Body, look: () => Promise<Body>, together: string[][] = [],
): Promise<Body> {
  const newest = await lookFirst(look)
  const body = merge(before, now, newest, together) as Body
  before.push(now)
  return body
}
