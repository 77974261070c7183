import { computed, nextTick, reactive, shallowRef } from 'vue'
import { leavePage } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS, isVelmont } from '@/core/edition'
import { pageOpens } from '@/core/guard/pathOpens'
import { leaveFor, openPage, openPath } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { RootScope, Services } from '@/core/orvia'
import { router } from '@/core/router'
import { runController } from '@/core/screens'
import { isSafeAddress } from '@/core/native/isSafeAddress'
import { openAddress } from '@/core/native/openAddress'
import { whenSent } from '@/core/sending/sending'
import { areaOf } from './areaOf'
import { destinationOf, isDestination } from './destinations'
import type { Destination } from './destinations'
import { firstReadableArea } from './firstReadableArea'
import { covidCard, heroSlides } from './heroCarousel'
import type { HeroSlide } from './heroCarousel'
import { isMenuActive } from './isMenuActive'
import type { ClientMenuItem, Deed, MenuItem, MenuKey } from './menuItem'
import { desktopList, mobileList } from './menuLists'
import { lacksSettings, readMenuSources, viewerOf } from './menuSources'
import type { MenuSources } from './menuSources'
import { mergeClientMenu } from './mergeClientMenuItem'
import { standsWithMenu } from './standsWithMenu'
import { startIsChosen } from './startIsChosen'
import { getStaticMenuItems, home } from './staticMenu'
import { userPrefillData } from './userPrefillData'

const { CONNECT_MYCHART_MODAL_TEXT, mainMenuKeys, numericConstants, ROUTE_STATES } = OV_CONSTANTS
/** Pages on which members land without having asked for them. */
const LANDING_PAGES = ['dashboard', ROUTE_STATES.KINFOLD_NO_ACCESS]
type Change = NonNullable<RootScope['latestStateParams']>

