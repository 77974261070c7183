import { readFileSync } from 'node:fs'
import { styleText } from 'node:util'
import type { Plugin } from 'vite'
import { localKeys } from './local_keys.ts'

/**
 * The environment record of the build: `environments/<ENVIRONMENT>.json`, each value of which a variable of the
 * same name with `ORVIA_` in front replaces. Keys and secrets come in that way.
 */
export function readEnvironment(): Record<string, string> {
  const name = process.env.ENVIRONMENT || 'local'
  const record = JSON.parse(readFileSync(`environments/${name}.json`, 'utf8')) as Record<string, string>
  const own = Object.fromEntries(Object.entries(record).map(([key, value]) => [key, process.env[`ORVIA_${key}`] ?? value]))
  // "default" is the theme of the default edition. Every other one goes by its folder.
  const { EDITION } = process.env
  if (own.APP_THEME === 'default' && EDITION && EDITION !== 'orvia') own.APP_THEME = EDITION
  // Beside the local platform the app encrypts with that platform's key.
  if (name === 'local') own.RSA_PUBLIC_KEY ||= Buffer.from(localKeys().publicKey).toString('base64')
  // Paths follow it as they stand.
  own.BASE_API_URL = own.BASE_API_URL!.replace(/\/?$/, '/')
  if (!own.HASH_SECRET_KEY) throw new Error('Set ORVIA_HASH_SECRET_KEY: without the key of the password hash nobody can sign in.')
  if (!own.RSA_PUBLIC_KEY) throw new Error('Set ORVIA_RSA_PUBLIC_KEY: without the key that encrypts new passwords nobody can register.')
  return own
}

export function environmentRecord(): Plugin {
  const id = 'virtual:environment'
  return {
    name: 'environment',
    configResolved({ command, logger }) {
      if (command !== 'build' || process.env.ENVIRONMENT) return
      logger.warn(styleText(['bold', 'yellow'], '\n  THIS BUILD TAKES THE LOCAL KEYS AND ADDRESSES: it works beside the local platform alone.'
        + '\n  For members set ENVIRONMENT, as in "ENVIRONMENT=production npm run build".\n'))
    },
    resolveId: (source) => source === id ? `\0${id}` : undefined,
    load: (source) => source === `\0${id}` ? `export default ${JSON.stringify(readEnvironment())}` : undefined,
  }
}
