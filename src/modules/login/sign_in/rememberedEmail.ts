import { Orvia } from '@/core/orvia'

/** Enough for its owner to know it again. */
const masked = (email: string) => `${email.slice(0, 4)}xxxxxxx`

/** The address that sign-in was asked to remember. It stands masked in the field until somebody types another. */
export function useRememberedEmail(form: { username: string, rememberMe: boolean }) {
  let email = ''
  const isShown = () => !!email && form.username === masked(email)

  const reading = Orvia.services.emailStoreService.getEmail().then((remembered) => {
    email = remembered
    if (!form.username) Object.assign(form, { username: masked(email), rememberMe: true })
  })
  function makeRoom() { if (isShown()) form.username = '' }
  return {
    isShown,
    isOf: (other?: string) => !!email && email === other,
    makeRoom,
    /** Who only passes through the field has not chosen another address. */
    comeBack() { if (email && !form.username) form.username = masked(email) },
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
    username: () => isShown() ? email : form.username,
  }
}
