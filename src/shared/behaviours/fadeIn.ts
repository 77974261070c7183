import type { ObjectDirective } from 'vue'

const HIDDEN = 'opacity-zero'

/** Pictures fade in once loaded. A broken one shows its alt text. */
export const fadeIn: ObjectDirective<HTMLImageElement> = {
  created(picture) {
    const show = () => picture.classList.remove(HIDDEN)
    picture.addEventListener('load', show)
    picture.addEventListener('error', show)
  },
  beforeMount: (picture) => picture.classList.add(HIDDEN),
  // Cached pictures may not fire `load` again.
  mounted: (picture) => { if (picture.complete) picture.classList.remove(HIDDEN) },
}
