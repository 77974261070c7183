import { Orvia } from '../orvia'

/** Tells, when an answer arrives at last, whether the session that asked for it still goes on. */
export function sameSession(): () => boolean {
  const token = Orvia.services.appStorage.get('auth_token')
  return () => Orvia.services.appStorage.get('auth_token') === token
}
