import { Orvia } from '@/core/orvia'
import type { OvForm } from '@/shared/forms/useForm'

/** Enough for its owner to know it again. */
const masked = (email: string) => `${email.slice(0, 4)}xxxxxxx`

/** The address that sign-in was asked to remember. It stands masked in the field until somebody types another. */
export function useRememberedEmail(screen: { form: OvForm, username: string, rememberMe: boolean }) {
  let email = ''
  const isShown = () => !!email && screen.username === masked(email)

  const reading = Orvia.services.emailStoreService.getEmail().then((remembered) => {
    email = remembered
    if (!screen.username) Object.assign(screen, { username: masked(email), rememberMe: true })
  })
  function makeRoom() {
    if (!isShown()) return
    screen.username = ''
    // Nothing is missing yet, also after a first try: a message that comes and goes would move the buttons below.
    screen.form.submitted = false
    const field = screen.form.fields.username
    if (field) field.touched = false
  }
  return {
    isShown,
    isOf: (other?: string) => !!email && email === other,
    makeRoom,
    /** Who only passes through the field has not chosen another address. */
    comeBack() { if (email && !screen.username) screen.username = masked(email) },
    /** It is the member's no more. */
    forget() {
      void Orvia.services.emailStoreService.removeEmail()
      // On the phone it may still be on its way.
      void reading.then(() => {
        makeRoom()
        email = ''
      })
    },
    /** What to sign in with. */
    username: () => isShown() ? email : screen.username,
  }
}
