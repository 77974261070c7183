import { router } from '../router'

/** Loads the package of an outside service at its first use. Calls made before it has arrived follow in order. Its failures are ignored. */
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
