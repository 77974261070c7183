/*
 * Drives a support page that switches between two menus. What shows is computed from one reactive
 * `vm`: `load` fills in the client's settings, and `show` then decides which list is visible and
 * keeps the address in step with it. Later switches come from the buttons through `turnTo`, from
 * "Back" through `goBack`, and from the address through a watcher. Until `load` has finished,
 * `hasClientList` is false, so nothing may rely on it earlier.
 */
import { computed, nextTick, reactive, watch } from 'vue'
import { backBySteps, isBackAtStep } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont, THEME_CONSTANTS } from '@/core/edition'
import { focusPage } from '@/core/focusPage'
import { pageOpens } from '@/core/guard/pathOpens'
import { latest } from '@/core/latest'
import { openAddress } from '@/core/native/openAddress'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import type { MemberSettings } from '@/core/settings/records'
import { translate } from '@/core/texts/texts'
import { titlePage } from '@/core/titlePage'
import { readWayBack } from '@/core/wayBack'
import { visitClientPortal } from '@/shared/commonUtils/member/openClientPortalLink'

/**
 * `items` drops the entries whose `isHidden` is true, and `tap` ignores what `action` returns.
 */
export interface SupportMenuItem { text: string, iconClass: string, isHidden?: boolean, action(): unknown }

const { MODAL_SIZE, TELADOC_SLUG_NAME_MAP, templateUrls, USER_INTERACTIONS } = OV_CONSTANTS
const IN_CLIENT_LIST = 'How can we help today? Search for answers in the Knowledge Center, or get support for your app or Larkfield questions.'
const IN_APP_LIST = 'Find FAQs and more in the Knowledge Center. Feel free to reach out if you have questions for the app support team!'

