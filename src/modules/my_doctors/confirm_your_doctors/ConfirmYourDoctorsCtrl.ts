import { computed, reactive } from 'vue'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import type { ProviderToConfirm } from './confirmYourDoctorService'

/** The member says which of the providers that the client names are theirs. */
export function ConfirmYourDoctorsCtrl(
  { commonUtils, confirmYourDoctorService, dynamicSettingsService, mixPanelService }: Services, { params }: ScreenInputs,
) {
  const newest = latest()
  const isOnboardingFlow = params.onboardingFlow === true
  const providers = loading(() => confirmYourDoctorService.getDoctorsToConfirm())
  const settings = dynamicSettingsService.memberDynamicSettings().catch(() => undefined)
  const vm = reactive({
    isOnboardingFlow, providers,
    points: params.points as string | undefined,
    clientName: '',
    answers: {} as Record<number, boolean>,
    isComplete: computed((): boolean => !!providers.data?.length && providers.data.every(({ id }) => id in vm.answers)),
    isSaving: false,
    hasFailed: false,
    answer, submit, goBack,
    skip: () => { void commonUtils.goToState('dashboard') },
  })

  function answer({ id }: ProviderToConfirm, isOwn: boolean) {
    mixPanelService.trackEvent(`Onboarding - ${isOwn ? 'Confirm' : 'Decline'} Doctor ${id}`)
    vm.answers[id] = isOwn
  }

  async function submit() {
    if (!vm.isComplete || vm.isSaving) return
    const all = providers.data!
    const answersOf = (isFacility: boolean) => Object.fromEntries(all.filter(({ is_facility }) => is_facility === isFacility)
      .map(({ id, member_provider_id }) => [member_provider_id, vm.answers[id]!]))
    vm.hasFailed = false
    vm.isSaving = true
    try {
      await newest(confirmYourDoctorService.confirmDoctors({ member_practices: answersOf(true), member_physicians: answersOf(false) }))
    } catch {
      vm.hasFailed = true
      vm.isSaving = false
      return
    }
    const known = await newest(settings)
    if (known?.member_info?.is_first_onboarding_todo_completed) return void commonUtils.goToState('todo_page')
    const first = all.find(({ id }) => vm.answers[id])
    void dynamicSettingsService.refreshMemberDynamicSettingsCache()
    void commonUtils.goToState('nice_work', {
      onboardingFlow: isOnboardingFlow, points: vm.points, providerId: first?.provider_id, isFacility: first?.is_facility,
    })
  }

  function goBack() {
    mixPanelService.trackEvent('Onboarding - Select Your Doctor Go Back')
    void commonUtils.goBackToState(params.params, 'dashboard')
  }

  if (vm.points === undefined || vm.points === null) vm.skip()
  void settings.then((known) => { vm.clientName = known?.client_info?.display_name ?? '' })
  return vm
}
export type ConfirmYourDoctorsCtrl = ReturnType<typeof ConfirmYourDoctorsCtrl>
