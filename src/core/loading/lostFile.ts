import { leavePage } from '../askToLeave'

/** Browsers word it differently, and not all of them name the file. */
const LOST = /dynamically imported module|importing a module|JavaScript MIME type|preload CSS/i
const GONE = 404

export const isLostFile = (error: unknown) => LOST.test((error as Error | undefined)?.message ?? '')

/**
 * Some browsers remember that a file of the app didn't arrive, and never ask for it again. Whether that is why it is missing
 * for the second time, or an update has taken it away: both end when the page is loaded anew.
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
