/** Whether the click was on "Please refresh" in a text. The screen then retries itself, and the page doesn't reload. */
export function catchRefresh(event: MouseEvent): boolean {
  const isRefresh = !!(event.target as Element).closest('a[data-action="reload"]')
  if (isRefresh) {
    event.preventDefault()
    event.stopPropagation()
  }
  return isRefresh
}