/** The main menu, for the side menu, the dashboard and narrow screens. */
export function MenuCtrl(services: Services) {
  const { rootScope } = Orvia
  const { appStorage, commonUtils, deviceService, kinfoldService, mixPanelService } = services

  const sources = shallowRef<MenuSources>()
  const isDashboard = computed(() => commonUtils.isDashboard(rootScope.latestStateParams?.toState.name))
  const currentViewer = () => viewerOf(sources.value ?? {}, isDashboard.value)
  const viewer = computed(currentViewer)
  const isIncomplete = computed(() => !!sources.value && lacksSettings(sources.value))
  const menuLoading = computed(() => !sources.value || !Object.keys(viewer.value.rights).length)

  const items = computed((): MenuItem[] => {
    if (menuLoading.value) return []
    const { is_menu_config_enabled, menu_config } = sources.value!.configurations ?? {}
    return is_menu_config_enabled && menu_config?.length
      ? mergeClientMenu(menu_config as ClientMenuItem[], viewer.value) : getStaticMenuItems(viewer.value)
  })
  const allowedMenuItems = computed(() => mobileList(items.value))

  // Reading what the menu is made of

  let reading: Promise<MenuSources> | undefined
  async function init() {
    const own = reading = readMenuSources(services)
    const read = await own
    // If the app has switched to another member meanwhile, this answer isn't theirs.
    if (own !== reading) return
    sources.value = read
    rootScope.hasWellnessProgram = currentViewer().hasWellnessPrograms
  }
  function forget() {
    reading = undefined
    sources.value = undefined
  }

  // Following the member from page to page

  function onMenuStateChange(change: Change) {
    rootScope.toggle = false
    rootScope.isGuestAccess = appStorage.get('is_guest_session', false)
    if (!standsWithMenu(change)) {
      rootScope.HAS_TABS = false
      return
    }
    services.notificationService.getNotificationCount().catch(() => {})
    whenSent(() => commonUtils.updateNotificationTodoCount())
    void followProfile(change)
    void followSettings()
    if (!startElsewhere(change.toState.name)) void announceTabs(change)
  }

  /** Takes over a profile that the page before may have changed. */
  async function followProfile(change: Change) {
    const profile = await services.profileService.getProfile().catch(() => undefined)
    if (!profile || change !== rootScope.latestStateParams) return
    if (sources.value && sources.value.profile !== profile) sources.value = { ...sources.value, profile }
    // Outside views start anew with each page, so they need these values again.
    commonUtils.publish('user_demographics', userPrefillData(appStorage.get<UserInfo>('user_info'), profile))
    commonUtils.publish('OV_CONSTANTS', OV_CONSTANTS)
  }

  /** Takes over settings that a page has read anew: they decide what the menu offers. */
  async function followSettings() {
    const { dynamicSettingsService } = services
    const settings = await dynamicSettingsService.memberDynamicSettings().catch(() => undefined)
    // After a switch, the answer may be the previous member's.
    if (!settings || settings !== dynamicSettingsService.memberSettings) return
    if (sources.value && sources.value.settings !== settings) sources.value = { ...sources.value, settings }
  }

  /** A setting can switch the tabs off, so they wait for it. */
  async function announceTabs(change: Change) {
    const configurations = await services.dynamicSettingsService.clientConfigurations().catch(() => undefined)
    if (change !== rootScope.latestStateParams) return
    if (configurations) {
      appStorage.set('bottom_tab_disabled', !!configurations.bottom_tab_disabled, {
        expires: numericConstants.SESSION_COOKIE_AGE, expirationUnit: 'seconds',
      })
    }
    Orvia.broadcast('bottomTabSettingUpdated', change)
  }

  /** Leads helpers who see only parts of the record to their first page, once. */
  function startElsewhere(current: string) {
    if (rootScope.hasKFCompleteAccess || startIsChosen.get() || rootScope.isGuestAccess) return false
    const start = firstReadableArea(kinfoldService.getKinfoldSectionPermissions())
    if (!start) return false
    startIsChosen.set(true)
    // Nobody is led away from the dashboard if it is their start, or from a requested page that is open to them.
    if (start === 'dashboard' || (!LANDING_PAGES.includes(current) && pageOpens(current))) return false
    void leaveFor(start)
    return true
  }

  // Clicks

  /** Opens the page at its beginning, even if the member is on it already. */
  function open({ back, event, params, state }: Destination) {
    if (event) mixPanelService.trackEvent(event)
    void leavePage(() => back
      ? openPage(state, params, { endsFlow: true, reload: true, wayBack: back === 'here' ? {} : { back } })
      : leaveFor(state, params, { reload: true }))
  }
  function openLinkInBrowser(url?: string, onPhone: '_system' | '_blank' = '_system') {
    if (!url || !isSafeAddress(url)) return false
    const { inAppBrowserService } = services
    if (deviceService.isMobileApp) {
      inAppBrowserService.openInAppWindow(url, onPhone, undefined, undefined, false, true)
    } else openAddress(url)
    return true
  }
  const openPortal = () => openLinkInBrowser(
    `${viewer.value.client.base_client_url ?? ''}${THEME_CONSTANTS.SSO_URLS?.MESSAGING ?? ''}`, '_blank')

  const openCare = (kind: string) => void leavePage(() => commonUtils.goToSpecialCare(kind))

  const deeds: Record<Deed, () => void> = {
    providerMessages: openPortal,
    liveChat: () => services.loginFactory.liveChat(),
    urgentCare: () => openCare(mainMenuKeys.urgentCare),
    primaryCare: () => openCare(mainMenuKeys.primaryCare),
    emergencyCare: () => openCare(mainMenuKeys.emergencyCare),
  }

  function goToItemPage(key: MenuKey) {
    // Plans and journeys may have changed since the menu was drawn.
    const destination = destinationOf(key, currentViewer())
    if (destination) open(destination)
    else if (Object.hasOwn(deeds, key)) deeds[key as Deed]()
    // The menu stays open for the patient portal and for keys that lead nowhere.
    else if (key === 'patientPortal') return void openPortal()
    else if (!isDestination(key)) return
    rootScope.toggle = false
  }

  function handleClick(
    { default_sub_item_id, disabled, link, on_click, state }: MenuItem, ...events: (string | undefined)[]
  ) {
    if (isVelmont() && !isDashboard.value) rootScope.mixpanelPageName = rootScope.mixpanelSectionName = 'Side Menu'
    for (const event of events) if (event) mixPanelService.trackEvent(event)
    if (disabled) return
    if (link) openLinkInBrowser(link)
    else if (state) goToItemPage(default_sub_item_id || state)
    else if (on_click) void leavePage(on_click)
  }

  /** What a side-menu entry opens in a new tab; an ordinary click goes through `handleClick`. */
  function hrefOf({ default_sub_item_id, disabled, link, state }: MenuItem) {
    if (disabled) return undefined
    if (link) return isSafeAddress(link) ? link : '#/'
    const destination = destinationOf(default_sub_item_id || state, viewer.value)
    return destination && router.stateService.href(destination.state, destination.params) || '#/'
  }

  function openSlide({ opens }: HeroSlide) {
    if (!opens) return
    if (opens === 'connectPatientPortal') {
      const { GET_MEDICAL_RECORD } = CONNECT_MYCHART_MODAL_TEXT
      void services.myChartUtils.openConnectMychartModal(undefined, undefined, GET_MEDICAL_RECORD)
    } else if ('link' in opens) openLinkInBrowser(opens.link)
    else if ('internalUrl' in opens) openPath(opens.internalUrl)
    else open(opens)
  }

  Orvia.listen('isLoggedIn', (isSignedIn) => {
    forget()
    if (isSignedIn) void init()
  })
  // The server's texts have to come in the new language, too.
  Orvia.listen('languageChanged', () => { if (reading) void nextTick(init) })

  if (appStorage.get('auth_token')) void init()
  const follow = () => {
    if (rootScope.latestStateParams) onMenuStateChange(rootScope.latestStateParams)
    // Repeat failed requests, the dashboard's, too: without its answer, programs are missing and nothing says so.
    if (isIncomplete.value || (sources.value && !sources.value.dashboard)) void init()
  }
  router.transitionService.onSuccess({}, follow)
  follow()

  return reactive({
    isDashboard, isIncomplete, menuLoading, init, handleClick, goToItemPage, openSlide, hrefOf,
    close: () => { rootScope.toggle = false },
    allowedMenuItems,
    // A client's own menu may have a home entry already, which ours replaces.
    phoneMenuItems: computed(() => [home(), ...allowedMenuItems.value.filter(({ id }) => id !== home().id)]),
    leftMenuItems: computed(() => desktopList(items.value)),
    dashboardTileCount: computed(() => sources.value?.configurations?.dashboard_tile_count || 6),
    carousalItems: computed(() => menuLoading.value ? [] : heroSlides(viewer.value, sources.value!)),
    covidCard: computed(() => !menuLoading.value && covidCard(viewer.value, sources.value!) || undefined),
    slideInterval: computed(() => sources.value?.features?.hero_carousel_slide_interval ?? 0),
    getItemTitle: ({ title, title_mobile }: MenuItem) =>
      title_mobile && (rootScope.isMobileView || isDashboard.value) ? title_mobile : title,
    isMenuActive: (item: MenuItem) => {
      const { toParams, toState } = rootScope.latestStateParams!
      return isMenuActive(item, { state: toState.name, params: toParams })
    },
    /** An entry wears the colour of the part it leads to. */
    areaOf: ({ state }: MenuItem) => areaOf(destinationOf(state, viewer.value)?.state),
  })
}
export type MenuCtrl = ReturnType<typeof MenuCtrl>

let menu: MenuCtrl | undefined
/** The one menu of the app. It lives as long as the page. */
export const useMenu = () => menu ??= runController(MenuCtrl, { params: {} }).vm as MenuCtrl

declare module '@/core/orvia' {
  interface RootScope {
    HAS_TABS?: boolean
    hasWellnessProgram?: boolean
  }
  interface AppEvents {
    /** The page has opened, and the settings that its tabs depend on have arrived. */
    bottomTabSettingUpdated: [change: Change]
  }
}
