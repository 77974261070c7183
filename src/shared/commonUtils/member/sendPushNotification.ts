import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'

/** Sends a message, to this phone unless the payload names others. */
export async function sendPushNotification(payload: Record<string, unknown>): Promise<void> {
  const { push } = await Orvia.services.deviceService.ready
  push.postNotification({
    app_id: configConstant.ONE_SIGNAL_APP_ID, include_player_ids: [window.deviceToken], ...payload,
  }).catch(() => {})
}
