/*
 * Focuses or presses a control, changes the page around it, and checks where the focus is once the
 * observer has run. The document is rebuilt inside the same body for each case, so one call of
 * `keepFocus` serves them all. The last test covers `focusNew`, which moves the focus on purpose.
 */
import { expect, test } from 'vitest'
import { focusNew } from './focusPage'
import { focusedControl, keepFocus } from './keepFocus'

keepFocus()
/**
 * A timeout runs after the mutation observer's callback, which is a microtask, and after the
 * timeouts that `focusout` has set before.
 */
const later = () => new Promise((done) => setTimeout(done))
const remove = (id: string) => document.getElementById(id)!.remove()

test.each<[string, change: () => unknown, goesOn: string]>([
  ['a row', () => remove('second'), 'third'],
  ['the rows from there on', () => { remove('second'); remove('third') }, 'first'],
  ['the list, for which a sentence comes', () => {
    remove('second')
    remove('list')
    // Two removals nest here: the row leaves the list, then the list leaves the page. The place
    // becomes the gap after the heading, and the comment node in it is skipped.
    document.querySelector('h1')!.insertAdjacentHTML('afterend', '<!-- --><p id="none">Nothing left.</p>')
  }, 'none'],
  ['the end of a list, to which more comes a moment later', async () => {
    remove('second')
    remove('third')
    await later()
    // By now the focus rests on "first", the only row left. As it was only led there, it moves on
    // to the row that fills the gap.
    document.getElementById('list')!.insertAdjacentHTML('beforeend', '<li id="fourth">Dust</li>')
  }, 'fourth'],
  ['a row, in whose place another comes later', async () => {
    remove('second')
    await later()
    document.getElementById('first')!.insertAdjacentHTML('afterend', '<li id="new">Dust</li>')
  }, 'new'],
  ['a button between translated texts', () => {
    remove('press')
    // The `<font>` is a translated text and no element to focus, so the row around it gets the
    // focus.
    document.getElementById('second')!.innerHTML = '<font>Mold</font>'
  }, 'second'],
  ['a row that moves to the end', () => document.getElementById('list')!.append(document.getElementById('second')!), 'press'],
  ['another row', () => remove('first'), 'press'],
  ['the page', () => remove('page'), ''],
])('where %s is taken away, reading goes on at what took its place', async (_, change, goesOn) => {
  document.body.innerHTML = `<div id="app"><main id="page"><h1>Allergies</h1><ul id="list">
    <li id="first">Latex</li><li id="second"><button id="press">Remove</button></li><li id="third">Pollen</li>
  </ul><p id="end">All of them</p></main></div>`
  document.getElementById('press')!.focus()
  await change()
  await later()
  expect(document.activeElement!.id).toBe(goesOn)
})

test('a control that is switched off until its answer comes has the focus again', async () => {
  document.body.innerHTML = '<main><button>Save</button></main>'
  const button = document.querySelector('button')!
  button.focus()
  button.disabled = true
  // Stands for the focus that a control loses when it is disabled. It must still be disabled when
  // the timeout of `focusout` runs, or it would be forgotten.
  button.blur()
  await later()
  button.disabled = false
  await later()
  expect(document.activeElement).toBe(button)
})

test('a browser that focuses no pressed button loses no place either', async () => {
  document.body.innerHTML = '<main><ul><li><button><i></i></button></li><li id="next">Pollen</li></ul></main>'
  const button = document.querySelector('button')!
  // A scripted click moves no focus, like a press in Safari. It lands on the icon, so the button
  // has to be found from there.
  document.querySelector('i')!.click()
  expect(document.activeElement).toBe(document.body)
  expect(focusedControl()).toBe(button)
  button.parentElement!.remove()
  await later()
  expect(document.activeElement!.id).toBe('next')

  // Here the focus stays on the dialog around the button instead of falling back to the body. The
  // press must be noted in that case, too.
  document.body.innerHTML = '<div class="modal-dialog" tabindex="-1"><button>Change</button></div>'
  document.querySelector('div')!.focus()
  document.querySelector('button')!.click()
  expect(focusedControl()).toBe(document.querySelector('button'))
})

test('a second press of Enter doesn’t press the old button, which is the next step’s by now', async () => {
  document.body.innerHTML = '<main><h2>Surgery</h2><button>Next</button></main>'
  const button = document.querySelector('button')!
  button.focus()
  // `dispatchEvent` returns false if a listener has prevented the default, which only works for a
  // cancelable event.
  const isIgnored = () => !button.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }))
  focusNew(document.querySelector('h2')!)
  expect(isIgnored()).toBe(true)
  await expect.poll(() => document.activeElement!.textContent).toBe('Surgery')
  expect(isIgnored()).toBe(false)
})
