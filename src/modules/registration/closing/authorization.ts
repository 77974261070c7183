/*
 * Prepares the commitment form, sends its signature and leads on to data sharing or the end of the
 * registration. Personal data comes from the wizard's forms first and from the session otherwise.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { shownDay } from '@/core/texts/days'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { dateOf } from '../wizard/forms'
import { stillAsked } from '../wizard/stillAsked'
import type { Wizard } from '../wizard/useWizard'
import { allDone } from './allDone'

export function populateCommitmentForm(wizard: Wizard) {
  const { commitmentForm, personalInfoForm: { firstName, lastName, birthDate } } = wizard.forms
  // After a reload only the session has the name.
  const user = Orvia.services.appStorage.get<UserInfo>('user_info')
  // Names use `||` because an untouched field holds '', which must give way to the session too.
  // Without any birth date the field becomes ''.
  Object.assign(commitmentForm, {
    firstName: firstName || user?.first_name, lastName: lastName || user?.last_name,
    birthDate: shownDay(birthDate ?? dateOf(user?.date_of_birth)) ?? '', authorizedOn: shownDay(moment()),
  })
  wizard.changePage()
}

/** Goes on to the data sharing choice, if the client asks for it. */
export function skipAuth(wizard: Wizard) {
  if (wizard.display_share_data_with_client_toggle) wizard.openPage('opt-out')
  else allDone(wizard)
}

export async function submitCommitmentForm(wizard: Wizard) {
  // Keeps what follows 'base64,' in the data URL. An empty signature has no second part, so
  // nothing is sent.
  const [, signature] = wizard.signatureData.split('base64,')
  if (!signature) return
  const { appStorage, profileService } = Orvia.services
  await wizard.ask(() => profileService.createClientDocument(
    { document_type: OV_CONSTANTS.COMMITMENT_FORM_DOCUMENT_TYPE, signature }, appStorage.get('auth_token', '')), () => {
    wizard.display_commitment_form = false
    // Stored as well as set in the wizard. Otherwise a reload would ask for the signed form again.
    stillAsked.set({ ...stillAsked.get()!, display_commitment_form: false })
    skipAuth(wizard)
  }, () => translate('An error occurred while submitting Membership Commitment Form! Please Try Again or Contact Support.'))
}
