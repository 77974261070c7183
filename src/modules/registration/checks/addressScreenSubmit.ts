import { Orvia } from '@/core/orvia'
import { register } from '../account/register'
import type { Wizard } from '../wizard/useWizard'

/** Creates the account, if the flow asks nothing more. Otherwise checks the address and goes on. */
export async function addressScreenSubmit(wizard: Wizard): Promise<void> {
  if (wizard.mastercard_idp || !wizard.noAccessCodeRegistrationFlow) return register(wizard)
  if (wizard.inviteToken) return wizard.changePage()
  const { address1, address2, city, state, zipCode } = wizard.forms.addressInfoForm
  return wizard.ask(() => Orvia.services.profileService.validateAddress({
    address_line_1: address1, address_line_2: address2, city, state,
    zipcode: wizard.forms.personalInfoForm.zipCode || zipCode,
  }), () => wizard.changePage())
}
