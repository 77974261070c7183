import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'

/** The client whose app the member belongs to, as sign-in and registration name it. */
export interface UserClientDetails {
  source: string
  webapp_domain?: string
  app_store_url?: string
  play_store_url?: string
}

const NAMES: Record<string, string | undefined> = OV_CONSTANTS.CLIENT_SLUG_NAME_MAP

/** Leads members of another client to their own app. */
export function alreadyRegisteredCtrl({ commonUtils, deviceService }: Services, { params }: ScreenInputs) {
  const loginData = params.loginData as UserClientDetails | null
  const goBack = () => { void commonUtils.goBackToState(params.params, 'login') }
  if (!loginData) goBack()

  const source = loginData ? NAMES[loginData.source] ?? 'Orvia' : ''
  return {
    source,
    parent: source === 'Tidra' ? 'Brookhale' : 'Orvia',
    portal: loginData?.webapp_domain && `${loginData.webapp_domain}/${location.hash}`,
    stores: deviceService.isMobileApp ? loginData : undefined,
    goBack,
  }
}
export type alreadyRegisteredCtrl = ReturnType<typeof alreadyRegisteredCtrl>
