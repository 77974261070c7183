import { generateKeyPairSync } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'

const FOLDER = 'node_modules/.cache/orvia'

/** The RSA pair of the local platform, made once on each machine. Only the public key leaves it, in the built app. */
export function localKeys(): { publicKey: string, privateKey: string } {
  const file = `${FOLDER}/keys.json`
  if (!existsSync(file)) {
    mkdirSync(FOLDER, { recursive: true })
    writeFileSync(file, JSON.stringify(generateKeyPairSync('rsa', {
      modulusLength: 1024,
      publicKeyEncoding: { type: 'spki', format: 'pem' },
      privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
    })), { mode: 0o600 })
  }
  return JSON.parse(readFileSync(file, 'utf8')) as { publicKey: string, privateKey: string }
}
