/** Sets the date itself to the end of its day; what is no date stays. */
export function resetTimeToEndHours<T>(date: T): T {
  if (date instanceof Date) date.setHours(23, 59, 59, 999)
  return date
}
