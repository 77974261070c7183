import { expect, test, vi } from 'vitest'
import { readEnvironment } from './environment'

test.each([['', 'default'], ['orvia', 'default'], ['velmont', 'velmont']])('the build of edition "%s" has the theme "%s"', (edition, theme) => {
  vi.stubEnv('EDITION', edition)
  expect(readEnvironment().APP_THEME).toBe(theme)
  vi.unstubAllEnvs()
})

test('a build for members names each key without which they would be shut out', () => {
  vi.stubEnv('ENVIRONMENT', 'production')
  for (const key of ['ORVIA_HASH_SECRET_KEY', 'ORVIA_RSA_PUBLIC_KEY']) {
    expect(readEnvironment).toThrow(key)
    vi.stubEnv(key, 'key')
  }
  expect(readEnvironment()).toMatchObject({ HASH_SECRET_KEY: 'key', RSA_PUBLIC_KEY: 'key' })
  vi.unstubAllEnvs()
})
