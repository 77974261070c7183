/*
 * Keeps the app's values and secrets in `localStorage` and plays the fingerprint check. Both
 * stores are built on `valuesOf`, which keeps them apart by prefix; the native storage writes
 * JSON, the secure one plain strings. The check ties a dialog to `controls.touchSensor`, so the
 * finger comes from outside the dialog.
 */
import type { NativeShell, SecureStore, StorageError } from '../../src/core/native/bridge'
import { change, controls } from './controls'
import { question } from './screen'

/** Values in `localStorage` under a prefix of their own, so that they survive a restart. */
export function valuesOf(room: string) {
  // In the room "storage", the key "a" is kept as "local-phone/storage/a".
  const prefix = `local-phone/${room}/`
  const keys = () => Object.keys(localStorage)
    .filter((key) => key.startsWith(prefix)).map((key) => key.slice(prefix.length))
  return {
    keys,
    get: (key: string) => localStorage.getItem(prefix + key),
    set: (key: string, value: string) => localStorage.setItem(prefix + key, value),
    remove: (key: string) => localStorage.removeItem(prefix + key),
  }
}

const values = valuesOf('storage')

export const storage: Pick<NativeShell, 'nativeStorage' | 'secureStorage'> = {
  nativeStorage: {
    async getItem(key) {
      const text = values.get(key)
      // Only an absent key gets here: a stored null is the text "null" and is parsed back.
      if (text === null) throw { code: 2 } satisfies StorageError
      return JSON.parse(text) as unknown
    },
    setItem: async (key, value) => values.set(key, JSON.stringify(value)),
    keys: async () => values.keys(),
    remove: async (key) => values.remove(key),
    // The keys are a list made beforehand, so removing entries on the way skips none. Secrets have
    // another prefix and stay.
    clear: async () => values.keys().forEach(values.remove),
  },
  secureStorage: {
    create(namespace): SecureStore {
      const secrets = valuesOf(`secure/${namespace}`)
      return {
        opened: Promise.resolve(),
        keys: async () => secrets.keys(),
        async get(key) {
          const secret = secrets.get(key)
          // An empty string is a valid secret; only an absent one is an error.
          if (secret === null) throw new Error(`There is no "${key}".`)
          return secret
        },
        set: async (key, value) => secrets.set(key, value),
        remove: async (key) => secrets.remove(key),
      }
    },
  },
}

/** Waits until `controls.touchSensor` is called. The dialog itself only offers "Cancel". */
async function waitForFinger() {
  const prompt = question<'right' | 'wrong' | 'Cancel'>('Orvia', 'Touch the fingerprint sensor.', 'Cancel')
  change({ waitsForSensor: true })
  // Each wait puts its own function here, so the sensor answers the latest prompt. It stays after
  // the answer, but closing a closed dialog does nothing.
  controls.touchSensor = (isRightFinger) => prompt.close(isRightFinger ? 'right' : 'wrong')
  const answer = await prompt.answer
  change({ waitsForSensor: false })
  // A wrong finger, "Cancel" and Escape all end here, so callers go on only after the right
  // finger.
  if (answer !== 'right') throw new Error(`The fingerprint was refused: ${answer}.`)
}

export function biometrics(isAndroid: boolean): Pick<NativeShell, 'fingerprint' | 'touchId'> {
  if (!isAndroid) {
    return { touchId: { isAvailable: async () => 'touch', verifyFingerprintWithCustomPasswordFallback: waitForFinger } }
  }
  return {
    fingerprint: {
      isAvailable: async () => ({ isAvailable: true, isHardwareDetected: true, hasEnrolledFingerprints: true }),
      async encrypt() {
        await waitForFinger()
        return { withFingerprint: 'local' }
      },
    },
  }
}
