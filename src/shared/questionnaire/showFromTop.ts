import { nextTick } from 'vue'

/** The next page of a form begins at its top, for eyes and for readers. */
export async function showFromTop(page: HTMLElement | null) {
  await nextTick()
  // Focus alone doesn't move a page that already fills the view.
  page?.focus({ preventScroll: true })
  page?.scrollIntoView()
}
