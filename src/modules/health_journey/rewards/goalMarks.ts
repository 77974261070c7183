import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { forgetWithMember } from '@/core/storage/forgetWithMember'

/** What a session knows of the member's goal, so that nobody is asked for one twice. */
export const HAS_GOAL = 'reward_selected'
export const HINT_SHOWN = 'show_reward_page_modal'
export const GOAL_OFFERED = 'set_reward_modal'
forgetWithMember({ keys: [HAS_GOAL, HINT_SHOWN, GOAL_OFFERED] })

export const remember = (mark: string) =>
  Orvia.services.appStorage.set(mark, true, { expires: OV_CONSTANTS.SESSION_COOKIE_AGE, expirationUnit: 'seconds' })
export const forget = (...marks: string[]) => marks.forEach((mark) => Orvia.services.appStorage.remove(mark))
export const isMarked = (mark: string) => !!Orvia.services.appStorage.get(mark)
