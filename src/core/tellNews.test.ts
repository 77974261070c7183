/*
 * Puts live regions into the page and reads what `tellNews` repeats in its hidden voices.
 * `tellNews` runs once, so its observer, timer and memory of told texts serve all tests in turn.
 * Each test changes the page, then `said` waits, returns the lines of one voice and empties it.
 * Time is real here, so the pauses must fit the delays in `tellNews`.
 */
import { expect, test, vi } from 'vitest'
import { tellNews } from './tellNews'

/**
 * The shadow roots are closed, so the test reaches them through the results of `attachShadow`. The
 * spy has to be there before `tellNews` makes the body's voice.
 */
const attach = vi.spyOn(Element.prototype, 'attachShadow')
document.body.innerHTML = '<div id="app"></div>'
tellNews()
const app = document.getElementById('app')!
const pause = (time: number) => new Promise((done) => { setTimeout(done, time) })
const said = async (place = document.body) => {
  // The first pause lets the change be noticed. The second covers the 500 ms before news is announced.
  await pause(20)
  await pause(550)
  const voice = attach.mock.results.map(({ value }) => value as ShadowRoot).find(({ host }) => host.parentElement === place)!
  const texts = [...voice.children].map(({ textContent }) => textContent)
  voice.replaceChildren()
  return texts
}

test('what comes with its text is said once, and again only when it changes', async () => {
  app.innerHTML = '<section><p role="status">60 results <i aria-hidden="true">...</i></p></section>'
  expect(await said()).toEqual(['60 results'])

  app.querySelector('i')!.textContent = 'Nearly there'
  expect(await said()).toEqual([])
  app.querySelector('p')!.firstChild!.nodeValue = '2 results'
  expect(await said()).toEqual(['2 results'])
})

test('a region that was empty, one that went again and one with the focus need no voice', async () => {
  app.innerHTML = '<p id="known" role="status"></p>'
  await said()
  // The region was empty when added, so `told` doesn't know it and this change is left to the
  // screen reader.
  document.getElementById('known')!.textContent = 'Sent!'
  app.insertAdjacentHTML('beforeend', '<p id="gone" role="status">One moment please.</p><p id="read" role="status" tabindex="-1">Done</p>')
  document.getElementById('gone')!.remove()
  document.getElementById('read')!.focus()
  expect(await said()).toEqual([])
})

test('a message that the next letters take away again is never said', async () => {
  app.innerHTML = '<input><p role="status">Minimum allowed value is 50.</p>'
  app.querySelector('input')!.dispatchEvent(new Event('input', { bubbles: true }))
  // Typing delays the announcement to 1,000 ms after the input. At 700 the message is still
  // unsaid, and `said` then waits 570 more, past the moment when it would have been told.
  await pause(700)
  app.querySelector('p')!.remove()
  expect(await said()).toEqual([])
})

test('an open dialog says what comes in it or beside it, and the page what comes as the dialog closes', async () => {
  const toast = '<div role="status"><p><b>Success!</b><br>It was saved.</p></div>'
  document.body.insertAdjacentHTML('beforeend', '<div id="dialog" aria-modal="true"></div>')
  const dialog = document.getElementById('dialog')!
  await pause(0)
  document.body.insertAdjacentHTML('beforeend', toast)
  expect(await said(dialog)).toEqual(['Success! It was saved.'])

  // The same words are said again, as this toast is a new element with nothing told yet.
  document.body.insertAdjacentHTML('beforeend', toast)
  dialog.remove()
  expect(await said()).toEqual(['Success! It was saved.'])
})

test('what has come behind a dialog is said once that has closed', async () => {
  app.inert = true
  app.innerHTML = '<p role="status">60 results</p>'
  expect(await said()).toEqual([])
  app.inert = false
  expect(await said()).toEqual(['60 results'])
})

test('parts that say the same are heard once, and so is one within another', async () => {
  const nothing = '<p role="status">No results found</p>'
  // The outer region's text leaves out the region within it, which is told on its own.
  app.innerHTML = `${nothing}${nothing}<div role="status"><h1>Connected</h1><p>Thank you</p><p role="status">Your portal</p></div>`
  expect(await said()).toEqual(['No results found', 'Connected Thank you', 'Your portal'])
})
