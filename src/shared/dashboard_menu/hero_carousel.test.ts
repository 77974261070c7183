/*
 * Mounts a carousel with a single slide, clicks it and checks the event that is reported. A spy
 * stands in for tracking, so nothing is sent and the arguments can be read afterwards.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import '@/core/analytics/mixPanelService'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { behaviours } from '../behaviours'
import HeroCarousel from './hero_carousel.vue'

test('a click on the only slide is reported, though nothing moves there', async () => {
  const trackEvent = vi.spyOn(Orvia.services.mixPanelService, 'trackEvent').mockReturnValue(undefined)
  const carousel = mount(HeroCarousel, {
    props: { slides: [{ title: 'COVID-19', opens: { link: '/covid' } }], interval: 4_000 },
    global: { mocks: { $t: translate }, plugins: [behaviours] },
  })
  await carousel.get('.photo-carousel__slide').trigger('click')
  // Compares the event's name and properties alone; `currentSlide` counts from 1.
  expect(trackEvent.mock.lastCall?.slice(0, 2)).toEqual(
    ['Dashboard - Hero Carousel - Clicked Slide', { title: 'COVID-19', currentSlide: 1, autoplaySpeed: 4_000 }])
})
