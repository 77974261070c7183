/*
 * Decides what a profile offers around the member's medical records, and carries it out. The state
 * is a provider and its status, set together by `show`; the code, the notice, the buttons and the
 * permission checks are computed from them and follow each change. `begin` moves the status on
 * after a first mark, and may be called before `show`, in which case it is made up for later.
 * `getRecords` then picks one of several ways to the records, depending on the portal and the
 * edition.
 */
import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { latest } from '@/core/latest'
import { leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import { translate } from '@/core/texts/texts'
import type { CardActionSection } from '@/shared/doctor_card/providerCardDetails'
import type { MrcStatus } from '../recordConnections'

/**
 * The two tab keys are taken by position, so the order of that list matters here.
 */
const {
  ACCUMULATED_DOCTOR_PROFILE_STATUS: STATUS, DOCTORS_MIXPANEL_TEXT, IFRAMEKEYS, MEDICAL_RECORDS_TAB_KEY: [PROVIDERS, LABS],
  MYCHART_DATATILE_STATE,
} = OV_CONSTANTS
const TILE_EVENT = `${DOCTORS_MIXPANEL_TEXT} - Doctor Profile - Clicked `

export interface ConnectedProvider {
  /** For a lab, the id of its parent organisation. */
  id: number
  name: string
  /**
   * Decides which fields of the status count: `mrc_status` and `if_unauthorized` for facilities,
   * `accumulated_status` and the location map for others.
   */
  isFacility: boolean
  isLab: boolean
  /**
   * Preferred providers get no notice, but their buttons stay.
   */
  isPreferred: boolean
}

/**
 * `onClick` may be set while `link` is missing, namely when the member may not change doctors.
 */
interface Notice { type: 'information' | 'success' | 'warning' | 'danger', text: string, link?: string, onClick?: () => unknown }

/** The part of a profile that gets the member's records from the provider. */
export function recordsOfProfile(services: Services, isWithinFlow: boolean) {
  const {
    $featureFlags, commonUtils, dynamicSettingsService, imageCache, mixPanelService, mrcUtils, myChartUtils, profileService,
  } = services
  // Read once when the profile is set up; a flag that changes later has no effect on this one.
  const usesService = !!$featureFlags.fetchedFeatureFlags.useProviderSearchService
  /** Velmont only, with the second search: records come through a hub of several organisations. */
  const hasHub = isVelmont() && usesService
  const newest = latest()
  imageCache.precache(OV_CONSTANTS.images.authorize_release)
  // The computed values refer to `vm` and to `is`, which is declared only after it. That works
  // because they are first evaluated when read, so nothing may read them before `is` exists. For
  // providers a single unauthorized location makes `isUnauthorized` true, and an empty map makes
  // it false. `isOffered` needs an unconnected status, and for plain NOT_CONNECTED also something
  // left to authorize.
  const vm = reactive({
    provider: undefined as ConnectedProvider | undefined,
    status: undefined as MrcStatus | undefined,
    isWithinFlow, isNoticeClosed: false,
    code: computed((): number | undefined => vm.provider?.isFacility ? vm.status?.mrc_status : vm.status?.accumulated_status),
    isUnauthorized: computed((): boolean => vm.provider?.isFacility
      ? !!vm.status?.if_unauthorized : !!vm.status?.location_mrc_support_map.some(({ is_authorized }) => !is_authorized)),
    hasPortal: computed((): boolean => !!vm.status?.is_mychart_enabled && myChartUtils.isMyChartConnected()),
    isUnconnected: computed((): boolean => is(STATUS.NOT_CONNECTED, STATUS.PROVIDER_NOT_CONNECTED)),
    isOffered: computed((): boolean => mayChange('doctors') && !hasHub && !vm.hasPortal && vm.isUnconnected
      && (vm.isUnauthorized || is(STATUS.PROVIDER_NOT_CONNECTED))),
    needsCredentials: computed((): boolean => is(STATUS.NEED_CREDENTIALS, STATUS.NEED_CREDENTIALS_NO_PORTAL)),
    notice: computed((): Notice | undefined => isWithinFlow || vm.isNoticeClosed || vm.provider?.isPreferred ? undefined : noticeOf()),
    sections: computed(sections),
    show, begin, getRecords, addCredentials, viewConnections,
  })
  // Without a status the code is undefined, which matches none of the constants, so each check
  // built on this is false.
  const is = (...codes: number[]) => codes.includes(vm.code!)

  function noticeOf(): Notice | undefined {
    if (is(STATUS.NOT_CONNECTED)) {
      // Stricter than the button: the notice also needs full rights to the restricted section.
      // PROVIDER_NOT_CONNECTED has a button but no notice.
      const isOffered = vm.isUnauthorized && !vm.hasPortal && Orvia.rootScope.kinfoldSectionPermissions?.restrictedSection?.all
      return isOffered ? {
        type: 'information', text: translate('Everyone has a right to access their medical records. Want yours?'),
        link: mayChange('doctors') ? translate('Click here') : undefined, onClick: getRecords,
      } : undefined
    }
    if (is(STATUS.ACCEPTED)) {
      return {
        type: 'success', text: translate('Success! We obtained your medical records.'),
        link: translate('Click here to go to your Health summary and view your information.'),
        onClick: () => { void leaveFor('clinical_summary') },
      }
    }
    if (is(STATUS.PENDING)) {
      return { type: 'warning', text: translate('Obtaining your medical records! We\'ll alert you when the process is complete.') }
    }
    if (vm.needsCredentials) {
      return {
        type: 'warning', text: translate('Waiting on your login credentials so we can obtain your medical records.'),
        link: mayChange('doctors') ? translate('Click here to add now') : undefined, onClick: addCredentials,
      }
    }
    // A rejected status doesn't count as needing credentials, so the button for them is absent and
    // this link is the way to enter new ones.
    if (is(STATUS.REJECTED)) {
      return {
        type: 'danger',
        text: translate('We can\'t obtain your medical records at this time. We\'ll alert you if this changes in the future.'),
        link: mayChange('doctors') ? translate('Add Login Credentials') : undefined, onClick: addCredentials,
      }
    }
  }

  function sections(): Record<string, CardActionSection> {
    const { code, hasPortal, isUnauthorized, isUnconnected, needsCredentials, provider, status } = vm
    // Until `show` has run there are no sections at all, so readers must expect missing keys.
    if (!provider || !status) return {}
    const mayConnect = mayChange('doctors')
    // A provider is partly connected when it has a status beyond unconnected, but a location lacks
    // authorization or `is_connected` is unset. Facilities never are, and neither is anything for
    // members who may only read.
    const isPartial = !provider.isFacility && !!code && mayConnect && (isUnauthorized || !status.is_connected) && !isUnconnected
    const { mychartAllowedDataTiles, showMyChartTiles } = Orvia.rootScope
    const button = (id: string, text: string, condition: boolean, onClick: () => void, icon?: string) =>
      ({ id, text: translate(text), icon, condition, onClick })
    // One `tileState` selects the permission, the iframe key and the page's parameter, so the
    // three can't drift apart.
    const tile = (id: string, text: string, tileState: 'messages' | 'scheduling', event: string, icon?: string) =>
      button(id, text, !!showMyChartTiles && status.is_mychart_enabled && !!mychartAllowedDataTiles?.[tileState], () => {
        mixPanelService.trackEvent(TILE_EVENT + event)
        void openPage(MYCHART_DATATILE_STATE, { iframeKey: IFRAMEKEYS[tileState], tileState })
      }, icon)
    // All buttons are listed and carry their own condition. The two for viewing exclude each other
    // through `isPartial`. While credentials are needed, a member with full rights gets neither of
    // them but the button to add credentials; one who may only read gets "View Authorized
    // Connections".
    return {
      appointments: {
        sectionName: translate('Appointments'), icon: 'icon-calendar',
        buttons: [tile('schedule appointment', 'Schedule appointment', 'scheduling', 'Schedule Appointment', 'icon-calendar')],
      },
      medicalRecords: {
        sectionName: translate('Medical records'), icon: 'icon-page',
        buttons: isWithinFlow ? [] : [
          button('get-medical-record', 'Get medical records', vm.isOffered, getRecords, 'icon-page'),
          button('authorized-connections', 'View Authorized Connections',
            !!code && !isUnconnected && !isPartial && !(needsCredentials && mayConnect), viewConnections),
          button('add-login-credentials', 'Add Login Credentials', mayConnect && needsCredentials, addCredentials),
          button('view-connection', 'View connection', isPartial && !needsCredentials, viewConnections),
          button('connect-new', status.needs_reauthorization ? 'Renew Connection' : 'Connect New', isPartial && !hasPortal, getRecords),
        ],
      },
      providerMessage: {
        sectionName: translate('Messages'), icon: 'icon-communication-language',
        buttons: [tile('message-provider', 'Message Provider', 'messages', 'Message Doctor')],
      },
    }
  }

  /** Shows the status of the records. Gets them at once with `startsNow`, or requests missing credentials. */
  function show(provider: ConnectedProvider, status: MrcStatus | undefined, { startsNow = false, asksForCredentials = false }) {
    // Must come first, since the checks below read values computed from the new provider and
    // status.
    Object.assign(vm, { provider, status })
    // Starting at once takes precedence over asking for credentials, and both over a mark that is
    // still waiting.
    if (startsNow && mayChange('doctors') && vm.isUnconnected && (vm.isUnauthorized || !status?.is_connected)) void getRecords()
    // Helpers who may only read can't open the page for credentials.
    else if (asksForCredentials && !isWithinFlow && vm.needsCredentials && mayChange('doctors')) {
      // The last argument tells the two credential statuses apart: true for NEED_CREDENTIALS,
      // false for the one without a portal.
      commonUtils.openCredentialModal(
        provider.id, provider.name, undefined, undefined, undefined, provider.isFacility, provider.isLab, is(STATUS.NEED_CREDENTIALS))
    } else if (beginsOnceKnown) begin()
  }

  /** Whether the member marked the provider before the status arrived. The records are offered once it is there. */
  let beginsOnceKnown = false
  /** Offers the records of a provider whom the member has just marked. */
  function begin() {
    // These are the values before the status changes below. Reading `vm.isOffered` afterwards
    // could differ: with no code and an unauthorized location it is false here, but true once
    // NOT_CONNECTED is set.
    const { code, hasPortal, isOffered, isUnauthorized, isUnconnected, status } = vm
    // Without a status the mark is remembered and `show` calls this again; with one, the memory is
    // cleared.
    beginsOnceKnown = !status
    // A provider whose records are already connected, pending or waiting for credentials is left
    // as it is. A missing code goes on.
    if (!status || (code && !isUnconnected)) return
    // Keep the status if no location needs an authorization: NOT_CONNECTED would hide the button for the records.
    const next = isOffered && !isUnauthorized ? code : STATUS.NOT_CONNECTED
    // A new object leaves the caller's status untouched. Both status fields get the code, so it
    // counts for providers and facilities alike.
    vm.status = { ...status, is_connected: true, accumulated_status: next, mrc_status: next }
    // The first search offers the records to every member without a connected portal.
    if (usesService ? isOffered : !hasPortal) void getRecords()
  }

  // There are three ways to the records: the hub when the provider has a portal and the edition a
  // hub, the portal's own connection without a hub, and otherwise the modal for medical records.
  async function getRecords(): Promise<void> {
    const { provider, status } = vm
    if (!provider || !status) return
    // Returns nothing, so after a failure the awaited value is undefined and the code below stops
    // there.
    const tellFailure = ({ status }: Partial<ApiError>) => { commonUtils.openErrorModal(false, true, false, undefined, false, status) }
    if (status.is_mychart_enabled && hasHub) {
      const profile = await newest(profileService.getProfile()).catch(tellFailure)
      return profile && mrcUtils.initiateConnectionHubFlow({ connection_hub_id: profile.client_slug! })
    }
    if (status.is_mychart_enabled) {
      // Both answers are needed for the next step. If either request fails, the whole fails and
      // one error is shown.
      const known = await newest(Promise.all([dynamicSettingsService.memberDynamicSettings(), profileService.getProfile()]))
        .catch(tellFailure)
      if (!known) return
      const [settings, profile] = known
      // The second argument asks about sharing data only while the profile isn't shared yet: a
      // shared profile gives false whatever the setting says.
      return mrcUtils.connectMyChart(
        !!settings.display_commitment_form, !profile.is_data_shared_with_client && !!settings.display_share_data_with_client_toggle)
    }
    const { current, params } = router.globals
    const locations = status.location_mrc_support_map
    // One usable location is enough to go on, while an empty list counts as having no way. The
    // comparison as text accepts false both as a boolean and as a string; a missing `is_supported`
    // counts as supported.
    const hasNoWay = locations.every(({ is_supported, no_portal }) => no_portal || String(is_supported) === 'false')
    if (hasNoWay) return void commonUtils.openUnsupportedOrUnknownPortalModal(provider.id, provider.isFacility)
    mixPanelService.trackEvent(
      'Providers - Add a doctor - Your Medical Records Belong to You - Clicked Get Medical Records',
      { isFacility: provider.isFacility, providerId: provider.id })
    commonUtils.openMedicalRecordModal(provider.id, provider.isFacility, current.name, params)
  }

  function addCredentials() {
    // The provider must be set here. The buttons and notices that lead here exist only once `show`
    // has supplied it.
    const target = { providerId: vm.provider!.id, isFacility: vm.provider!.isFacility }
    mixPanelService.trackEvent('MRC - Add Login Credentials - Profile Page', target)
    void openPage('portal_doctors_list', target, { waits: true })
  }
  function viewConnections() {
    void openPage('medical_connection_list', { tab: vm.provider!.isLab ? LABS : PROVIDERS })
  }
  return vm
}
