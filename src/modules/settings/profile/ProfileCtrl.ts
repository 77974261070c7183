import { computed, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { allSent, sending, sentBeforeSignOut, whenSent } from '@/core/sending/sending'
import type { MemberSettings } from '@/core/settings/records'
import { inBrowser } from '@/core/storage/stored'
import { getCurrentOrProposedLanguage } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import { whileHere } from '@/core/whileHere'
import { kinfoldMembers } from '@/shared/commonUtils/member/kinfoldMembers'
import type { NotificationSettingCategory } from '../notifications/notificationService'
import { privacySettings } from '../privacy_security/privacySettings'
import { quickLogin } from '../privacy_security/quickLogin'
import { secondStep } from '../privacy_security/secondStep'
import { demoAccount } from './demoAccount'

const { FORBIDDEN_CODE } = OV_CONSTANTS.settings
const SECTIONS: Record<string, string> = { notification_settings: 'Notifications', security: 'Privacy & Security' }
const isLanguageChecked = inBrowser<boolean>('userLangCheck', 'device')
/** Children up to this age have no two-factor authentication. */
const CHILDHOOD_ENDS = 12
/** Pixels that the header covers above the section that the page scrolls to. */
const HEADER_HEIGHT = 150

/** Serves three pages: the settings, and behind them notifications and privacy. */
export function ProfileCtrl(services: Services, { params }: ScreenInputs) {
  const {
    accountsService, appStorage, commonUtils, dynamicSettingsService, kinfoldFactory, kinfoldService, loginFactory,
    mixPanelService, notificationService, profileService, twoFactorAuthService,
  } = services
  const page = router.globals.current.name!
  const user = appStorage.get<UserInfo>('user_info')
  const here = whileHere()
  const { back } = readWayBack()

  const vm = reactive({
    member: undefined as MemberProfile | undefined,
    /** Loads what the three pages need. Parts that have arrived show even if others fail. */
    page: loading(load),
    settings: undefined as MemberSettings | undefined,
    categories: undefined as NotificationSettingCategory[] | undefined,
    languageSwitcherDisabled: false,
    // If the platform refuses the change, the language stays as it is, without a message.
    languageChange: sending(() => undefined),
    hasBack: !!back && (page === 'profile' || back !== 'login'),
    isDemoUser: appStorage.get('is_demo_user') === true,
    userLanguage: computed(() => OV_CONSTANTS.NATIVE_LANGUAGES_MAP[commonUtils.getCurrentLanguageCode()]),

    isLoggingOut: false,
    goBack, logout, changeLanguage,
    redirectToPage: (state: string) => { void openPage(state) },
  })
  const parts = {
    demo: demoAccount(services),
    privacy: privacySettings(services),
    secondStep: secondStep(services),
    quickLogin: quickLogin(services),
  }

  function goBack() {
    if (isVelmont()) mixPanelService.trackEvent('Clicked Back')
    void leadBack(page === 'profile' ? 'dashboard' : 'profile')
  }

  async function load() {
    // With `editProfile` the page only leads on to the form, so loading never ends.
    if (params.editProfile) return new Promise<never>(() => {})
    // A switch that was pressed on an earlier visit may still be on its way, so wait for it before loading.
    if (page !== 'profile') await here(allSent())
    try {
      const member = vm.member = await here(profileService.getProfile())
      parts.privacy.load(member)
      if (isInAnotherLanguage(member)) {
        void router.stateService.reload()
        return new Promise<never>(() => {})
      }
      const mayAskForSecondStep = (user?.age ?? 0) > CHILDHOOD_ENDS
        && kinfoldService.getKinfoldSectionPermissions().restrictedSection?.read
      await here(Promise.all([
        dynamicSettingsService.memberDynamicSettings().then((settings) => { vm.settings = settings }),
        kinfoldService.hasNotificationSectionAccess
          && notificationService.getNotificationSettings().then((categories) => { vm.categories = categories }),
        mayAskForSecondStep && twoFactorAuthService.get2FAStatus().then(parts.secondStep.load),
      ]))
      return true
    } catch (error) {
      if ((error as ApiError).status === FORBIDDEN_CODE && !kinfoldService.isOriginalUser()) void leaveAccount()
      throw error
    }
  }

  /** Whether the member has chosen another language elsewhere, so that the page has to reload. True only once on each device. */
  function isInAnotherLanguage({ user }: MemberProfile) {
    if (isLanguageChecked.get() || user?.language === getCurrentOrProposedLanguage()) return false
    isLanguageChecked.set(true)
    return true
  }

  /** The account is no longer shared with the member, so this switches back to their own. */
  async function leaveAccount() {
    const [own] = kinfoldMembers.get() ?? await here(kinfoldService.getKinfoldSwitchChoices())
    if (own) await kinfoldFactory.switchToKFOnSpecificState(
      { isLoading: true }, own.username, 'isLoading', { name: 'kinfold', params: { tab: 'family' } })
  }

  function changeLanguage() {
    const id = commonUtils.getCurrentLanguageCode()
    const language = id === 'en' ? 'es' : 'en'
    return vm.languageChange.send(async () => {
      await profileService.setUserLanguage(language)
      await commonUtils.changeLanguage(language)
      // If the texts of the new language failed to load, the app is still in the old one.
      if (commonUtils.getCurrentLanguageCode() !== language) return
      mixPanelService.trackEvent('Language Changed', { id })
      kinfoldService.resetKinfold()
      kinfoldService.refreshKinfoldSwitchChoices().catch(() => {})
    })
  }

  async function logout() {
    if (vm.isLoggingOut) return
    vm.isLoggingOut = true
    await sentBeforeSignOut()
    mixPanelService.trackEvent('User Logged Out')
    accountsService.logout()
    loginFactory.endChat()
  }

  if (params.editProfile) {
    // "Back" leads to the profile; with `editProfile` it would open the form again.
    void openPage('edit_profile', {}, { replace: true, wayBack: { params: { editProfile: undefined } } })
    return Object.assign(vm, parts)
  }
  commonUtils.updateMixpanelText('Settings', SECTIONS[page] ?? 'Settings')
  dynamicSettingsService.anonymousDynamicSettings()
    .then(({ language_switcher_disabled }) => { vm.languageSwitcherDisabled = !!language_switcher_disabled }, () => {})
  // If changes were still being sent, load again once they have arrived. The pages for
  // notifications and for privacy don't need this: their `load` waits for the changes first.
  if (page === 'profile') whenSent(() => vm.page.load())
  // The section must be rendered before the page scrolls to it.
  watch(() => vm.page.data, () => {
    const section = document.getElementById(String(params.jumpToSectionId))
    if (section) window.scrollBy(0, section.getBoundingClientRect().top - HEADER_HEIGHT)
  }, { flush: 'post' })
  return Object.assign(vm, parts)
}
export type ProfileCtrl = ReturnType<typeof ProfileCtrl>
