import { reactive } from 'vue'
import { configConstant } from '@/core/environment'

/** The gallery is for developers, so production, demonstrations and the phone app don't open it. */
export function GuidesCtrl() {
  const { APP_ENV, IS_MOBILE } = configConstant
  if (IS_MOBILE || APP_ENV === 'prod' || APP_ENV.includes('demo')) location.replace('#/')
  return reactive({ goBack: () => history.back() })
}
export type GuidesCtrl = ReturnType<typeof GuidesCtrl>
