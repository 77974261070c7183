/*
 * Tests who may see the guides, when the table of contents shows, and how sample code is cut out
 * of source text. The first test changes a shared environment object before it calls the
 * controller, the second drives a controller through faked window widths, and the third compares
 * extracted text exactly, line breaks included.
 */
import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { GuidesCtrl } from './GuidesCtrl'
import { ModalsStaticCtrl } from './ModalsStaticCtrl'
import { callsIn, markupIn } from './sources'

/**
 * Vitest moves vi.mock above the imports, so its factory can use this object only because
 * vi.hoisted creates it just as early.
 */
const environment = vi.hoisted(() => ({ APP_ENV: 'local', IS_MOBILE: '' }))
vi.mock('@/core/environment', () => ({ configConstant: environment }))

test.each([
  ['prod', '', true], ['velmont-demo', '', true], ['staging', 'true', true], ['staging', '', false],
])('in the environment "%s", phone "%s", members are led away: %s', (APP_ENV, IS_MOBILE, isClosed) => {
  // Changes the mocked object in place; the mock keeps its reference, so a new object would go
  // unnoticed.
  Object.assign(environment, { APP_ENV, IS_MOBILE })
  const replace = vi.spyOn(location, 'replace').mockImplementation(() => {})
  GuidesCtrl()
  expect(replace.mock.calls).toEqual(isClosed ? [['#/']] : [])
  replace.mockRestore()
})

test('the contents show once there is room for them, and stay when it is gone', () => {
  const width = vi.spyOn(document.body, 'clientWidth', 'get').mockReturnValue(390)
  const resizeTo = (pixels: number) => {
    width.mockReturnValue(pixels)
    window.dispatchEvent(new Event('resize'))
  }
  // The scope stands in for a component, so that stopping it runs the controller's clean-up.
  const scope = effectScope()
  const vm = scope.run(ModalsStaticCtrl)!
  expect(vm.showContent).toBe(false)
  resizeTo(1280)
  resizeTo(390)
  expect(vm.showContent).toBe(true)

  // Hides the contents again before the scope stops. At 1280 a live listener would show them, as
  // it did above, so the last check proves that it is gone.
  vm.showHideContent()
  scope.stop()
  resizeTo(1280)
  expect(vm.showContent).toBe(false)
})

test('what is shown to copy is the first element of a sample, and the whole call of a dialog', () => {
  const markup = markupIn(`
  <gallery-sample name="one">
    <ov-form
      class="stack"
    >
      <floating-input />
    </ov-form>
    <ov-form />
  </gallery-sample>
  <gallery-sample name="two">
    <badge
      heading="a"
    />
    <badge />
  </gallery-sample>`)
  expect([...markup]).toEqual([
    ['one', '<ov-form\n  class="stack"\n>\n  <floating-input />\n</ov-form>'], ['two', '<badge\n  heading="a"\n/>'],
  ])
  // Covers an escaped apostrophe in a name, a call over several lines, and the comma after an
  // entry, which is not part of the call.
  expect([...callsIn("export default {\n  'Don\\'t': () => open({\n    a: 1,\n  }),\n  'Do': () => close(),\n}\n")])
    .toEqual([['Don\'t', 'open({\n  a: 1,\n})'], ['Do', 'close()']])
})
