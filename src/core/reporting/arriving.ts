import { router } from '../router'

/**
 * The package of an outside service. It is fetched when somebody first uses it; whatever is asked of it before it has
 * arrived follows in order. Its failures stay its own.
 */
export function arriving<Library>(load: () => Promise<Library>) {
  let library: Promise<Library> | undefined
  return (use: (library: Library) => void) => {
    library ??= load()
    library.then(use, () => { library = undefined }).catch(() => {})
  }
}

/** What watches the app must not hold up its first screen. */
export function afterFirstScreen(run: () => void) {
  if (router.globals.current.name) run()
  else router.transitionService.onSuccess({}, () => { setTimeout(run) }, { invokeLimit: 1 })
}
