/** "13:05" as "1:05 p.m.", for opening hours. Midnight may be "24:00", too. */
export function convertTimeToNonMilitaryFormat(time: string): string {
  const [hours, minutes = '00'] = time.split(':')
  const hour = Number(hours)
  return `${hour > 12 ? hour - 12 : hour}:${minutes} ${hour % 24 < 12 ? 'a.m.' : 'p.m.'}`
}
