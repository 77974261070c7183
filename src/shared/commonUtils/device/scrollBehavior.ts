/** How the page moves to a place: at once for members who ask for less movement. */
export const scrollBehavior = (): ScrollBehavior => matchMedia('(prefers-reduced-motion: reduce)').matches ? 'instant' : 'smooth'
