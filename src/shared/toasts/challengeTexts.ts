import { isVelmont } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { ToastMessage } from '@/core/toasts'

/** Whether texts may mention points, which some clients don't have. */
export function tellsPoints() {
  const { memberPermissions } = Orvia.rootScope
  return !memberPermissions || !!memberPermissions.points_permission
}
/** The message's points, if they may be mentioned. */
export const pointsOf = ({ points }: Pick<ToastMessage, 'points'>) => tellsPoints() && points ? points : undefined

export function challengeHeading(message: ToastMessage): string {
  if (message.firstChallenge) {
    const points = pointsOf(message)
    return points ? translate('You just earned [[points]] points!', { points }) : translate('Great job!')
  }
  return translate(isVelmont() ? 'You just completed a Health Survey!' : 'You just completed a challenge!')
}
