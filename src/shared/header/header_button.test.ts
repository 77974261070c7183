import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { headerButtons } from './headerButtons'
import HeaderButton from './header_button.vue'

test('the header has a page\'s button as it is now, and only while the page is there', async () => {
  const onClick = vi.fn()
  const page = mount(HeaderButton, { props: { button: 'filterButtonGear', count: 1, onClick } })
  await page.setProps({ count: 2 })
  const [button] = headerButtons
  button!.click()
  expect([button!.count, onClick.mock.calls.length]).toEqual([2, 1])
  page.unmount()
  expect(headerButtons.size).toBe(0)
})
