import { OV_CONSTANTS } from '@/core/constants'
import { leadBack } from '@/core/openPage'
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
export function alreadyRegisteredCtrl({ deviceService }: Services, { params }: ScreenInputs) {
  const loginData = params.loginData as UserClientDetails | null
  const goBack = () => { void leadBack('login') }
  if (!loginData) void leadBack('login', {}, { replace: true })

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
