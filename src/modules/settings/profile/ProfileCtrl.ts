import { computed, nextTick, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { latest } from '@/core/latest'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import type { Markup } from '@/core/texts/markup'
import { translateMarkup } from '@/core/texts/markup'
import { getCurrentOrProposedLanguage } from '@/core/texts/texts'
import type { NotificationSettingCategory } from '../notifications/notificationService'
import { privacySettings } from '../privacy_security/privacySettings'
import { quickLogin } from '../privacy_security/quickLogin'
import { secondStep } from '../privacy_security/secondStep'
import { demoAccount } from './demoAccount'

const { FORBIDDEN_CODE } = OV_CONSTANTS.settings
const SECTIONS: Record<string, string> = { notification_settings: 'Notifications', security: 'Privacy & Security' }
const LANGUAGE_CHECKED = 'userLangCheck'
/** Children up to this age have no second step. */
const CHILDHOOD_ENDS = 12
/** Keeps the section that was asked for clear of the page header. */
const HEADER_HEIGHT = 150

/** The settings, and behind them the pages for notifications and for privacy. Each of the three shows its part. */
export function ProfileCtrl(services: Services, { params }: ScreenInputs) {
  const {
    accountsService, appStorage, commonUtils, dynamicSettingsService, kinfoldFactory, kinfoldService, loginFactory,
    mixPanelService, myChartUtils, notificationService, profileService, twoFactorAuthService,
  } = services
  const page = router.globals.current.name!
  const user = appStorage.get<UserInfo>('user_info')
  const newest = latest()
  const { back } = commonUtils.decodeParams(params.params)

  const vm = reactive({
    isLoading: true,
    /** The settings beside the profile are all there. */
    isComplete: false,
    member: undefined as MemberProfile | undefined,
    settings: {} as Awaited<ReturnType<typeof dynamicSettingsService.memberDynamicSettings>>,
    categories: undefined as NotificationSettingCategory[] | undefined,
    languageSwitcherDisabled: false,
    /** Of a load or request, and of a switch. */
    apiError: undefined as string | Markup | undefined,
    toggleError: undefined as Markup | undefined,

    hasBack: !!back && (page === 'profile' || back !== 'login'),
    isDemoUser: appStorage.get('is_demo_user') === true,
    isMyChartConnected: myChartUtils.isMyChartConnected(),
    userLanguage: computed(() => OV_CONSTANTS.NATIVE_LANGUAGES_MAP[commonUtils.getCurrentLanguageCode()]),

    goBack, logout, changeLanguage, toggleUserNotificationPreference, triggerMixpanelEvent,
    redirectToPage: (state: string) => { void commonUtils.goToState(state, {}, page, params) },
  })
  const parts = {
    ...demoAccount(vm, services),
    privacy: privacySettings(services, refused),
    secondStep: secondStep(services, () => { vm.apiError = undefined }, fail),
    quickLogin: quickLogin(services),
  }

  function triggerMixpanelEvent(event: string) { mixPanelService.trackEvent(event) }
  function refused(text: string) { vm.toggleError = translateMarkup(text) }
  function fail(error: unknown, text = 'An error occurred while loading data. Please contact us at [[email]].') {
    if (commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)) return
    vm.apiError = translateMarkup(text)
  }

  function goBack() {
    if (isVelmont()) mixPanelService.trackEvent('Clicked Back')
    void commonUtils.goBackToState(params.params, page === 'profile' ? 'dashboard' : 'profile')
  }

  async function load() {
    try {
      const member = await newest(profileService.getProfile())
      vm.member = member
      parts.privacy.load(member)
      if (isInAnotherLanguage(member)) return void router.stateService.reload()

      const mayAskForSecondStep = (user?.age ?? 0) > CHILDHOOD_ENDS
        && kinfoldService.getKinfoldSectionPermissions().restrictedSection?.read
      const [settings, categories, status] = await newest(Promise.all([
        dynamicSettingsService.memberDynamicSettings(),
        kinfoldService.hasNotificationSectionAccess ? notificationService.getNotificationSettings() : undefined,
        mayAskForSecondStep ? twoFactorAuthService.get2FAStatus() : undefined,
      ]))
      vm.settings = settings
      vm.categories = categories?.map(({ notifications, ...category }) => ({
        ...category,
        notifications: notifications.map((notification) => ({
          ...notification,
          // At most two switches, the second way to be told first.
          delivery_types: notification.delivery_types
            .filter(({ delivery_name }) => delivery_name !== 'Internal').slice(0, 2).reverse(),
        })),
      }))
      parts.secondStep.load(status)
      vm.isComplete = true
    } catch (error) {
      if ((error as ApiError).status === FORBIDDEN_CODE && !kinfoldService.isOriginalUser()) void leaveAccount()
      fail(error)
    }
    vm.isLoading = false
    await nextTick()
    const section = document.getElementById(String(params.jumpToSectionId))
    if (section) window.scrollBy(0, section.getBoundingClientRect().top - HEADER_HEIGHT)
  }

  /** Once on each device the screen starts again, when the member has chosen another language elsewhere. */
  function isInAnotherLanguage({ user: { language } = {} }: MemberProfile) {
    if (localStorage.getItem(LANGUAGE_CHECKED) === 'true' || language === getCurrentOrProposedLanguage()) return false
    localStorage.setItem(LANGUAGE_CHECKED, 'true')
    return true
  }

  /** The account isn't shared any more: back to one's own. */
  async function leaveAccount() {
    const [own] = await newest(kinfoldService.getKinfoldSwitchChoices())
    if (!own) return
    await kinfoldFactory.switchToKFOnSpecificState(
      vm, own.username, 'isLoading', { name: 'kinfold', params: { params: commonUtils.encodeParams({ tab: 'family' }) } })
  }

  /** The switch keeps its new position, whatever the answer. */
  async function toggleUserNotificationPreference(
    name: string, type: NotificationSettingCategory['notifications'][number]['delivery_types'][number],
  ) {
    vm.toggleError = undefined
    triggerMixpanelEvent(`Clicked ${name} ${type.delivery_name} Toggle`)
    try {
      await notificationService.updateNotificationPreference(type.user_notification_preference_id, { is_on: type.is_on })
    } catch {
      refused('An error occurred while updating notification preference. Please contact us at [[email]].')
    }
  }

  async function changeLanguage() {
    const id = commonUtils.getCurrentLanguageCode()
    const language = id === 'en' ? 'es' : 'en'
    try { await newest(profileService.setUserLanguage(language)) } catch { return }
    await newest(commonUtils.changeLanguage(language))
    mixPanelService.trackEvent('Language Changed', { id })
    kinfoldService.resetKinfold()
    kinfoldService.refreshKinfoldSwitchChoices().catch(() => {})
  }

  function logout() {
    accountsService.logout()
    mixPanelService.trackEvent('User Logged Out')
    loginFactory.endChat()
  }

  if (params.editProfile) {
    // It stands for itself in the way back, or "Back" would open the form again.
    const { editProfile: _, ...own } = params
    void commonUtils.goToState('edit_profile', {}, page, own, undefined, false, false, { location: 'replace' })
    return Object.assign(vm, parts)
  }
  commonUtils.updateMixpanelText('Settings', SECTIONS[page] ?? 'Settings')
  dynamicSettingsService.anonymousDynamicSettings()
    .then(({ language_switcher_disabled }) => { vm.languageSwitcherDisabled = !!language_switcher_disabled }, () => {})
  void load()
  return Object.assign(vm, parts)
}
export type ProfileCtrl = ReturnType<typeof ProfileCtrl>
