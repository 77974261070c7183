import type { MinorAccount } from '@/modules/kinfold/minor_access/minorAccountAccessService'
import { Refusal } from '../platform'
import type { Handlers } from '../platform'
import { day } from '../world'

/** Parents who hand an account over to their child. */
export const childAccounts: Handlers = {
  kinfold_email_add: {
    PUT: ({ body, platform }) => {
      const isTaken = platform.members.some(({ email }) => email === body.email)
      if (isTaken) throw new Refusal(400, { data: { email: ['This email is taken.'] } })
    },
  },
  send_account_setup_reminder: { POST: () => ({}) },

  // Iris has come of age: her link is "ok", once.
  verify_minor_token: {
    POST: ({ body, platform }): MinorAccount => {
      if (body.token !== 'ok' || platform.kept.minorHasAccount) throw new Refusal(400, {})
      return { upcoming_birthday: day(365) }
    },
  },
  minor_set_password: {
    POST: ({ body, platform }) => {
      platform.kept.minorHasAccount = true
      Object.assign(platform.members.find(({ name }) => name === 'iris')!, {
        email: 'iris@sample.test', passwordHash: String(body.new_password1),
      })
      return { app_store_url: 'https://apps.example/orvia', play_store_url: 'https://play.example/orvia' }
    },
  },
}
