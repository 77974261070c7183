import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { GenderChoice } from '@/modules/login/accountsService'
import { accessCode } from '../account/registrationRequest'
import { dateOf } from '../wizard/forms'
import { trackOnPage } from '../wizard/tracking'
import type { Wizard } from '../wizard/useWizard'

const { BAD_REQUEST, SERVER_ERROR } = OV_CONSTANTS.settings

/** What the client has reported about the member who gets the code. */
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

async function checkCode(wizard: Wizard) {
  // Also tracked for the code of an invitation, which nobody submits by hand.
  trackOnPage('Clicked Submit')
  const code = accessCode(wizard)
  wizard.forms.accessCodeForm.code = code
  const answer = await Orvia.services.accountAccessService.verifyRegistrationCode({ registration_code: code })
  const details = (answer as { details?: RegistrationCodeDetails } | null)?.details
  const { filledInFor } = wizard
  // When the code changes, its data replaces what the last code has filled in.
  if (filledInFor.person !== code && (details || filledInFor.isPersonKnown)) {
    fillIn(wizard, details ?? {})
    filledInFor.isPersonKnown = !!details
  }
  filledInFor.person = code
}

export const submitAccessCode = (wizard: Wizard) => wizard.ask(() => checkCode(wizard), () => wizard.changePage())

/** Takes a Kinfold invitation as the access code. An invalid one is ignored. */
export async function checkInvitation(wizard: Wizard, token: string): Promise<boolean> {
  const { accessCodeForm } = wizard.forms
  wizard.inviteToken = token
  accessCodeForm.code = token
  try {
    await checkCode(wizard)
    return true
  } catch (error) {
    const { status } = error as ApiError
    if (!(status >= BAD_REQUEST && status < SERVER_ERROR)) throw error
    wizard.inviteToken = undefined
    accessCodeForm.code = ''
    return false
  }
}
