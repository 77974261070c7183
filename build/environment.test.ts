import { generateKeyPairSync } from 'node:crypto'
import { afterEach, expect, test, vi } from 'vitest'
import { checkEnvironment, readEnvironment } from './environment'

const { publicKey: key, privateKey } = generateKeyPairSync('rsa', {
  modulusLength: 1024, publicKeyEncoding: { type: 'spki', format: 'pem' }, privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
})
const inBase64 = (text: string) => Buffer.from(text).toString('base64')
/** Sets the variables that a production build needs. `settings` adds to them or replaces some. */
function setUp(settings: Record<string, string> = {}) {
  const keys = { ENVIRONMENT: 'production', ORVIA_HASH_SECRET_KEY: 'key', ORVIA_RSA_PUBLIC_KEY: inBase64(key) }
  for (const [name, value] of Object.entries({ ...keys, ...settings })) vi.stubEnv(name, value)
}
afterEach(() => { vi.unstubAllEnvs() })

test.each([['', 'default'], ['orvia', 'default'], ['velmont', 'velmont']])('the build of edition "%s" has the theme "%s"', (edition, theme) => {
  vi.stubEnv('EDITION', edition)
  expect(readEnvironment().APP_THEME).toBe(theme)
})

test.each([
  ['ORVIA_HASH_SECRET_KEY', ''], ['ORVIA_RSA_PUBLIC_KEY', ''], ['ORVIA_RSA_PUBLIC_KEY', key], ['ORVIA_RSA_PUBLIC_KEY', inBase64(privateKey)],
  ['ORVIA_RSA_PUBLIC_KEY', inBase64(`\uFEFF${key}`)],
  ['ORVIA_BASE_API_URL', ''], ['ORVIA_BASE_API_URL', 'http://api.test/'], ['ORVIA_GRAPHQL_URL', 'graph.test/graphql'],
])('a build for members stops at %s, where it is "%s"', (name, value) => {
  setUp()
  expect(() => checkEnvironment(true)).not.toThrow()
  vi.stubEnv(name, value)
  expect(() => checkEnvironment(true)).toThrow(name)
})

test('what stands around a value by mistake is no part of it, but for the key of the password hash', () => {
  setUp({
    ORVIA_BASE_API_URL: ' "https://api.test"\n', ORVIA_IS_MOBILE: 'false', ORVIA_WEB_APP_DOMAIN: 'https://app.test/', ORVIA_HASH_SECRET_KEY: '"key"',
    ORVIA_SCRIPT_HOSTS: "'unsafe-eval'",
  })
  expect(readEnvironment()).toMatchObject({
    BASE_API_URL: 'https://api.test/', IS_MOBILE: '', WEB_APP_DOMAIN: 'app.test', HASH_SECRET_KEY: '"key"', SCRIPT_HOSTS: "'unsafe-eval'",
  })
})

test('`null` in an environment file is no text', () => {
  vi.spyOn(JSON, 'parse').mockReturnValueOnce({ HASH_SECRET_KEY: null })
  expect(readEnvironment().HASH_SECRET_KEY).toBe('')
})

test('a build for members names what may be a slip', () => {
  setUp({ ORVIA_SENTRY_DNS: 'https://key@errors.test/1', ORVIA_HASH_SECRET_KEY: 'key\n', ORVIA_CHAT_URL: '' })
  const slips = checkEnvironment(true).join('\n')
  for (const name of ['ORVIA_SENTRY_DNS', 'ORVIA_WEB_APP_DOMAIN', 'ORVIA_HASH_SECRET_KEY', 'ORVIA_CHAT_URL']) expect(slips).toContain(name)
})
