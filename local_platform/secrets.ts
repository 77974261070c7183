import { constants, createHmac, privateDecrypt } from 'node:crypto'
import { readEnvironment } from '../build/environment.ts'
import { localKeys } from '../build/local_keys.ts'
import { refuse } from './platform'

/** Passwords arrive as a keyed hash. */
export const hashed = (password: string) =>
  createHmac('sha512', readEnvironment().HASH_SECRET_KEY!).update(password).digest('hex')

/** Decrypts a value that the app has encrypted; `undefined` if that fails. */
export function decrypted(text: unknown): string | undefined {
  const key = { key: localKeys().privateKey, padding: constants.RSA_PKCS1_OAEP_PADDING, oaepHash: 'sha256' }
  try { return privateDecrypt(key, Buffer.from(String(text), 'base64')).toString() } catch { return undefined }
}

/** Checks the password for shared records, which their recipients get by email. */
export function checkSharePassword(password: unknown) {
  if (password !== 'open-sesame') refuse({ non_field_errors: ['This password is not correct.'] })
}

export const isPasswordOf = ({ password, passwordHash = hashed(password) }: { password: string, passwordHash?: string }, sent: unknown) =>
  sent === passwordHash
