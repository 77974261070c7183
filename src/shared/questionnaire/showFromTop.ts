import { nextTick } from 'vue'

/** The next page of a form begins at its top, for eyes and for readers. */
export async function showFromTop(page: HTMLElement | null) {
  await nextTick()
  page?.focus()
}
