import { leavePage } from '../askToLeave'

/** Browsers word it differently, and not all of them name the file. */
const LOST = /dynamically imported module|importing a module/i
const GONE = 404

/**
 * Some browsers remember that a file of the app didn't arrive, and never ask for it again. Whether that is why it is missing
 * for the second time, or an update has taken it away: both end when the page is loaded anew.
 */
export async function needsNewPage(error: unknown): Promise<boolean> {
  const message = (error as Error | undefined)?.message ?? ''
  if (!LOST.test(message)) return false
  const file = /https?:\S+/.exec(message)?.[0] ?? location.href
  return fetch(file, { cache: 'no-store' }).then(({ ok, status }) => ok || status === GONE, () => false)
}

export const loadPageAnew = () => leavePage(() => location.reload())
