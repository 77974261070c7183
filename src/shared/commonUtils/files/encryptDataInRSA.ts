import { configConstant } from '@/core/environment'

const ALGORITHM = { name: 'RSA-OAEP', hash: 'SHA-256' }
const bytesOf = (base64: string) => Uint8Array.from(atob(base64), (sign) => sign.charCodeAt(0))

let key: Promise<CryptoKey> | undefined

function platformKey() {
  const pem = atob(configConstant.RSA_PUBLIC_KEY)
  return crypto.subtle.importKey('spki', bytesOf(pem.replace(/-----[^-]+-----|\s/g, '')), ALGORITHM, false, ['encrypt'])
}

/** Only the platform can read the result. Rejects texts too long for its key: over 62 bytes for one of 1,024 bits. */
export async function encryptDataInRSA(text: string): Promise<string> {
  key ??= platformKey()
  const encrypted = await crypto.subtle.encrypt(ALGORITHM, await key, new TextEncoder().encode(text))
  return btoa(String.fromCharCode(...new Uint8Array(encrypted)))
}
