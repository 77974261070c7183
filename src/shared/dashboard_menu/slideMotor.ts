/*
 * Attaches an Embla carousel to a frame element that the parent passes in, hands the parent the
 * slides once they exist, and turns them on a timer. Each new selection, by timer or by hand,
 * starts the next wait.
 */
import emblaCarouselVue from 'embla-carousel-vue'
import type { EmblaCarouselVueType } from 'embla-carousel-vue'
import { defineComponent, onScopeDispose, watch } from 'vue'
import type { PropType } from 'vue'
import { mixpanelCarouselEvents } from '../behaviours/mixpanelCarouselEvents'

export type Slides = NonNullable<EmblaCarouselVueType[1]['value']>

/** Moves the slides; draws nothing itself. */
export default defineComponent({
  props: {
    frame: { type: Object as PropType<HTMLElement>, required: true },
    interval: { type: Number, required: true },
    isHeld: { type: Function as PropType<() => boolean>, required: true },
  },
  emits: { ready: (_slides: Slides) => true },
  // The props are read once here, so later changes to them have no effect.
  setup({ frame, interval, isHeld }, { emit }) {
    const [root, motor] = emblaCarouselVue({ duration: 20 })
    root.value = frame
    mixpanelCarouselEvents(motor, 'Dashboard - Hero Carousel', interval)

    let timer: ReturnType<typeof setTimeout>
    // Without this, a pending turn could still fire after the component is gone.
    onScopeDispose(() => clearTimeout(timer))
    function turnBy(slides: Slides) {
      const wait = () => {
        // Dropping the old timer gives a slide chosen by hand its full interval.
        clearTimeout(timer)
        timer = setTimeout(() => {
          if (isHeld()) wait()
          else if (slides.canScrollNext()) slides.scrollNext()
          else slides.scrollTo(0)
        }, interval)
      }
      slides.on('select', wait)
      wait()
    }
    watch(motor, (slides) => {
      if (!slides) return
      emit('ready', slides)
      // An interval of 0 leaves all turning to the user.
      if (interval) turnBy(slides)
    })
    return () => null
  },
})
