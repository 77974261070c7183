/** Whether it was "Please refresh" in a text. The screen then answers it, and the page isn't opened anew. */
export function catchRefresh(event: MouseEvent): boolean {
  const isRefresh = !!(event.target as Element).closest('a[data-action="reload"]')
  if (isRefresh) {
    event.preventDefault()
    event.stopPropagation()
  }
  return isRefresh
}
