/** What the platform leaves empty counts as missing. */
export const withoutNulls = <Reply>(reply: Reply) =>
  JSON.parse(JSON.stringify(reply), (_, value: unknown) => value ?? undefined) as Reply
