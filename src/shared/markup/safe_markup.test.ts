// @vitest-environment jsdom
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { markup, translateMarkup } from '@/core/texts/markup'
import { plainText } from '@/core/texts/plainText'
import '@/services'
import '@/shared/commonUtils/later'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { actions } from './actions'
import SafeMarkup from './safe_markup.vue'

const reported = vi.fn()
beforeEach(() => {
  reported.mockClear()
  vi.spyOn(console, 'error').mockImplementation((_, extras) => reported(extras))
})

async function show(html: string | ReturnType<typeof translateMarkup>) {
  const shown = mount(SafeMarkup, { props: { html } })
  await vi.dynamicImportSettled()
  await flushPromises()
  return shown
}

test.each([
  ['script in an address', '<a href="java\tscript:alert(1)">x</a>', /^<a>x<\/a>$/],
  ['a handler', '<b onclick="alert(1)">x</b>', /^<b>x<\/b>$/],
  ['a script', 'Hi <script>alert(1)</script>there', /^Hi there$/],
  ['a style that covers the page', '<b style="position:fixed">x</b>', /^<b>x<\/b>$/],
  ['the look of a dialog', '<a class="modal" href="https://a.example/">x</a>', /^<a href="https:\/\/a.example\/" target="_blank" rel="[a-z ]+">x<\/a>$/],
  ['a form', '<form>Your password: <input type="password"><button>Send</button></form>', /^Your password: Send$/],
  ['a picture that runs script', '<img src="x" onerror="alert(1)">', /^<img src="x" loading="lazy" alt="">$/],
  ['the web, in a new window', '<a href="https://a.example/">x</a>', /target="_blank" rel="noopener noreferrer"/],
  ['a telephone, in place', '<a href="tel:911" target="_blank">x</a>', /href="tel:911" target="_self"/],
  ['a screen of the app', '<a href="/#/labs/?a=1">x</a>', /href="#\/labs\/\?a=1" data-action="path"/],
  ['a map with a link', '<map name="m"><area href="https://a.example/"><area href="/labs/"></map>',
    /^<map name="m"><area href="https:\/\/a.example\/" target="_blank" rel="noopener noreferrer"[^>]*><area href="#\/labs\/" data-action="path"[^>]*><\/map>$/],
  ['words with signs', 'A < B & C', /^A &lt; B &amp; C$/],
  ['an address with a name that is also a sign', 'join?id=5&region=us &reg;', /^join\?id=5&amp;region=us ®$/],
  ['a sign before a word', 'Viral load <LOD. Repeat the <b>test</b>.', /^Viral load &lt;LOD. Repeat the <b>test<\/b>.$/],
  ['a tag that is none', 'Ratio <low> and <b', /^Ratio &lt;low&gt; and &lt;b$/],
  ['tags of other programs', '<o:p>pH</o:p> <paragraph id="1">is low</paragraph>', /^pH is low$/],
  ['a tag that is not closed before the next one', 'pH <a bit <i title="1 > 0">low</i>', /^pH &lt;a bit <i title="1 (>|&gt;) 0">low<\/i>$/],
  ['a drawing, a formula and a comment', 'x<svg><path d="M0"/></svg><math><mi>a</mi></math><!-- <b> > -->y', /^xy$/],
])('%s', async (_, html, result) => {
  const shown = await show(html)
  expect(shown.element.innerHTML.replace(/ id="[^"]*"/, '')).toMatch(result)
})

test('the bare words of a text stand apart as its paragraphs and lines do', () => {
  expect(plainText('<p>Walk.</p>\n<p>Run<br>far.</p>')).toBe('Walk. Run far.')
  expect(plainText('Mon &amp; Wed: 1\nSun: 2')).toBe('Mon & Wed: 1\nSun: 2')
})

test('"Please refresh" asks before it takes along what is typed beside it', async () => {
  const reload = vi.spyOn(router.stateService, 'reload').mockResolvedValue(undefined as never)
  const ask = vi.spyOn(Orvia.services.commonUtils, 'openNavigationModal').mockReturnValue({ result: Promise.resolve() } as never)
  ask.mockImplementationOnce(() => ({ result: Promise.reject(new Error()) }) as never)
  const form = effectScope()
  form.run(() => askToLeave(() => true))
  const shown = await show(translateMarkup('[[aTag]]Please refresh[[aTagEnd]].'))
  for (const times of [0, 1]) {
    await shown.get('#refresh').trigger('click')
    await flushPromises()
    expect(reload).toHaveBeenCalledTimes(times)
  }
  form.stop()
})

test('links do what they are named for, and a screen hears of its own', async () => {
  const reload = vi.spyOn(actions, 'reload').mockImplementation(() => {})
  const shown = await show(translateMarkup('[[aTag]]Please refresh[[aTagEnd]] or write to [[email]].', { name: 'x' }))
  await shown.get('#refresh').trigger('click')
  expect(reload).toHaveBeenCalledOnce()
  expect(shown.get('[href^=mailto]').text()).toContain('@')

  await shown.setProps({ html: markup`<b class="number">$1,862</b>` })
  expect(shown.find('.number').exists()).toBe(true)
  await shown.setProps({ html: '<a data-action="terms">Terms</a>' })
  await shown.get('a').trigger('click')
  expect(shown.emitted('action')).toEqual([['terms']])
})

test('a link to another place of the text leads there', async () => {
  const scrolled = vi.fn()
  Element.prototype.scrollIntoView = scrolled
  const shown = mount(SafeMarkup, { props: { html: '<a href="#side%20effects">x</a><h2 id="side effects">y</h2>' }, attachTo: document.body })
  await flushPromises()
  const before = location.href
  await shown.get('a').trigger('click')
  expect(scrolled.mock.contexts).toEqual([shown.get('h2').element])
  expect([document.activeElement, location.href]).toEqual([shown.get('h2').element, before])
})

test('views from outside packages get the links of a text ready to follow', () => {
  const { modifyDescription } = Orvia.services.commonUtils
  expect(modifyDescription('<a href="/#/labs/?a=1">x</a>')).toMatch(/href="#\/labs\/\?a=1&amp;params=[^"]+"/)
  expect(modifyDescription('<a href="tel:911">x</a><a href="https://a.example/">y</a>'))
    .toMatch(/href="tel:911"[^>]* target="_self".*href="https:\/\/a.example\/"[^>]* target="_blank"/)
  expect(modifyDescription('')).toBe('')
})

test('a name loses its markup, and what was in it is reported', () => {
  const { sanitizeInput } = Orvia.services.commonUtils
  for (const name of ['Ada <3 Bo', 'Ada <ada@sample.test>']) expect(sanitizeInput(name)).toBe(name)
  expect(reported).not.toHaveBeenCalled()
  expect(sanitizeInput('Ada<script>alert(1)</script>')).toBe('Ada')
  expect(reported).toHaveBeenCalledWith({ XSS_DATA: ['alert(1)'] })
  expect(sanitizeInput('<b>Ada</b>&lt;img src=x onerror=alert(1)&gt;')).toBe('Ada')
  expect(sanitizeInput('Ada <x onfocus=alert(1) autofocus tabindex=0>')).toBe('Ada ')
})
