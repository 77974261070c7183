import { latestTarget } from '../guard/wantedPage'
import { router } from '../router'

const pages: (string | undefined)[] = []
// Some questions never end: once their page has closed, nobody waits for the answer.
router.transitionService.onExit({}, () => { pages.length = 0 })

/** For what a page shows already: when it can't be read once more, the page says so itself and no error page takes its place. */
export async function askAgain<T>(ask: () => T): Promise<Awaited<T>> {
  const page = latestTarget
  pages.push(page)
  try {
    return await ask()
  } finally {
    const place = pages.indexOf(page)
    if (place >= 0) pages.splice(place, 1)
  }
}

/** Whether the page that is open, or on its way, is asking again. */
export const isAskingAgain = () => pages.includes(latestTarget)
