/** For callers that go through an answer at once: one that is no list counts as a failed call. */
export function listOf<T>(answer: T[]): T[] {
  if (Array.isArray(answer)) return answer
  throw new TypeError('The answer is not a list.')
}
