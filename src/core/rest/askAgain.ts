import { latestTarget } from '../guard/wantedPage'

const pages: (string | undefined)[] = []

/** For what a page shows already: when it can't be read once more, the page says so itself and no error page takes its place. */
export async function askAgain<T>(ask: () => T): Promise<Awaited<T>> {
  const page = latestTarget
  pages.push(page)
  try {
    return await ask()
  } finally {
    pages.splice(pages.indexOf(page), 1)
  }
}

/** Whether the page that is open, or on its way, is asking again. */
export const isAskingAgain = () => pages.includes(latestTarget)
