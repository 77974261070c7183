/** Changes `date` itself. Anything but a Date stays as it is. */
export function resetTimeToZeroHours<T>(date: T): T {
  if (date instanceof Date) date.setHours(0, 0, 0, 0)
  return date
}
