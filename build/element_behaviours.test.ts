import { mount } from '@vue/test-utils'
import { compile } from 'vue'
import { expect, test, vi } from 'vitest'
import { Orvia } from '../src/core/orvia.ts'
import { behaviours } from '../src/shared/behaviours/index.ts'
import '../src/core/analytics/mixPanelService.ts'
import { elementBehaviours } from './element_behaviours.ts'

const draw = (template: string, data = {}) => mount(
  { data: () => data, render: compile(template, { nodeTransforms: [elementBehaviours] }) as () => void },
  { global: { plugins: [behaviours] } })

test.each([
  ['<a id="x" href="https://a.example" target="_blank" rel="help" />', { rel: 'help noopener noreferrer' }],
  ['<a id="x" href="#/labs/" target="_blank" />', { rel: 'noopener noreferrer', href: '#/labs/' }],
  ['<a id="x" href="#/labs/" />', { id: 'x', rel: undefined }],
  ['<a href="JavaScript:alert(1)" />', { href: undefined }],
  ['<a :href="`java\\nscript:alert(1)`" />', { href: undefined }],
  ['<a href="data:text/html,x" />', { href: undefined }],
  ['<a href="sms:911?body=a:b" />', { href: 'sms:911?body=a:b' }],
  ['<input type="email">', { autocorrect: 'off' }],
  ['<input :type="`password`">', { autocorrect: 'off' }],
  ['<input type="search">', { autocorrect: undefined }],
  ['<input>', { autocorrect: undefined }],
  ['<img src="a.png">', { loading: 'lazy' }],
  ['<img src="a.png" loading="eager">', { loading: 'eager' }],
  ['<img src="a.png" restrict-lazy="true">', { 'loading': undefined, 'restrict-lazy': undefined }],
])('%s', (template, attributes) => {
  expect(draw(template).attributes()).toMatchObject(
    Object.fromEntries(Object.entries(attributes).filter(([, value]) => value !== undefined)))
  const absent = Object.entries(attributes).filter(([, value]) => value === undefined)
  for (const [name] of absent) expect(draw(template).attributes(name)).toBeUndefined()
})

test('a link whose address turns bad loses it', async () => {
  const link = draw('<a :href="address" />', { address: 'https://a.example' })
  await link.setData({ address: 'vbscript:x' })
  expect(link.attributes('href')).toBeUndefined()
})

test('clicks are reported with the values of the moment', async () => {
  const trackEvent = vi.spyOn(Orvia.services.mixPanelService, 'trackEvent').mockReturnValue(undefined)
  const button = draw(
    '<button :mixpanel-event="name" :mixpanel-properties="{ chosen }" append-initials />',
    { name: 'Labs - Share', chosen: 1 })
  await button.setData({ chosen: 2 })
  await button.trigger('click')
  await button.setData({ name: '' })
  await button.trigger('click')
  expect(trackEvent.mock.calls).toEqual([['Labs - Share', { chosen: 2 }, true]])
})
