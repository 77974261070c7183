import { getCurrentScope, onScopeDispose, ref } from 'vue'

function endingWithScreen(stop: () => void) {
  if (getCurrentScope()) onScopeDispose(stop)
  return stop
}

/** Runs once after `ms`, unless stopped or the screen that is being set up goes away first. */
export function after(ms: number, run: () => void) {
  const timer = setTimeout(run, ms)
  return endingWithScreen(() => clearTimeout(timer))
}

/** Runs every `ms` until stopped or the screen that is being set up goes away. */
export function every(ms: number, run: () => void) {
  const timer = setInterval(run, ms)
  return endingWithScreen(() => clearInterval(timer))
}

/** An answer that comes within `ms`, else nothing: some never do. */
export const within = <Answer>(ms: number, answer?: Promise<Answer>): Promise<Answer | undefined> =>
  Promise.race([answer, new Promise<undefined>((giveUp) => { setTimeout(giveUp, ms) })])

/** Gives a request up after `ms`, unless that is stopped before. Safari 15 has no `AbortSignal.timeout`. */
export function endAfter(ms: number) {
  const end = new AbortController()
  const timer = setTimeout(() => end.abort(), ms)
  return { signal: end.signal, stop: () => clearTimeout(timer) }
}

const PRECISION = 5_000
/** The present, which moves on while the screen is open. What begins or ends with a minute does so at once. */
export function clock() {
  const now = ref(Date.now())
  let timer: ReturnType<typeof setTimeout>
  function wait() {
    timer = setTimeout(() => {
      now.value = Date.now()
      wait()
    }, PRECISION - Date.now() % PRECISION)
  }
  wait()
  endingWithScreen(() => clearTimeout(timer))
  return now
}
