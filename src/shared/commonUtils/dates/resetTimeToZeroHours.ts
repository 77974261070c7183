/** Sets the date itself to the start of its day; what is no date stays. */
export function resetTimeToZeroHours<T>(date: T): T {
  if (date instanceof Date) date.setHours(0, 0, 0, 0)
  return date
}