/** Two lists of ways to get help: the client's own, where it has one, and behind it the app's. */
export function SupportCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, dynamicSettingsService, kinfoldService, loginFactory, mixPanelService, userInteractionService } = services
  const { rootScope } = Orvia
  const isLarkfield = THEME_CONSTANTS.APP_PORTAL === 'larkfield'
  // This is a function because `params` can change while the page is open. `String` lets the
  // boolean true and the text "true" count alike; a missing value becomes "undefined" and so means
  // no.
  const wantsClientList = () => String(params.showOther) === 'true'
  // Returns a function that opens the page later, so it can serve directly as an `action`. To open
  // a page at once, the result has to be called too, as the urgent care entry does.
  const goTo = (state: string, to = {}) => () => openPage(state, to)

  // The computed values read `vm` itself, so they state their return types; otherwise TypeScript
  // would have to infer the type of `vm` from itself.
  const vm = reactive({
    isLoading: true,
    client: {} as NonNullable<MemberSettings['client_info']>,
    /** Whether the client has its own list, and whether that shows. */
    hasClientList: false,
    showOther: wantsClientList(),
    /** The member has come to the app's list from the client's. */
    isBehind: isBackAtStep(),
    isLarkfield,
    items: computed((): SupportMenuItem[] => (vm.showOther ? clientItems() : appItems()).filter(({ isHidden }) => !isHidden)),
    title: computed((): string => {
      if (vm.showOther) return commonUtils.getTranslatedTitle('support')
      return translate(isVelmont() ? 'Technical Support' : 'App Support')
    }),
    image: computed((): string => THEME_CONSTANTS.THEME_URLS[isLarkfield && !vm.showOther ? 'support_image_2' : 'support_image']),
    subHeading: computed((): string => isLarkfield ? translate(vm.showOther ? IN_CLIENT_LIST : IN_APP_LIST) : ''),
    canGoBack: computed((): boolean => (vm.hasClientList && !vm.showOther) || !!readWayBack().back),
    goBack, tap,
  })

  // Runs inside the computed `items`, so the labels and hidden entries follow `vm.client` once the
  // settings arrive.
  function appItems(): SupportMenuItem[] {
    const email = {
      text: translate(vm.client.client_specific_support_enabled ? 'Email App Support' : 'Email Us'),
      iconClass: 'icon-communication-mail', isHidden: !pageOpens('support_email'), action: goTo('support_email'),
    }
    const others = [
      { text: translate('Knowledge Center'), iconClass: 'icon-books', action: goTo('knowledge_center') },
      {
        text: translate('Live Chat'), iconClass: 'icon-communication-chatsecondary', isHidden: rootScope.liveChatDisabled,
        action: () => loginFactory.liveChat(),
      },
    ]
    const call = {
      text: translate('Schedule a Call'), iconClass: 'icon-communication-phone', isHidden: !pageOpens('support_schedule_call'),
      action: goTo('support_schedule_call'),
    }
    // Velmont shows Knowledge Center, Live Chat, email, call; the other editions move email to the
    // front.
    return isVelmont() ? [...others, email, call] : [email, ...others, call]
  }

  function clientItems(): SupportMenuItem[] {
    // The empty text can only show up before `load` has finished, when the address may already ask
    // for the client's list. Afterwards this list appears only if the button has a text, because
    // `hasClientList` depends on it.
    const appSupport = (iconClass: string) =>
      ({ text: vm.client.other_support_button_text ?? '', iconClass, action: () => turnTo(false) })
    if (isVelmont()) return velmontItems(appSupport('icon-communication-counselor'))
    return [
      { text: translate('Knowledge Center'), iconClass: 'icon-books', action: goTo('knowledge_center') },
      appSupport('icon-info'),
      { text: translate('Other Help Topics'), iconClass: 'icon-list', action: goTo('other_support_section') },
    ]
  }

  function velmontItems(appSupport: SupportMenuItem): SupportMenuItem[] {
    const { client_support_email, disable_claims_financials_page, display_name, telemedicine_partners: partners } = vm.client
    const partner = partners?.find(({ name }) => name === TELADOC_SLUG_NAME_MAP.velmont_health_on_demand_visits)
    // This flag hides the provider, urgent care and billing entries; app support and the client's
    // email don't depend on it.
    const isHidden = rootScope.isVelmontVaccine
    // A setting that is missing counts as "not disabled", since the negation turns undefined into
    // true.
    const seesClaims = commonUtils.hasClaimsSectionPermission(kinfoldService.getKinfoldSectionPermissions(), !disable_claims_financials_page)
    return [
      appSupport,
      {
        text: translate('Email [[clientName]]', { clientName: display_name }), iconClass: 'icon-communication-mail',
        isHidden: !client_support_email, action: () => openAddress(`mailto:${client_support_email}`, '_self'),
      },
      {
        text: translate('Contact my provider'), iconClass: 'icon-stethoscope', isHidden,
        action() {
          mixPanelService.trackEvent('Support - App Support - Clicked Contact My Providers')
          return visitClientPortal(THEME_CONSTANTS.SSO_URLS?.MESSAGING)
        },
      },
      {
        text: translate('Virtual urgent care'), iconClass: 'icon-firstaid',
        isHidden: isHidden || !partner || !pageOpens('virtual_health_program'),
        // `partner` is certain to exist here, because the entry is hidden without one.
        action() {
          mixPanelService.trackEvent(`Support - Virtual urgent care - Clicked ${partner!.raw_name}`)
          return goTo('virtual_health_program', { id: partner!.id })()
        },
      },
      {
        text: translate('Billing questions'), iconClass: 'icon-finance-money', isHidden: isHidden || !seesClaims,
        action: goTo('billing_insurance'),
      },
    ]
  }

  // Both flags are limited by `hasClientList`. If the address says `showOther=true` but the client
  // has no list, `showOther` becomes false and the address is corrected to match. The comparison
  // before writing avoids needless changes to the address, and the same comparison in the watcher
  // keeps the two from triggering each other endlessly.
  function show(clientList: boolean, isBehind = false) {
    vm.showOther = clientList && vm.hasClientList
    vm.isBehind = isBehind && vm.hasClientList && !vm.showOther
    if (wantsClientList() !== vm.showOther) void noteInAddress({ showOther: vm.showOther })
  }

  /** The pressed button disappears, so the focus moves to the top of the page. */
  function turnTo(clientList: boolean) {
    // Turning to the app's list marks it as lying behind the client's, so that "Back" can return;
    // turning to the client's list clears that mark.
    show(clientList, !clientList)
    // Waits for the new list to be rendered before moving the focus.
    void nextTick(focusPage)
  }

  // The action starts first and isn't awaited, so the click is tracked even while a page is still
  // opening.
  function tap({ action, text }: SupportMenuItem) {
    action()
    mixPanelService.trackEvent(`Clicked ${text}`)
    if (isVelmont()) commonUtils.updateMixpanelText('Support', text)
  }

  function goBack() {
    mixPanelService.trackEvent('Clicked Back')
    if (isVelmont()) commonUtils.updateMixpanelText('Support', 'Support')
    // Only the app's list of a client that has its own leads back to the other list. In the other
    // cases "Back" leaves for the dashboard.
    if (!vm.hasClientList || vm.showOther) return void leadBack('dashboard')
    turnTo(true)
  }

  async function load(newest = latest()) {
    // If the client's settings can't be loaded, the app's list shows.
    const settings = await newest(dynamicSettingsService.memberDynamicSettings().catch(() => undefined))
    // After a failed request `client` is empty, so `hasClientList` is false and `show` falls back
    // to the app's list. `hasClientList` must be set before `show`, which reads it. Passing on
    // `vm.isBehind` keeps what `isBackAtStep` found at the start.
    vm.client = settings?.client_info ?? {}
    vm.hasClientList = !!vm.client.other_support_button_text
    show(wantsClientList(), vm.isBehind)
    vm.isLoading = false
  }

  function introduce() {
    // The flag lives on the service, not in this controller, so the dialog doesn't open again when
    // the page is revisited. It is set before opening, without waiting for the dialog.
    if (userInteractionService.openedSupportHelpModal || isVelmont()) return
    userInteractionService.openedSupportHelpModal = true
    void userInteractionService.openExplainerModal(USER_INTERACTIONS.SHOW_HELP_SECTION_EXPLAINER_MODAL, {
      templateUrl: templateUrls.simpleExplainerModal, controller: 'HelpExplainerModalCtrl', size: MODAL_SIZE.SIZE_400,
    })
  }

  if (isVelmont()) commonUtils.updateMixpanelText('Support', 'Support')
  // "Support" in the menu only changes `showOther` when this page is open.
  watch(() => params.showOther, () => { if (wantsClientList() !== vm.showOther) show(wantsClientList()) })
  // While the settings load, `hasClientList` is still false and `goBack` would lead to the
  // dashboard, so loading is excluded here as well.
  backBySteps(() => vm.isLoading || !vm.isBehind, goBack)
  titlePage(() => vm.title)
  void load()
  introduce()
  return vm
}
export type SupportCtrl = ReturnType<typeof SupportCtrl>
