import { watch } from 'vue'
import type {} from 'embla-carousel-autoplay'
import type { EmblaCarouselVueType } from 'embla-carousel-vue'
import { Orvia } from '@/core/orvia'

type Carousel = EmblaCarouselVueType[1]

/** Reports what members do with a carousel. The names of the events begin with the prefix. */
export function mixpanelCarouselEvents(carousel: Carousel, prefix: string) {
  watch(carousel, (slides) => { if (slides) trackSlides(slides, prefix) }, { immediate: true })
}

function trackSlides(slides: NonNullable<Carousel['value']>, prefix: string) {
  const report = (event: string, index: number) => Orvia.services.mixPanelService.trackEvent(`${prefix} - ${event}`, {
    title: slides.slideNodes()[index]?.querySelector('.photo-carousel__title')?.textContent,
    currentSlide: index + 1,
    autoplaySpeed: slides.plugins().autoplay?.options.delay ?? 0,
  })
  // A change belongs to the slide that was left.
  const reportChange = () => report('Changed Slide', slides.previousScrollSnap())

  let isSwiping = false
  slides.on('pointerDown', () => { isSwiping = true })
  slides.on('select', () => { if (isSwiping) reportChange() })
  slides.on('pointerUp', () => { isSwiping = false })

  const whole = slides.rootNode().closest('.photo-carousel') ?? slides.rootNode()
  whole.addEventListener('click', ({ target }) => {
    if ((target as Element).closest('[aria-label]')) reportChange()
    else report('Clicked Slide', slides.selectedScrollSnap())
  })
}
