import { reactive } from 'vue'
import { isVelmont } from '@/core/edition'
import { isSameId } from '@/core/isSameId'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import type { ProfileFormRecord } from '../profileForm'

export function MyProfileCtrl({ accountsService, commonUtils, mixPanelService, profileService }: Services, { params }: ScreenInputs) {
  const rights = Orvia.rootScope.kinfoldSectionPermissions?.profileSettings
  const trackVelmont = (event: string) => { if (isVelmont()) mixPanelService.trackEvent(event) }

  async function load() {
    const [profile, genders] = await Promise.all([
      profileService.prePopulateProfile<ProfileFormRecord>(),
      // Without the gender choices everything else can still be read.
      accountsService.getGenderChoices().catch(() => []),
    ])
    return { ...profile, gender: genders.find(({ id }) => isSameId(id, profile.gender))?.display_text }
  }

  commonUtils.updateMixpanelText('Settings', 'My Profile')
  const vm = reactive({
    mayRead: !!rights?.read,
    mayEdit: !!rights?.all,
    hasBack: commonUtils.isBack({ params }),
    profile: rights?.read ? loading(load) : undefined,

    editProfile() {
      trackVelmont('Clicked Edit Profile')
      void openPage('edit_profile')
    },
    goBack() {
      trackVelmont('Clicked Back')
      void leadBack('dashboard', {}, rights?.read ? {} : { to: {} })
    },
  })
  // Load the profile again once a change or picture that was still on its way is saved.
  Orvia.listen('updateKinfoldSwitchData', () => { void vm.profile?.load() })
  return vm
}
export type MyProfileCtrl = ReturnType<typeof MyProfileCtrl>
