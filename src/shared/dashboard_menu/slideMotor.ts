import Autoplay from 'embla-carousel-autoplay'
import emblaCarouselVue from 'embla-carousel-vue'
import type { EmblaCarouselVueType } from 'embla-carousel-vue'
import { defineComponent, watch } from 'vue'
import type { PropType } from 'vue'
import { mixpanelCarouselEvents } from '../behaviours/mixpanelCarouselEvents'

const prefersStillness = () => matchMedia('(prefers-reduced-motion: reduce)').matches

/** Moves the slides that stand in a frame; draws nothing itself. */
export default defineComponent({
  props: {
    frame: { type: Object as PropType<HTMLElement>, required: true },
    interval: { type: Number, required: true },
  },
  emits: { ready: (_motor: NonNullable<EmblaCarouselVueType[1]['value']>) => true },
  setup({ frame, interval }, { emit }) {
    // Whoever touches the slides, or comes to them by keyboard, turns them alone from then on.
    const turning = interval && !prefersStillness() ? [Autoplay({ delay: interval, stopOnMouseEnter: true })] : []
    const [root, motor] = emblaCarouselVue({ duration: 20 }, turning)
    root.value = frame
    mixpanelCarouselEvents(motor, 'Dashboard - Hero Carousel')
    watch(motor, (arrived) => { if (arrived) emit('ready', arrived) })
    return () => null
  },
})
