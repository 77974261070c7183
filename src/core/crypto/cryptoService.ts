import environment from 'virtual:environment'
import { Orvia } from '../orvia'

if (!crypto.subtle) console.error('Nobody can sign in over plain http: browsers only encrypt on https and on localhost.')

const bytesOf = (text: string) => new TextEncoder().encode(text)

/** Passwords are sent as a keyed hash, and new ones encrypted. */
export class CryptoService {
  /** HMAC-SHA512 under the deployment's key, as lower-case hexadecimal text. */
  async hash(text: string): Promise<string> {
    if (!environment.HASH_SECRET_KEY) throw new Error('Secret Key not set.')
    const algorithm = { name: 'HMAC', hash: 'SHA-512' }
    const key = await crypto.subtle.importKey('raw', bytesOf(environment.HASH_SECRET_KEY), algorithm, false, ['sign'])
    const digest = new Uint8Array(await crypto.subtle.sign('HMAC', key, bytesOf(text)))
    return Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join('')
  }
}

declare module '../orvia' {
  interface Services { $crypto: CryptoService }
}
Orvia.service('$crypto', () => new CryptoService())
