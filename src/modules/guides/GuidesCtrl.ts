import { reactive } from 'vue'
import { configConstant } from '@/core/environment'

/** The gallery is for those who build the app: where members are, it is closed. */
export function GuidesCtrl() {
  const { APP_ENV, IS_MOBILE } = configConstant
  if (IS_MOBILE || APP_ENV === 'prod' || APP_ENV.includes('demo')) location.replace('#/')
  return reactive({ goBack: () => history.back() })
}
export type GuidesCtrl = ReturnType<typeof GuidesCtrl>
