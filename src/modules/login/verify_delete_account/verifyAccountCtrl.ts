import { OV_CONSTANTS } from '@/core/constants'
import { linkTo } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import type { AccountLink } from '../account_links/accountAccessService'
import { goToLogin } from '../account_links/goToLogin'
import { useAccountLink } from './useAccountLink'

const { VERIFIED_BUTTON_TEXT, VERIFIED_DESCRIPTION, VERIFIED_HEADING } = OV_CONSTANTS.ACCOUNT_VERIFICATION

/** Links that were used here. Each works once, so don't send it again when members come back from the terms. */
const verified = new Set<string>()

export function verifyAccountCtrl({ accountAccessService }: Services, { params }: ScreenInputs) {
  const { uid, token } = params as unknown as AccountLink
  async function verify() {
    const link = `${uid}/${token}`
    if (verified.has(link)) return
    await accountAccessService.verifyAccount({ uid, token })
    verified.add(link)
  }
  const vm = useAccountLink(verify, {
    heading: VERIFIED_HEADING, description: VERIFIED_DESCRIPTION, button: VERIFIED_BUTTON_TEXT,
  })
  vm.advice = translate('Log in, and we will send you a new link if your email still needs to be verified.')
  return Object.assign(vm, { act: goToLogin, footer: { text: 'Terms of Service', link: linkTo('terms_conditions') } })
}
