import { Orvia } from '@/core/orvia'
import { register } from '../account/register'
import { refusalOf } from '../wizard/useWizard'
import type { Wizard } from '../wizard/useWizard'

async function checkAddress(wizard: Wizard) {
  const { address1, address2, city, state, zipCode } = wizard.forms.addressInfoForm
  try {
    await Orvia.services.profileService.validateAddress({
      address_line_1: address1, address_line_2: address2, city, state,
      zipcode: wizard.forms.personalInfoForm.zipCode || zipCode,
    })
    wizard.changePage()
  } catch (error) {
    const refusal = refusalOf<{ state: string[], non_field_errors: string[] }>(error)
    if (refusal?.state) await wizard.refuse({ state: refusal.state })
    else wizard.refusal = refusal?.non_field_errors?.[0]
  }
}

/** The address ends what some flows ask for. In others it is checked, and the account comes later. */
export async function addressScreenSubmit(wizard: Wizard): Promise<void> {
  if (wizard.mastercard_idp || !wizard.noAccessCodeRegistrationFlow) return register(wizard)
  if (wizard.inviteToken) return wizard.changePage()
  return wizard.busy(() => checkAddress(wizard))
}
