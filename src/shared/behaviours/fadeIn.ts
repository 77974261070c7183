import type { ObjectDirective } from 'vue'

const HIDDEN = 'opacity-zero'

/** A picture fades in once it has arrived. One that is broken shows its text. */
export const fadeIn: ObjectDirective<HTMLImageElement> = {
  created(picture) {
    const show = () => picture.classList.remove(HIDDEN)
    picture.addEventListener('load', show)
    picture.addEventListener('error', show)
  },
  beforeMount: (picture) => picture.classList.add(HIDDEN),
  // A picture that was at hand may not report again.
  mounted: (picture) => { if (picture.complete) picture.classList.remove(HIDDEN) },
}
