/**
 * Chooses the paragraphs about points for the to-do list. The checks go from the journey to points
 * to rewards, and the first that fails decides: with a journey but no points, for example, the
 * result is the guide alone, whatever `hasRewards` says.
 */
const GUIDE = 'There\'s a lot to discover, and always we’re here to walk you through it.'

export function aboutPoints(
  { hasJourney, hasPoints, hasRewards, isVelmont }: Record<'hasJourney' | 'hasPoints' | 'hasRewards' | 'isVelmont', boolean>,
): string[] {
  if (!hasJourney) return isVelmont ? [] : [GUIDE]
  if (!hasPoints) return [GUIDE]
  return ['PS: These steps will earn you points!', hasRewards
    ? 'Points are your key to amazing, healthy rewards. As you explore, you’ll discover that you can earn points for all sorts of things. Because health should be fun, don’t you think?'
    : 'Points are a way to track your progress, level up, and stay motivated. You can earn them for completing all sorts of healthy behaviors and actions in your app. Because health should be fun, don’t you think?']
}
