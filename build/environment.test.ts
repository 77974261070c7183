import { expect, test, vi } from 'vitest'
import { readEnvironment } from './environment'

test.each([['', 'default'], ['orvia', 'default'], ['velmont', 'velmont']])('the build of edition "%s" has the theme "%s"', (edition, theme) => {
  vi.stubEnv('EDITION', edition)
  expect(readEnvironment().APP_THEME).toBe(theme)
  vi.unstubAllEnvs()
})
