import { translate } from '@/core/texts/texts'
import type { AchievementUserSection } from '../achievementService'

const shown = (points = 0) => points.toLocaleString('en-US')
const isThere = (level: object = {}) => Object.keys(level).length > 0

export interface LevelProgress { heading: string, value: number, maximum: number }

/** From the current level to the next; nothing for members without either. */
export function levelProgress(
  { current_level: current = {}, next_level: next = {}, total_earned_points: total }: AchievementUserSection['level_details'],
): LevelProgress | undefined {
  if (isThere(next)) {
    const base = current.points ?? 0
    return {
      heading: `${translate('Reach')} ${next.level_name} ${next.rank_name} ${translate('with')} ${shown(next.points)} ${translate('points!')}`,
      value: total - base, maximum: next.points! - base,
    }
  }
  if (!isThere(current)) return undefined
  const points = translate('points')
  return { heading: `${shown(total)} ${points} / ${shown(current.points)} ${points}`, value: total, maximum: current.points! }
}
