import { OV_CONSTANTS } from '@/core/constants'
import type { ApiError } from '@/core/rest/client'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { OvForm } from '../forms/useForm'

const minPasswordLength = 8
const maxPasswordLength = 30
const LENGTH = new RegExp(`^.{${minPasswordLength},${maxPasswordLength}}$`)

/** Rules that the app itself can check, in the order shown. Only A to Z count as letters. */
export const passwordRules = [
  { id: 'minlength', text: 'minimum 8 and maximum 30 characters', pattern: LENGTH },
  { id: 'uppercase', text: 'at least one upper case letter', pattern: /[A-Z]/ },
  { id: 'lowercase', text: 'at least one lower case letter', pattern: /[a-z]/ },
  { id: 'number', text: 'at least one number', pattern: /[0-9]/ },
  { id: 'special', text: 'at least one special character: !@#$%^&*()_+=', pattern: /[!@#$%^&*()_+=]/ },
]
export const hasRightLength = (password: string) => LENGTH.test(password)

/** Checks with the server. Undefined when the server can't say, which counts as common. */
export async function isCommonPassword(password: string, isToldAlready = false) {
  const { accountsService, commonUtils } = Orvia.services
  try {
    const body = { password: await commonUtils.encryptDataInRSA(password) }
    await accountsService.validateCommonPassword(body, { ignore_error: isToldAlready || undefined })
    return false
  } catch (error) {
    const { status } = error as ApiError
    if (status === OV_CONSTANTS.settings.BAD_REQUEST) return true
    if (!isToldAlready && !commonUtils.getExpectedExceptionStatusCodes().includes(status)) tellOfFailure()
  }
}

/** Whether the form may be sent with this password. Checks once more if the server hasn't confirmed it yet. */
export async function acceptsPassword(screen: { form: OvForm, isCommonPassword: boolean }, password: string, field = 'password') {
  if (!screen.isCommonPassword) return true
  const { lateChanges } = screen.form
  const isCommon = await isCommonPassword(password)
  // The password has changed since, so this answer is outdated and nothing is sent.
  if (screen.form.lateChanges !== lateChanges) return false
  screen.isCommonPassword = isCommon ?? true
  if (isCommon) screen.form.setError(field, translate('This password is too common. Please choose another one.'))
  else if (isCommon === undefined) screen.form.fields[field]?.element()?.focus()
  return !screen.isCommonPassword
}

function tellOfFailure() {
  Orvia.services.commonUtils.genericInfoModal({
    heading: translate('Oops!'), image: OV_CONSTANTS.images.alerts, removeImgBg: true,
    paragraphs: [translate('Please check the password and try again.')],
    buttons: [{ id: 'acceptAction', text: translate('Got it') }],
  })
}
