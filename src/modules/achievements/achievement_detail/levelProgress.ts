/*
 * Turns a member's points and levels into a heading and the two numbers of a progress bar. A next
 * level takes precedence, and the bar then covers only the stretch between the levels. At the top
 * it compares all points with those of the current level.
 */
import { translate } from '@/core/texts/texts'
import type { AchievementUserSection } from '../achievementService'

const shown = (points?: number | null) => (points ?? 0).toLocaleString('en-US')
/**
 * The server may send a level as an object whose fields are all null. That counts as none, just
 * like an empty object.
 */
const isThere = (level: object) => Object.values(level).some((value) => value != null)

export interface LevelProgress { heading: string, value: number, maximum: number }

/** Progress from the current level to the next. Undefined for members without either. */
export function levelProgress(
  { current_level, next_level, total_earned_points: total }: AchievementUserSection['level_details'], hasPoints = true,
): LevelProgress | undefined {
  const [current, next] = [current_level ?? {}, next_level ?? {}]
  if (isThere(next)) {
    const base = current.points ?? 0
    const needed = hasPoints && next.points != null ? ` ${translate('with')} ${shown(next.points)} ${translate('points!')}` : ''
    // From 1,000 to 2,500 points, a total of 1,250 gives the value 250 of 1,500. If the next
    // level's points are missing or below the base, the maximum is 0 and not negative.
    return { heading: [translate('Reach'), next.level_name, next.rank_name].filter(Boolean).join(' ') + needed, value: total - base, maximum: Math.max((next.points ?? 0) - base, 0) }
  }
  if (!isThere(current) || !hasPoints) return undefined
  const points = translate('points')
  return { heading: `${shown(total)} ${points} / ${shown(current.points)} ${points}`, value: total, maximum: current.points ?? 0 }
}
