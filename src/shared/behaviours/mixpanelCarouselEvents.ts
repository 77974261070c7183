import { watch } from 'vue'
import type { EmblaCarouselVueType } from 'embla-carousel-vue'
import { Orvia } from '@/core/orvia'

type Carousel = EmblaCarouselVueType[1]

/** Reports what members do with a carousel. The names of the events begin with the prefix. */
export function mixpanelCarouselEvents(carousel: Carousel, prefix: string, autoplaySpeed: number) {
  watch(carousel, (slides) => { if (slides) trackSlides(slides, prefix, autoplaySpeed) }, { immediate: true })
}

function trackSlides(slides: NonNullable<Carousel['value']>, prefix: string, autoplaySpeed: number) {
  const report = (event: string, index: number) => Orvia.services.mixPanelService.trackEvent(`${prefix} - ${event}`, {
    title: slides.slideNodes()[index]?.querySelector('.photo-carousel__title')?.textContent,
    currentSlide: index + 1, autoplaySpeed,
  })
  // A change belongs to the slide that was left.
  const reportChange = () => report('Changed Slide', slides.previousScrollSnap())

  let isSwiping = false
  slides.on('pointerDown', () => { isSwiping = true })
  slides.on('select', () => { if (isSwiping) reportChange() })
  slides.on('pointerUp', () => { isSwiping = false })

  const whole = slides.rootNode().closest('.photo-carousel') ?? slides.rootNode()
  whole.addEventListener('click', ({ target }) => {
    const isOn = (part: string) => (target as Element).closest(`.photo-carousel__${part}`)
    if (isOn('dots')) reportChange()
    else if (isOn('slide')) report('Clicked Slide', slides.selectedScrollSnap())
  })
}
