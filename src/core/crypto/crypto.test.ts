/*
 * Checks that the browser's keyed password hash equals the local platform's, also for text beyond
 * ASCII.
 */
import { expect, test } from 'vitest'
import { Orvia } from '../orvia'
import './cryptoService'
import { hashed } from '../../../local_platform/secrets'

test('the server computes the same hash', async () => {
  for (const password of ['Str0ng!pass', 'contraseña', '']) {
    expect(await Orvia.services.$crypto.hash(password)).toBe(hashed(password))
  }
})
