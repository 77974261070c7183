import { OV_CONSTANTS } from '@/core/constants'
import { linkTo } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import type { AccountLink } from '../account_links/accountAccessService'
import { goToRegistration } from '../account_links/goToLogin'
import { refusedLink, tryLink, useAccountLink } from './useAccountLink'

const { ACCOUNT_VERIFICATION: TEXTS, settings: { BAD_REQUEST, NOT_FOUND } } = OV_CONSTANTS
const OFFER = {
  heading: TEXTS.DELETE_CONFIRM_HEADING, description: TEXTS.DELETE_DESCRIPTION, button: TEXTS.DELETE_BUTTON_TEXT,
}
const DELETED = {
  heading: TEXTS.AFTER_DELETE_CONFIRM_HEADING, description: TEXTS.AFTER_DELETE_DESCRIPTION,
  button: TEXTS.AFTER_DELETE_BUTTON_TEXT,
}

const failure = () => translateMarkup('An error occurred. Please contact us at [[email]].')

/** Somebody deletes an account that was made with their e-mail address. */
export function deleteAccountCtrl({ accountAccessService }: Services, { params }: ScreenInputs) {
  const { uid, token } = params as unknown as AccountLink
  const check = () => accountAccessService.verifyUserToken({ uid, token })
  const vm = useAccountLink(check, OFFER)
  let isDeleted = false
  const screen = Object.assign(vm, {
    act, footer: { text: 'Terms of Service', link: linkTo('terms_conditions', { allowBack: true }) },
    deleting: sending(failure, {
      outcomes: {
        [BAD_REQUEST]: (error) => { vm.link.data = refusedLink(error) },
        // A 404 doesn't mean that the account is gone: for that the platform answers with BAD_REQUEST.
        [NOT_FOUND]: failure,
      },
    }),
  })

  function act() {
    if (isDeleted) return goToRegistration()
    return screen.deleting.send(() => accountAccessService.deleteAccount({ uid, token }), () => {
      isDeleted = true
      vm.message = DELETED
      screen.footer = { text: TEXTS.VERIFIED_BUTTON_TEXT, link: '#/' }
    }, { found: async () => await tryLink(check) === 'good' ? undefined : true })
  }
  return screen
}
