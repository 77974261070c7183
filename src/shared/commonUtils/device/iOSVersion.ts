/** "15.4.0", or nothing outside iOS. */
export function iOSVersion(): string | null {
  const found = /OS (\d+)(?:_(\d+))?(?:_(\d+))?/.exec(navigator.appVersion)
  // "15_4" gives 15, 4 and undefined, which becomes 0, so the result is "15.4.0".
  return found && found.slice(1).map((part) => part ?? 0).join('.')
}
