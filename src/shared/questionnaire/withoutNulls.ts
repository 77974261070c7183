import { recordsOf } from '@/core/rest/recordsOf'

/** Removes all `null`s, with which the platform marks empty fields. */
export const withoutNulls = <Reply>(reply: Reply) =>
  JSON.parse(JSON.stringify(reply), (_, value: unknown) => Array.isArray(value) ? recordsOf(value) : value ?? undefined) as Reply
