import { leavePage } from '../askToLeave'

/** Browsers' messages for a file that couldn't be loaded. Not all of them name it. */
const LOST = /dynamically imported module|importing a module|JavaScript MIME type|preload CSS/i
const GONE = 404

export const isLostFile = (error: unknown) => LOST.test((error as Error | undefined)?.message ?? '')

/**
 * Whether a reload helps when a file of the app couldn't be loaded: if the file is
 * there and the browser only remembers the failure, or if an update has removed it.
 */
export async function needsNewPage(error: unknown): Promise<boolean> {
  if (!isLostFile(error)) return false
  const file = /https?:\S+/.exec((error as Error).message)?.[0] ?? location.href
  return fetch(file, { cache: 'no-store' }).then(({ ok, status }) => ok || status === GONE, () => false)
}

export const loadPageAnew = (prepare?: () => void) => leavePage(() => {
  prepare?.()
  location.reload()
}, true)
