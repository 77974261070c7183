/*
 * Applies the client's settings to the wizard, and from them picks the flow with its pages and
 * steps. The flags are written to the wizard first, because the flow is then read from those
 * flags.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { isSameId } from '@/core/isSameId'
import type { AnonymousSettings } from '@/core/settings/records'
import { enumerate } from '@/core/texts/enumerate'
import { translate } from '@/core/texts/texts'
import type { GenderChoice } from '@/modules/login/accountsService'
import { pagesOf } from './flows'
import type { Flow } from './flows'
import type { Wizard } from './useWizard'

const { DATA_USER_VALIDATION_REGISTRATION, DATA_USER_VALIDATION_REGISTRATION_WITH_CONTACT_FIRST } =
  OV_CONSTANTS.REGISTRATION_TYPES

/** "AL, CA and NY" in the member's language. */
export function serviceAreaMessage(codes: string[]) {
  return `${translate('Registrations are limited to the service areas of')} ${enumerate(codes)}.`
}

/**
 * The order matters. Contact first sets both registration flags, so it has to be tested before
 * plain data validation, and the identity service goes before either of them.
 */
const flowOf = (wizard: Wizard): Flow => wizard.mastercard_idp ? 'identityAssist'
  : wizard.noAccessCodeRegistrationFlowWithContactFirst ? 'contactFirst'
    : wizard.noAccessCodeRegistrationFlow ? 'dataValidation' : 'accessCode'

/** Chooses the flow, and what it asks for, by the client's settings. */
export function applySettings(
  wizard: Wizard, settings: AnonymousSettings, genderChoices: GenderChoice[], ageOfConsent?: number,
) {
  const { inviteToken, params, stateOptions } = wizard
  // An invitation lifts the limit to certain states. An empty list means no limit.
  const codes = inviteToken ? [] : settings.allowed_registration_state_codes ?? []
  // Asking for the access code page hides the client's type, so both flags become false.
  const type = params.showAccessCodePage ? undefined : settings.user_registration_type
  const asksContactFirst = type === DATA_USER_VALIDATION_REGISTRATION_WITH_CONTACT_FIRST

  // `stateOptions` must still be the full list at this point, since `allStates` is taken from it.
  // With the codes AL and NY the member can then choose from those two, while `allStates` keeps
  // the rest.
  Object.assign(wizard, {
    noAccessCodeRegistrationFlow: type === DATA_USER_VALIDATION_REGISTRATION || asksContactFirst,
    noAccessCodeRegistrationFlowWithContactFirst: asksContactFirst,
    mastercard_idp: !!settings.mastercard_idp,
    languageSwitcherDisabled: !!settings.language_switcher_disabled,
    employeeIdRegistration: !!settings.employee_id_registration?.enabled,
    employeeIDMaxlength: settings.employee_id_registration?.employee_id_length ?? 0,
    ageOfConsent: ageOfConsent ?? wizard.ageOfConsent,
    genderChoices,
    allStates: stateOptions,
    stateOptions: codes.length ? stateOptions.filter(({ value }) => codes.includes(value)) : stateOptions,
    serviceArea: codes.length ? serviceAreaMessage(codes) : '',
  })
  const { personalInfoForm: person } = wizard.forms
  // Keeps a gender chosen earlier only if the client offers it, and stores the id as the choice
  // has it. Otherwise it becomes undefined.
  person.gender = genderChoices.find(({ id }) => isSameId(id, person.gender))?.id
  Object.assign(wizard, { flow: flowOf(wizard) }, pagesOf(flowOf(wizard), wizard.isLarkfield))
}
