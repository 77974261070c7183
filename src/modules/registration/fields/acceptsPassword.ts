import { isCommonPassword } from '@/shared/password_verifier/passwordRules'
import type { Wizard } from '../wizard/useWizard'

/** Asks once more when nobody has answered yet: the button was quick, or the connection was gone. */
export async function acceptsPassword(wizard: Wizard): Promise<boolean> {
  if (wizard.isCommonPassword) wizard.isCommonPassword = await isCommonPassword(wizard.forms.registrationForm.password)
  if (wizard.isCommonPassword) wizard.form.fields.password?.element()?.focus()
  return !wizard.isCommonPassword
}
