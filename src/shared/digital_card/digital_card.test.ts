/*
 * Mounts the card with different fronts and plan states, and checks whether a picture appears and
 * whether the ended plan is explained. A missing front takes precedence: that card gets no
 * explanation, although its plan has ended.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { behaviours } from '../behaviours'
import DigitalCard from './digital_card.vue'

const drawn = { front_image: '<svg/>', svgFrontCard: '<svg/>', svg_card: true }

test.each([
  ['a drawn card of a plan that has ended says why it is empty', { ...drawn, plan_active: false }, false, true],
  ['a drawn card of an active plan shows', { ...drawn, plan_active: true }, true, false],
  ['a photo shows whatever its plan does', { front_image: 'card.png', svg_card: false, plan_active: false }, true, false],
  ['a card without a front asks for it', { ...drawn, front_image: '', plan_active: false }, false, false],
])('%s', (_, card, hasPicture, isExplained) => {
  // `String` in place of translation returns the key itself, so the wording below is the
  // untranslated one.
  const shown = mount(DigitalCard, { props: { card: { id: 1, ...card } }, global: { mocks: { $t: String }, plugins: [behaviours] } })
  expect(shown.find('img').exists()).toBe(hasPicture)
  expect(shown.text().includes('your plan isn’t active')).toBe(isExplained)
})
