// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { h, reactive } from 'vue'
import { keepTexts } from './keepTexts'

// Runs once for all that is mounted later, as it observes the body. It has to be there before the
// first translation, or the removed texts would go unnoticed.
keepTexts()
const later = () => new Promise((done) => setTimeout(done))

/** Replaces the texts like a browser that translates the page. */
async function translatePage() {
  const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
  const texts: Text[] = []
  while (walker.nextNode()) texts.push(walker.currentNode as Text)
  // The texts are collected before any is replaced, since a walker can't go on from a node that
  // has left the page. Blank texts are skipped, and with them the emptied originals, as are those
  // already inside a `<font>`.
  for (const text of texts.filter(({ data, parentElement }) => data.trim() && !parentElement!.closest('font'))) {
    const font = document.createElement('font')
    font.innerHTML = `<font>${text.data.toUpperCase()}</font>`
    text.replaceWith(font)
  }
  await later()
}

test('texts of a translated page go on changing, moving and leaving', async () => {
  const page = reactive({ month: 'January', days: ['one', 'two', 'three'], note: true })
  const shown = mount(() => h('p', [
    page.month, h('b', '!'), ...page.days.map((day) => h(Day, { key: day, day })), page.note ? 'note' : null,
  ]), { attachTo: document.body })
  const text = () => shown.element.textContent
  await translatePage()
  expect(text()).toBe('JANUARY!ONETWOTHREENOTE')

  page.month = 'February'
  await later()
  expect(text()).toBe('February!ONETWOTHREENOTE')
  await translatePage()
  expect(text()).toBe('FEBRUARY!ONETWOTHREENOTE')

  page.days = ['three', 'four', 'one']
  page.note = false
  // Waits for Vue's update and for the observer. "four" is new and not translated yet, so it stays
  // in small letters.
  await later()
  expect(text()).toBe('FEBRUARY!THREEfourONE')

  // The browser's "Show original" removes the translation and puts the texts back.
  for (const font of shown.element.querySelectorAll(':scope > font')) font.remove()
  // Each original text gets its words back when its translation goes. The "!" has its `<font>`
  // inside the `<b>`, so the selector doesn't reach it.
  await later()
  expect(text()).toBe('February!threefourone')
})

/** A component whose root is a text node. */
const Day = ({ day }: { day: string }) => day
