/*
 * Reports slide changes made by swiping or with the dots. Changes outside a press, such as those
 * of autoplay, are not reported.
 */
import { watch } from 'vue'
import type { EmblaCarouselVueType } from 'embla-carousel-vue'
import { Orvia } from '@/core/orvia'

type Carousel = EmblaCarouselVueType[1]

/** Reports when members turn a carousel. `prefix` begins the event's name. */
export function mixpanelCarouselEvents(carousel: Carousel, prefix: string, autoplaySpeed: number) {
  // The carousel may not exist yet, so its listeners are added once it does.
  watch(carousel, (slides) => { if (slides) trackSlides(slides, prefix, autoplaySpeed) }, { immediate: true })
}

function trackSlides(slides: NonNullable<Carousel['value']>, prefix: string, autoplaySpeed: number) {
  /** Reports the slide that was left, not the new one. */
  const report = () => {
    // Snaps count from 0 and reports from 1: leaving the first slide sends `currentSlide` 1.
    const index = slides.previousScrollSnap()
    Orvia.services.mixPanelService.trackEvent(`${prefix} - Changed Slide`, {
      title: slides.slideNodes()[index]?.querySelector('.photo-carousel__title')?.textContent,
      currentSlide: index + 1, autoplaySpeed,
    })
  }

  let isSwiping = false
  slides.on('pointerDown', () => { isSwiping = true })
  slides.on('select', () => { if (isSwiping) report() })
  slides.on('pointerUp', () => { isSwiping = false })

  // The dots may lie outside Embla's root, so the click listener goes on the surrounding element
  // if there is one.
  const whole = slides.rootNode().closest('.photo-carousel') ?? slides.rootNode()
  whole.addEventListener('click', ({ target }) => { if ((target as Element).closest('.photo-carousel__dots')) report() })
}
