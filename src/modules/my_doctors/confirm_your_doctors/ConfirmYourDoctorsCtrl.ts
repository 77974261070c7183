import { computed, reactive } from 'vue'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import { leadBack, leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'

/** Asks which providers in the client's data are really the member's. */
export function ConfirmYourDoctorsCtrl(
  { confirmYourDoctorService, dynamicSettingsService, mixPanelService }: Services, { params }: ScreenInputs,
) {
  const isOnboardingFlow = params.onboardingFlow === true
  const providers = loading(() => confirmYourDoctorService.getDoctorsToConfirm())
  // A failure becomes `undefined`, which `submit` takes as a cue to ask again through the cache
  // refresh.
  const settings = dynamicSettingsService.memberDynamicSettings().catch(() => undefined)
  const vm = reactive({
    isOnboardingFlow, providers,
    /** Reward for the answers; some clients give none. */
    points: Number(params.points) || 0,
    clientName: '',
    /** By index in the list, as a facility and a person may share an id. */
    answers: {} as Record<number, boolean>,
    isComplete: computed((): boolean => !!providers.data?.length && providers.data.every((_, place) => place in vm.answers)),
    saving: sending(() => translate(
      'An error occurred while updating the doctors. Please try to refresh the screen. If you continue to have an issue, please try again later.'), { mayRepeat: true }),
    answer, submit, goBack,
    skip: () => { void leaveFor('dashboard') },
  })

  function answer(place: number, isOwn: boolean) {
    // `submit` has already built its request from the answers, so a change during sending would
    // show something that wasn't sent.
    if (vm.saving.isSending) return
    mixPanelService.trackEvent(`Onboarding - ${isOwn ? 'Confirm' : 'Decline'} Doctor ${providers.data![place]!.id}`)
    vm.answers[place] = isOwn
  }

  function submit() {
    const all = providers.data!
    // Facilities and people go into separate maps because they may share a `member_provider_id`.
    // With 400 for both, a single map would keep just the later answer. An unanswered position
    // would put `undefined` under its key.
    const answersOf = (isFacility: boolean) => Object.fromEntries(all.flatMap(({ is_facility, member_provider_id }, place) =>
      !!is_facility === isFacility ? [[member_provider_id, vm.answers[place]!]] : []))
    const body = { member_practices: answersOf(true), member_physicians: answersOf(false) }
    // The first provider answered with yes, for the next screen. It is `undefined` if all were
    // declined.
    const first = all.find((_, place) => vm.answers[place])
    void vm.saving.send(async () => {
      // Read the settings before sending: afterwards they no longer show whether this was the member's first to-do.
      const known = await settings ?? await dynamicSettingsService.refreshMemberDynamicSettingsCache().catch(() => undefined)
      await confirmYourDoctorService.confirmDoctors(body)
      // If neither request gave settings, nothing is known, and that doesn't count as a first
      // to-do.
      const isFirstToDo = !!known && !known.member_info?.is_first_onboarding_todo_completed
      if (isFirstToDo) dynamicSettingsService.refreshMemberDynamicSettingsCache().catch(() => {})
      return isFirstToDo
    }, (isFirstToDo) => isFirstToDo ? leaveFor('nice_work', {
      onboardingFlow: isOnboardingFlow, points: String(vm.points), providerId: first?.provider_id, isFacility: first?.is_facility,
    }, { replace: true }) : leaveFor('todo_page', {}, { replace: true }))
  }

  function goBack() {
    mixPanelService.trackEvent('Onboarding - Select Your Doctor Go Back')
    void leadBack('dashboard')
  }

  // Missing or null points lead on to the dashboard; points of 0 don't.
  if (params.points == null) void leadOn('dashboard')
  void settings.then((known) => { vm.clientName = known?.client_info?.display_name ?? '' })
  return vm
}
export type ConfirmYourDoctorsCtrl = ReturnType<typeof ConfirmYourDoctorsCtrl>
