import { Orvia } from '@/core/orvia'
import { belongTo } from '@/core/storage/owners'
import { inBrowser } from '@/core/storage/stored'
import type { TermsOfServiceForm } from '../wizard/forms'

/** How far the policies have been read, and what is ticked in them. */
interface Reading { privacyStep: number, termsOfServiceForm: TermsOfServiceForm }
belongTo('visitor', 'privacyStep', 'termsOfServiceForm')
/** Whose progress this is. It outlives the session, but doesn't count for another member who signs in next. */
const reader = inBrowser<string>('policies_reader', 'visitor')
const signedIn = () => Orvia.services.appStorage.get<UserInfo>('user_info')?.uuid

export function keepReading<Part extends keyof Reading>(part: Part, value: Reading[Part]) {
  const name = signedIn()
  if (name) reader.set(name)
  Orvia.services.appStorage.set(part, value)
}

export function takeUpReading(): Reading {
  const [last, name] = [reader.get(), signedIn()]
  if (last && name && last !== name) forgetReading()
  const { appStorage } = Orvia.services
  return { privacyStep: appStorage.get('privacyStep', 1), termsOfServiceForm: appStorage.get<TermsOfServiceForm>('termsOfServiceForm', {}) }
}

export function forgetReading() {
  for (const part of ['privacyStep', 'termsOfServiceForm']) Orvia.services.appStorage.remove(part)
  reader.remove()
}
