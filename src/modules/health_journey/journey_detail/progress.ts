import { translate } from '@/core/texts/texts'
import type { JourneyDetail } from '../journeysService'

/** Points towards a goal or rank. `text` names it. */
export interface Progress { text: string, achieved: number, target: number }

export const shareOf = ({ achieved, target }: Progress) => target > 0 ? Math.min(achieved / target, 1) : 1

/** Progress to the next rank. At the top, progress to the member's own rank. Undefined without ranks. */
export function rankProgress(details: JourneyDetail['level_details']): Progress | undefined {
  const { current_level, next_level, total_earned_points: total } = details ?? {}
  const [current, next] = [current_level ?? {}, next_level ?? {}]
  const isTop = next.points == null
  const goal = isTop ? current : next
  if (goal.points == null) return undefined
  const base = isTop ? 0 : current.points ?? 0
  const words = [translate('Reach'), goal.level_name, goal.rank_name, translate('with'), goal.points.toLocaleString('en-US'), translate('points!')]
  return { text: words.filter(Boolean).join(' '), achieved: (total ?? 0) - base, target: goal.points - base }
}
