/** A deep copy of plain data; dates become ISO texts, functions and keys that begin with "$$" are left out. */
export function cloneObject<Value>(value: Value): Value {
  const text = JSON.stringify(value, (key, one: unknown) => key.startsWith('$$') ? undefined : one)
  return text === undefined ? undefined as Value : JSON.parse(text) as Value
}
