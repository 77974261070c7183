import { router } from '../router'

/** Loads an outside service's package at its first use. Calls made meanwhile run in order once it has arrived. Failures are ignored. */
export function arriving<Library>(load: () => Promise<Library>) {
  let library: Promise<Library> | undefined
  return (use: (library: Library) => void) => {
    library ??= load()
    library.then(use, () => { library = undefined }).catch(() => {})
  }
}

/** Runs after the first screen, so that monitoring doesn't delay that. */
export function afterFirstScreen(run: () => void) {
  if (router.globals.current.name) run()
  else router.transitionService.onSuccess({}, () => { setTimeout(run) }, { invokeLimit: 1 })
}
