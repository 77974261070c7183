import { OV_CONSTANTS } from '@/core/constants'
import { leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { after } from '@/core/timers'

/** Opens an address in the installed app, if there is one, and also here. */
export function LinkRedirectCtrl({ commonUtils, deviceService }: Services, { params }: ScreenInputs) {
  const endpoint = String(params.endpoint ?? '')
  if (!deviceService.isMobileApp && 'ontouchstart' in window) {
    const schemes: Record<string, Record<string, string> | undefined> = OV_CONSTANTS.APP_SCHEME_DICT
    const scheme = schemes[commonUtils.getCurrentTheme()]?.[location.host]
    if (scheme) location.href = `${scheme}://${endpoint}`
  }
  after(50, () => {
    if (endpoint) location.replace(`#/${endpoint.replace(/^\/+/, '')}`)
    else void leaveFor('login', {}, { replace: true })
  })
}
