import { nextTick } from 'vue'

/** Changes what stands above or below, while the part that members are reading stays where it is. */
export async function keepPlace(parts: string, change: () => void) {
  const read = [...document.querySelectorAll(parts)].find((part) => part.getBoundingClientRect().bottom > 0)
  const before = read?.getBoundingClientRect().top ?? 0
  change()
  await nextTick()
  if (read?.isConnected) scrollBy({ top: read.getBoundingClientRect().top - before, behavior: 'instant' })
}
