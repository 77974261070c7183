import { Orvia } from '@/core/orvia'
import type { OvForm } from '@/shared/forms/useForm'

/** Shows enough for its owner to recognise the address. */
const masked = (email: string) => `${email.slice(0, 4).toLowerCase()}xxxxxxx`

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
    // Reset the field's state: a "required" error would move the buttons below.
    screen.form.submitted = false
    const field = screen.form.fields.username
    if (field) field.touched = false
  }
  return {
    isShown,
    isOf: (other?: string) => !!email && email === other,
    makeRoom,
    /** Shows the remembered address again if nothing else was typed. */
    comeBack() { if (email && !screen.username) screen.username = masked(email) },
    /** For a member whose e-mail address has changed. */
    forget() {
      void Orvia.services.emailStoreService.removeEmail()
      // On the phone the address may still be loading, so wait for it.
      void reading.then(() => {
        makeRoom()
        email = ''
      })
    },
    /** The full address, also while the field shows it masked. */
    username: () => isShown() ? email : screen.username,
  }
}
