/*
 * Records which introductions a member has had, in one list per member that GET returns and POST
 * extends.
 */
import type { MemberInteraction } from '@/core/analytics/userInteractionService'
import { Refusal } from '../platform'
import type { Asked, Handlers } from '../platform'

/** The introductions each member has had. */
const interactionsOf = ({ member, platform }: Asked) => platform.own(member, 'interactions', (): MemberInteraction[] => [])

export const interactions: Handlers = {
  memberInteraction: {
    GET: interactionsOf,
    POST: (asked) => {
      const { body } = asked
      if (!body.interaction) throw new Refusal(400, { interaction: ['This field is required.'] })
      const interaction = String(body.interaction)
      const had = interactionsOf(asked)
      // Posting the same name again adds nothing, yet gets the same answer as the first time.
      if (!had.some((one) => one.interaction === interaction)) had.push({ interaction })
      return { interaction }
    },
  },
}
