import { Orvia } from '@/core/orvia'
import type { GenderChoice } from '@/modules/login/accountsService'
import { dateOf } from '../wizard/forms'
import { trackOnPage } from '../wizard/tracking'
import { refusalOf, reportError } from '../wizard/useWizard'
import type { Wizard } from '../wizard/useWizard'

/** What the client told about the member who gets the code. */
interface RegistrationCodeDetails {
  first_name?: string
  middle_name?: string
  last_name?: string
  gender?: GenderChoice['id']
  date_of_birth?: string
  profile_pic?: string
  email?: string
  phone?: string
}

function fillIn({ forms }: Wizard, details: RegistrationCodeDetails) {
  Object.assign(forms.registrationForm, { email: details.email ?? '', phone: details.phone ?? '' })
  Object.assign(forms.personalInfoForm, {
    firstName: details.first_name ?? '', middleName: details.middle_name ?? '', lastName: details.last_name ?? '',
    gender: details.gender, birthDate: dateOf(details.date_of_birth),
    image: details.profile_pic ? { data: details.profile_pic } : undefined,
  })
}

async function checkCode(wizard: Wizard, code: string) {
  const { accountAccessService } = Orvia.services
  const answer = await accountAccessService.verifyRegistrationCode({ registration_code: code.toUpperCase() })
  const { details } = answer as { details?: RegistrationCodeDetails }
  if (details) fillIn(wizard, details)
}

export function submitAccessCode(wizard: Wizard) {
  trackOnPage('Clicked Submit')
  return wizard.busy(async () => {
    try {
      await checkCode(wizard, wizard.forms.accessCodeForm.code)
      wizard.changePage()
    } catch (error) {
      const refusal = refusalOf<{ registration_code: string[] }>(error)
      if (refusal?.registration_code) await wizard.refuse({ registration_code: refusal.registration_code })
      else reportError(error)
    }
  })
}

/** An invitation to Kinfold opens the registration like a code. One that is no good is forgotten without a word. */
export async function checkInvitation(wizard: Wizard): Promise<boolean> {
  try {
    await checkCode(wizard, wizard.inviteToken!)
    return true
  } catch {
    wizard.inviteToken = undefined
    return false
  }
}
