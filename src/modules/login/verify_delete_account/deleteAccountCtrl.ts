import { OV_CONSTANTS } from '@/core/constants'
import { leaveFor, linkTo } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import type { AccountLink } from '../account_links/accountAccessService'
import { useAccountLink } from './useAccountLink'

const TEXTS = OV_CONSTANTS.ACCOUNT_VERIFICATION
const OFFER = {
  heading: TEXTS.DELETE_CONFIRM_HEADING, description: TEXTS.DELETE_DESCRIPTION, button: TEXTS.DELETE_BUTTON_TEXT,
}
const DELETED = {
  heading: TEXTS.AFTER_DELETE_CONFIRM_HEADING, description: TEXTS.AFTER_DELETE_DESCRIPTION,
  button: TEXTS.AFTER_DELETE_BUTTON_TEXT,
}

/** Somebody deletes an account that was made with their e-mail address. */
export function deleteAccountCtrl({ accountAccessService }: Services, { params }: ScreenInputs) {
  const { uid, token } = params as unknown as AccountLink
  const { vm, ask } = useAccountLink()
  let isDeleted = false
  const screen = Object.assign(vm, {
    act, footer: { text: 'Terms of Service', link: linkTo('terms_conditions', { allowBack: true }) },
  })
  void ask(() => accountAccessService.verifyUserToken({ uid, token }))
    .then((isValid) => { if (isValid) vm.message = OFFER })

  async function act() {
    if (isDeleted) return void leaveFor('onboarding')
    if (!await ask(() => accountAccessService.deleteAccount({ uid, token }))) return
    isDeleted = true
    vm.message = DELETED
    screen.footer = { text: TEXTS.VERIFIED_BUTTON_TEXT, link: router.stateService.href('login')! }
  }
  return screen
}
