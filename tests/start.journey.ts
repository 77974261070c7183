import { expect, test } from 'vitest'
import { useApp } from './app'

const app = useApp()

test('the first screen is sign-in, and nothing is asked of other hosts', async () => {
  const page = await app.open()
  const hosts = new Set<string>()
  page.on('request', (request) => { hosts.add(new URL(request.url()).host) })
  await page.reload()
  await page.getByRole('heading', { name: 'Log in' }).waitFor()
  await page.waitForLoadState('networkidle')
  expect([...hosts]).toEqual([new URL(app.address).host])
  expect(await page.title()).toContain('Orvia')
})

test.each([
  ['an unknown page', '/no/such/page/'],
  ['doubled slashes', '//login//?next=dashboard'],
  ['parameters that can not be read', '/?params=%25E0%25A4%25A'],
  ['a page behind sign-in', '/labs/?params=nonsense'],
])('%s leads to a screen, never to an empty page', async (_, route) => {
  const page = await app.open(route)
  await expect.poll(() => page.getByRole('heading').count(), { timeout: 10_000 }).toBeGreaterThan(0)
})
