// Each function here runs inside the page, so it can't use anything from outside itself.

declare global {
  interface Window {
    /** Timers and intervals that are still running. */
    timers: Set<unknown>
    /** The sum of all layout shifts. */
    shift: number
    /** When the first button could be pressed. */
    pressable: Promise<number>
  }
}

/** Waits for the button from inside the page: calls from outside are answered up to half a second late. */
export function followButton(name: string) {
  window.pressable = new Promise((there) => {
    const look = () => {
      const button = [...document.querySelectorAll('button')].find(({ textContent }) => textContent.trim() === name)
      // Once this frame is drawn, the button reacts to a press.
      if (button?.offsetHeight) requestAnimationFrame(() => setTimeout(() => there(Date.now())))
      else requestAnimationFrame(look)
    }
    look()
  })
}

export function countTimers() {
  const { clearInterval, clearTimeout, setInterval, setTimeout } = window
  const timers = window.timers = new Set()
  const stopping = (clear: (id?: number) => void) => (id?: number) => {
    timers.delete(id)
    clear(id)
  }
  Object.assign(window, {
    setTimeout(run: (...values: unknown[]) => void, delay?: number, ...values: unknown[]) {
      const id = setTimeout(() => {
        timers.delete(id)
        run(...values)
      }, delay)
      timers.add(id)
      return id
    },
    setInterval(run: () => void, delay?: number, ...values: unknown[]) {
      const id = setInterval(run, delay, ...values)
      timers.add(id)
      return id
    },
    clearTimeout: stopping(clearTimeout),
    clearInterval: stopping(clearInterval),
  })
}

export function followShifts() {
  window.shift = 0
  new PerformanceObserver((list) => {
    for (const entry of list.getEntries() as (PerformanceEntry & { value: number, hadRecentInput: boolean })[]) {
      if (!entry.hadRecentInput) window.shift += entry.value
    }
  }).observe({ type: 'layout-shift' })
}

/** The time from the answer to the sign-in until nothing on the dashboard is still loading. */
export async function drawnDashboard() {
  const isInView = (image: HTMLImageElement) => {
    const { left, top } = image.getBoundingClientRect()
    return left < innerWidth && top < innerHeight
  }
  const isWhole = () => document.querySelector('main .action-card')
    && !document.querySelector('.dashboard-waits, .account__waits')
    && [...document.images].every((image) => image.complete || !isInView(image))
  do await new Promise(requestAnimationFrame)
  while (!isWhole())
  const answers = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
  return performance.now() - answers.find(({ name }) => name.endsWith('/login/'))!.responseEnd
}

/** For each route, the time until its screen has replaced the one before. */
export async function visit(routes: string[]) {
  const times = []
  for (const route of routes) {
    const page = document.querySelector('main')
    const start = performance.now()
    location.hash = route
    do await new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)))
    while ([null, page].includes(document.querySelector('main')))
    times.push(performance.now() - start)
  }
  return times
}

export async function draw(what: string) {
  const start = performance.now()
  document.getElementById('draw')!.click()
  do await new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)))
  while (!document.querySelector(what))
  return performance.now() - start
}

export async function scroll() {
  scrollTo(0, 0)
  await new Promise((settled) => setTimeout(settled, 500))
  const starts = [await new Promise(requestAnimationFrame)]
  for (let frame = 0; frame < 180; frame++) {
    scrollBy(0, 400)
    starts.push(await new Promise(requestAnimationFrame))
  }
  const times = starts.slice(1).map((start, frame) => start - starts[frame]!)
  return { late: times.filter((time) => time > 25).length, worst: Math.max(...times) }
}
