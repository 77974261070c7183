import type { MemberInteraction } from '@/core/analytics/userInteractionService'
import type { SampleMember } from '../members'
import { Refusal } from '../platform'
import type { Handlers } from '../platform'

/** The introductions each member has had. */
const interactionsOf = (kept: Record<string, unknown>, { name }: SampleMember) =>
  (kept[`interactions-${name}`] ??= []) as MemberInteraction[]

export const interactions: Handlers = {
  memberInteraction: {
    GET: ({ member, platform }) => interactionsOf(platform.kept, member),
    POST: ({ body, member, platform }) => {
      if (!body.interaction) throw new Refusal(400, { interaction: ['This field is required.'] })
      const interaction = String(body.interaction)
      const had = interactionsOf(platform.kept, member)
      if (!had.some((one) => one.interaction === interaction)) had.push({ interaction })
      return { interaction }
    },
  },
}
