/** Throws if an answer is no list, so that callers treat it as a failed call. */
export function listOf<T>(answer: T[]): T[] {
  if (Array.isArray(answer)) return answer
  throw new TypeError('The answer is not a list.')
}
