import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'

export type Level = 'fatal' | 'error' | 'warning' | 'info'

/** Whether the app runs on a developer's machine. The phone app may have the host "localhost", too, but without a port. */
export const isLocalServer = (): boolean => location.hostname === 'localhost' && !(configConstant.IS_MOBILE && !location.port)

/** Reports an unexpected error. Never throws, and shows the member nothing. */
export function captureException(
  error: unknown, extras: Record<string, unknown> = {}, level: Level = 'error', tags: Record<string, string> = {},
) {
  if (isLocalServer()) return console.error(error, extras)
  if (Orvia.rootScope.isOnline) Orvia.services.errorReporting.report(error, { extras, level, tags })
}
