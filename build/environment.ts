import { createPublicKey } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { styleText } from 'node:util'
import type { Plugin } from 'vite'
import { localKeys } from './local_keys.ts'

const LOCAL = 'local'
const environmentName = () => process.env.ENVIRONMENT || LOCAL

/** Base addresses: paths follow them directly, so they end in "/". */
const BASES = [
  'BASE_API_URL', 'NPS_V2_BASE_API_URL', 'TOKEN_SERVICE_BASE_URL', 'REFERRER_DOMAIN', 'AUTH_SERVICE_URL', 'DODIRU_CONNECT_URL',
]

/** Removes blanks, line breaks and quotes that shells and secret stores put around a value. "false" becomes empty. */
function tidy(key: string, value: string): string {
  // HASH_SECRET_KEY has to equal the server's key, so keep even blanks and quotes.
  if (key === 'HASH_SECRET_KEY') return value
  // Keywords in SCRIPT_HOSTS, such as 'unsafe-eval', need their single quotes.
  const quoted = key === 'SCRIPT_HOSTS' ? /^(")(.*)"$/s : /^(["'])(.*)\1$/s
  const text = value.trim().replace(quoted, '$2').trim().replace(/^false$/i, '')
  if (key === 'WEB_APP_DOMAIN') return text.replace(/^https?:\/\/|\/$/g, '')
  return text && BASES.includes(key) ? text.replace(/\/?$/, '/') : text
}

const readFile = () => JSON.parse(readFileSync(`environments/${environmentName()}.json`, 'utf8')) as Record<string, string | null>

/** Reads `environments/<ENVIRONMENT>.json`. Variables `ORVIA_<NAME>` replace single values, which is how keys and secrets come in. */
export function readEnvironment(): Record<string, string> {
  const own = Object.fromEntries(Object.entries(readFile()).map(([key, value]) => [key, tidy(key, String(process.env[`ORVIA_${key}`] ?? value ?? ''))]))
  // "default" means the theme of the edition that is built, which is named like its folder.
  const { EDITION } = process.env
  if (own.APP_THEME === 'default' && EDITION && EDITION !== 'orvia') own.APP_THEME = EDITION
  // Beside the local platform the app encrypts with that platform's key.
  if (environmentName() === LOCAL) own.RSA_PUBLIC_KEY ||= Buffer.from(localKeys().publicKey).toString('base64')
  return own
}

/** Decodes with `atob`, like the app: `Buffer` would pass over signs that aren't Base64, such as a byte-order mark. */
function isPublicKey(text: string): boolean {
  try {
    const key = Buffer.from(atob(atob(text).replace(/-----[^-]+-----|\s/g, '')), 'latin1')
    return createPublicKey({ key, format: 'der', type: 'spki' }).asymmetricKeyType === 'rsa'
  } catch { return false }
}

/**
 * Throws on settings that would shut members out, and returns warnings
 * about likely mistakes. Only `npm start` may use plain http addresses.
 */
export function checkEnvironment(isBuild: boolean): string[] {
  const record = readEnvironment()
  const { BASE_API_URL, HASH_SECRET_KEY, RSA_PUBLIC_KEY = '' } = record
  const namesOf = (isMeant: (key: string, value: string) => boolean) =>
    Object.entries(record).flatMap(([key, value]) => isMeant(key, value) ? `ORVIA_${key}` : []).join(', ')

  const isAddress = isBuild ? /^(https:\/\/|\/)/ : /^(https?:\/\/|\/)/
  const broken = namesOf((key, value) => /_URL$|^REFERRER_DOMAIN$|^SENTRY_DSN$/.test(key) && !!value && !isAddress.test(value))
  if (broken) throw new Error(`These addresses have to begin with "https://", or with "/" on the app's own host: ${broken}.`)
  if (!BASE_API_URL) throw new Error('Set ORVIA_BASE_API_URL: without the address of the platform nothing can be asked for.')
  if (!HASH_SECRET_KEY) throw new Error('Set ORVIA_HASH_SECRET_KEY: without the key of the password hash nobody can sign in.')
  if (!isPublicKey(RSA_PUBLIC_KEY)) {
    throw new Error('Set ORVIA_RSA_PUBLIC_KEY to the PEM file of a public RSA key in Base64: without it nobody can register or change a password.')
  }

  const unknown = Object.keys(process.env).filter((name) => name.startsWith('ORVIA_') && !(name.slice('ORVIA_'.length) in record)).join(', ')
  const file = readFile()
  const emptied = namesOf((key) => !!file[key] && process.env[`ORVIA_${key}`]?.trim() === '')
  const examples = environmentName() === LOCAL ? '' : namesOf((_, value) => /\.example\b/.test(value))
  return [
    ...unknown ? [`No setting is called ${unknown}.`] : [],
    ...emptied ? [`These are empty and replace what environments/${environmentName()}.json says: ${emptied}.`] : [],
    ...examples ? [`These are still examples: ${examples}.`] : [],
    .../^[\s"']|[\s"']$/.test(HASH_SECRET_KEY) ? ['ORVIA_HASH_SECRET_KEY begins or ends with a blank or a quote. Unless the server\'s does, too, nobody can sign in.'] : [],
  ]
}

export function environmentRecord(): Plugin {
  const id = 'virtual:environment'
  return {
    name: 'environment',
    configResolved({ command, logger }) {
      for (const slip of checkEnvironment(command === 'build')) logger.warn(styleText('yellow', slip))
      if (command !== 'build' || process.env.ENVIRONMENT) return
      logger.warn(styleText(['bold', 'yellow'], '\n  THIS BUILD TAKES THE LOCAL KEYS AND ADDRESSES: it works beside the local platform alone.'
        + '\n  For members set ENVIRONMENT, as in "ENVIRONMENT=production npm run build".\n'))
    },
    resolveId: (source) => source === id ? `\0${id}` : undefined,
    load: (source) => source === `\0${id}` ? `export default ${JSON.stringify(readEnvironment())}` : undefined,
  }
}
