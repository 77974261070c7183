import { OV_CONSTANTS } from '@/core/constants'
import { ApiError } from '@/core/rest/client'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'

const minPasswordLength = 8
const maxPasswordLength = 30
const LENGTH = new RegExp(`^.{${minPasswordLength},${maxPasswordLength}}$`)

/** What can be told of a password here, in the order shown. Only the plain letters A to Z count as letters. */
export const passwordRules = [
  { id: 'minlength', text: 'minimum 8 and maximum 30 characters', pattern: LENGTH },
  { id: 'uppercase', text: 'at least one upper case letter', pattern: /[A-Z]/ },
  { id: 'lowercase', text: 'at least one lower case letter', pattern: /[a-z]/ },
  { id: 'number', text: 'at least one number', pattern: /[0-9]/ },
  { id: 'special', text: 'at least one special character: !@#$%^&*()_+=', pattern: /[!@#$%^&*()_+=]/ },
]
export const hasRightLength = (password: string) => LENGTH.test(password)

/** Asks the server. When it can't tell, the password counts as common. */
export async function isCommonPassword(password: string) {
  const { accountsService, commonUtils } = Orvia.services
  try {
    await accountsService.validateCommonPassword({ password: await commonUtils.encryptDataInRSA(password) })
    return false
  } catch (error) {
    const silent = [OV_CONSTANTS.settings.BAD_REQUEST, ...commonUtils.getExpectedExceptionStatusCodes()]
    if (!(error instanceof ApiError && silent.includes(error.status))) tellOfFailure()
    return true
  }
}

function tellOfFailure() {
  Orvia.services.commonUtils.genericInfoModal({
    heading: translate('Oops!'), image: OV_CONSTANTS.images.alerts, removeImgBg: true,
    paragraphs: [translate('Please check the password and try again.')],
    buttons: [{ id: 'acceptAction', text: translate('Got it') }],
  })
}
