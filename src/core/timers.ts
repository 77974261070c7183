import { getCurrentScope, onScopeDispose, ref } from 'vue'

function endingWithScreen(stop: () => void) {
  if (getCurrentScope()) onScopeDispose(stop)
  return stop
}

/** Runs once after `ms`. If called while a screen is set up, it is cancelled when that closes. */
export function after(ms: number, run: () => void) {
  const timer = setTimeout(run, ms)
  return endingWithScreen(() => clearTimeout(timer))
}

/** Runs every `ms` until stopped. If called while a screen is set up, it ends with that. */
export function every(ms: number, run: () => void) {
  const timer = setInterval(run, ms)
  return endingWithScreen(() => clearInterval(timer))
}

/** The answer if it comes within `ms`, or else undefined: some promises never settle. */
export const within = <Answer>(ms: number, answer?: Promise<Answer>): Promise<Answer | undefined> =>
  Promise.race([answer, new Promise<undefined>((giveUp) => { setTimeout(giveUp, ms) })])

/** A signal that aborts a request after `ms`, unless `stop` is called before. Safari 15 has no `AbortSignal.timeout`. */
export function endAfter(ms: number) {
  const end = new AbortController()
  const timer = setTimeout(() => end.abort(), ms)
  return { signal: end.signal, stop: () => clearTimeout(timer) }
}

const PRECISION = 5_000
/** The current time, updated every five seconds and at each full minute while the screen is open. */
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
