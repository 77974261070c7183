/** Changes `date` itself. Anything but a Date stays as it is. */
export function resetTimeToEndHours<T>(date: T): T {
  if (date instanceof Date) date.setHours(23, 59, 59, 999)
  return date
}
