const snake = (key: string) =>
  key.match(/[A-Z]+(?![a-z])|[A-Z]?[a-z]+|\d+/g)?.map((word) => word.toLowerCase()).join('_') ?? key

/** Records for endpoints that expect snake case; an unset value is sent as null. */
export function toSnakeCase(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(toSnakeCase)
  if (Object.prototype.toString.call(value) !== '[object Object]') return value
  return Object.fromEntries(Object.entries(value as object).map(([key, one]) => [snake(key), toSnakeCase(one) ?? null]))
}
