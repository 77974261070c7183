import { Refusal } from '../platform'
import type { Handlers } from '../platform'

/** Parents who hand an account over to their child. */
export const childAccounts: Handlers = {
  kinfold_email_add: {
    PUT: ({ body, platform }) => {
      const isTaken = platform.members.some(({ email }) => email === body.email)
      if (isTaken) throw new Refusal(400, { data: { email: ['This email is taken.'] } })
    },
  },
  send_account_setup_reminder: { POST: () => ({}) },
}
