import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'

export function LoginCtrl({ Divurodarez, appStorage, commonUtils }: Services, { params }: ScreenInputs) {
  const vm = reactive({ email: '', password: '', error: '', login })

  async function login() {
    try {
      const answer = await Divurodarez.one(OV_CONSTANTS.APIUrls.endpoints.login)
        .post<{ auth_token: string } & UserInfo>({ username: vm.email, password: vm.password })
      appStorage.set('auth_token', answer.auth_token)
      appStorage.set('user_info', answer)
      localStorage.setItem(OV_CONSTANTS.LOCAL_STORAGE_KEYS.onboardingStepCompleted, OV_CONSTANTS.ONBOARDING_STEPS.MAIN_MENU_INTRO_COMPLETED)
      await commonUtils.goToState(params.next as string || 'dashboard')
    } catch { vm.error = 'Sorry' }
  }
  return vm
}
export type LoginCtrl = ReturnType<typeof LoginCtrl>
