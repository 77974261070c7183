import { recordsOf } from '@/core/rest/recordsOf'

/** What the platform leaves empty counts as missing. */
export const withoutNulls = <Reply>(reply: Reply) =>
  JSON.parse(JSON.stringify(reply), (_, value: unknown) => Array.isArray(value) ? recordsOf(value) : value ?? undefined) as Reply
