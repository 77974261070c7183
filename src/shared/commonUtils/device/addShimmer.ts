import { after } from '@/core/timers'

/** Shows a placeholder until the picture has loaded. Views from outside packages pass `_scope`, which is unused. */
export function addShimmer(_scope: unknown, imageId: string, shimmerId: string) {
  after(0, () => {
    const image = document.getElementById(imageId) as HTMLImageElement | null
    const shimmer = document.getElementById(shimmerId)
    if (!image || !shimmer) return
    const show = (arrived: boolean) => {
      for (const [element, hides] of [[image, !arrived], [shimmer, arrived]] as const) {
        element.hidden = hides
        // The template may hide the picture by this class at first.
        element.classList.toggle('d-none', hides)
      }
    }
    // A lazy picture would never load while hidden.
    image.loading = 'eager'
    show(image.complete && image.naturalWidth > 0)
    image.addEventListener('load', () => show(true), { once: true })
  })
}
