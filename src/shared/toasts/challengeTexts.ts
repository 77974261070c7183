import { isVelmont } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { ToastMessage } from '@/core/toasts'

/** Points for which there is something to tell; clients without points never hear of them. */
export function pointsOf({ points }: Pick<ToastMessage, 'points'>) {
  const { memberPermissions } = Orvia.rootScope
  return (!memberPermissions || memberPermissions.points_permission) && points ? points : undefined
}

export function challengeHeading(message: ToastMessage): string {
  if (message.firstChallenge) {
    const points = pointsOf(message)
    return points ? translate('You just earned [[points]] points!', { points }) : translate('Great job!')
  }
  return translate(isVelmont() ? 'You just completed a Health Survey!' : 'You just completed a challenge!')
}
