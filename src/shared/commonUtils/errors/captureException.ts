import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'

export type Level = 'fatal' | 'error' | 'warning' | 'info'

/** A developer's machine. A phone's shell may serve the app under that name, too, but without a port: errors there are members'. */
export const isLocalServer = (): boolean => location.hostname === 'localhost' && !(configConstant.IS_MOBILE && !location.port)

/** Reports an unexpected error. It never throws and shows nothing to the member. */
export function captureException(
  error: unknown, extras: Record<string, unknown> = {}, level: Level = 'error', tags: Record<string, string> = {},
) {
  if (isLocalServer()) return console.error(error, extras)
  if (Orvia.rootScope.isOnline) Orvia.services.errorReporting.report(error, { extras, level, tags })
}
