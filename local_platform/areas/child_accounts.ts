/*
 * Gives a family member an email address, and lets Iris take over her account with the token of
 * her link and a new password. The steps share `platform.kept.minorHasAccount`: setting the
 * password turns it on, and from then on the token is refused.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { MinorAccount } from '@/modules/kinfold/minor_access/minorAccountAccessService'
import { Refusal } from '../platform'
import type { Handlers } from '../platform'
import { day } from '../world'
import { familyOf, giveAddress, knownAs } from './kinfold'

export const childAccounts: Handlers = {
  kinfold_email_add: {
    PUT: (asked) => {
      const child = familyOf(asked).find(({ name }) => name === asked.body.username)
      if (!child) throw new Refusal(400, { detail: 'You can not act for this member.' })
      giveAddress(asked, child, String(asked.body.email))
    },
  },
  send_account_setup_reminder: { POST: () => ({}) },

  // Iris may take over her account: the token of her link is "ok", once.
  verify_minor_token: {
    POST: ({ body, platform }): MinorAccount => {
      if (body.token !== 'ok' || platform.kept.minorHasAccount) throw new Refusal(400, {})
      return { upcoming_birthday: day(365) }
    },
  },
  minor_set_password: {
    POST: (asked) => {
      const { body, platform } = asked
      const iris = platform.members.find(({ name }) => name === 'iris')!
      // An address that she already has is kept; the sample one fills in when there is none.
      giveAddress(asked, iris, iris.email || 'iris@sample.test')
      platform.setPassword(iris, body.new_password1)
      platform.kept.minorHasAccount = true
      // Without an entry the password still counts. Otherwise the entry turns active, and
      // permissions that it already holds survive; missing ones become an empty object.
      const known = knownAs(asked, iris)
      // The rights that the parent chose in the invitation apply from now on.
      if (known) Object.assign(known, { status: OV_CONSTANTS.KINFOLD_INVITE_STATUS.ACTIVE, permissions: known.permissions ?? {} })
      return { app_store_url: 'https://apps.example/orvia', play_store_url: 'https://play.example/orvia' }
    },
  },
}
