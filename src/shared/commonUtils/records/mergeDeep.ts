type Values = Record<string, unknown>

const isRecord = (value: unknown): value is Values => Object.prototype.toString.call(value) === '[object Object]'
// Records also come out of the address, so these names must not reach an object's own machinery.
const UNSAFE = new Set(['__proto__', 'constructor', 'prototype'])

/** Lays `extra` over `base`, record by record; absent values leave what was there. */
export function mergeDeep(base: Values, extra: Values = {}): Values {
  const merged = { ...base }
  for (const [key, value] of Object.entries(extra)) {
    if (value === undefined || UNSAFE.has(key)) continue
    const old = merged[key]
    merged[key] = isRecord(value) && isRecord(old) ? mergeDeep(old, value) : value
  }
  return merged
}
