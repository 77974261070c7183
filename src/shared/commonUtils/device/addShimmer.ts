import { after } from '@/core/timers'

/**
 * Shows a placeholder until the picture has arrived. Both are found by their ids once the screen is drawn.
 * Views from outside packages hand their scope over, which nothing needs.
 */
export function addShimmer(_scope: unknown, imageId: string, shimmerId: string) {
  after(0, () => {
    const image = document.getElementById(imageId) as HTMLImageElement | null
    const shimmer = document.getElementById(shimmerId)
    if (!image || !shimmer) return
    const show = (arrived: boolean) => {
      for (const [element, hides] of [[image, !arrived], [shimmer, arrived]] as const) {
        element.hidden = hides
        // Their templates may hide the picture by this class to begin with.
        element.classList.toggle('d-none', hides)
      }
    }
    // A hidden picture that waits for its turn would never load.
    image.loading = 'eager'
    show(image.complete && image.naturalWidth > 0)
    image.addEventListener('load', () => show(true), { once: true })
  })
}
