/*
 * Tells what happens in the widget to two listeners: the page that opened it, through its
 * `onEvent`, and an analytics project of the widget's own. Actions go to both, views just to the
 * analytics. The project is loaded in the background after `startAnalytics`, and nothing waits for
 * it, so the widget works the same if it is switched off, still loading or has failed.
 */
import { configConstant } from '@/core/environment'
import type { MfConnectClient } from './mfConnectClient'
import type { View } from './MfConnectCtrl'
import type { MfConnectData } from './mfConnectService'

/** Events for the page that has opened the widget. */
export const USER_EVENTS = {
  ON_ERROR: 'onError', ON_OPEN_DIALOG: 'onOpenDialog', ON_CLOSE_DIALOG: 'onCloseDialog',
  ON_SEARCH_DOCTOR: 'onSearchDoctor', ON_SEARCH_LOCATION: 'onSearchLocation', ON_SEARCH_PORTAL: 'onSearchPortal',
  ON_SELECT_DOCTOR: 'onSelectDoctor', ON_SELECT_LOCATION: 'onSelectLocation', ON_SELECT_DOCTOR_LOCATION: 'onSelectDoctorLocation',
  ON_SELECT_PORTAL: 'onSelectPortal', ON_SELECT_DOCTOR_PORTAL: 'onSelectDoctorPortal', ON_SELECT_LOCATION_PORTAL: 'onSelectLocationPortal',
  ON_CREATE_CONNECTION: 'onCreateConnection', ON_UPDATE_CONNECTION: 'onUpdateConnection', ON_REFRESH_CONNECTION: 'onRefreshConnection',
  ON_DELETE_CONNECTION: 'onDeleteConnection', ON_REDIRECT_USER: 'onRedirectUser', ON_DONE_MAKING_CONNECTIONS: 'onDoneMakingConnections',
  ON_VALIDATING_CREDENTIALS_ERROR: 'onValidatingCredentialsError', ON_VALIDATING_CREDENTIALS_TIMEOUT: 'onValidatingCredentialsTimeout',
  ON_VALIDATING_CREDENTIALS_SUCCESS: 'onValidatingCredentialsSuccess', ON_USER_CLICK_REVIEW_CONNECTIONS: 'onUserClickReviewConnections',
  ON_USER_CLICK_ADD_CONNECTION: 'onUserClickAddConnection', ON_CANCEL: 'onCancel',
} as const
export type MfEvent = keyof typeof USER_EVENTS

/**
 * Names under which views are tracked. The views "search" and "results" are missing here, as their
 * names depend on what is searched for.
 */
const VIEWS = {
  overview: 'ConnectionsOverview', options: 'Search_ChooseFilter', credentials: 'CreateConnection_EnterCredentials',
  launcher: 'CreateConnection_LaunchPortal', validating: 'CreateConnection_ValidatingCredentials', success: 'CreateConnection_Success',
  details: 'ConnectionDetails', launchPortal: 'ConnectionDetails_LaunchPortal', delete: 'ConnectionDetails_Delete',
  update: 'ConnectionDetails_UpdateCredentials',
}
/**
 * A search of kind "Portal" becomes Search_Portal. Results that list portals get a suffix, as in
 * SearchResults_Portal_SelectPortal, while a list of locations has one name whatever the kind. The
 * two special views have to be handled before the lookup in VIEWS.
 */
function nameOf(view: View) {
  if (view.name === 'search') return `Search_${view.kind}`
  if (view.name !== 'results') return VIEWS[view.name]
  if (view.of === 'locations') return 'SearchResults_SelectLocation'
  return `SearchResults_${view.kind}${view.of === 'portals' ? '_SelectPortal' : ''}`
}

/**
 * Matches anywhere in the host name, so "localhost" counts by its "local".
 */
const TRIED_OUT_AT = /local|dev|demo|sandbox/

/** The widget's analytics project, separate from the app's. */
async function startProject({ customerUuid, enableMixpanelDebug, profileId, userUuid }: MfConnectData) {
  const key = TRIED_OUT_AT.test(location.hostname) ? configConstant.MF_CONNECT_MIXPANEL_DEV_KEY : configConstant.MF_CONNECT_MIXPANEL_KEY
  // Without a key the library isn't even loaded, and tracking stays off without an error.
  if (!key) return undefined
  const { startBeside } = await import('@/core/analytics/late/mixpanel')
  const project = startBeside('mfConnect', key, !!enableMixpanelDebug)
  const id = `useruuid-${userUuid}`
  // An administrator may have acted as another member before. Then forget that member.
  if (project.get_distinct_id() !== id) project.reset()
  // Comes after the reset, which would otherwise wipe the identity just set.
  project.identify(id)
  project.people.set({ application: 'MF Connect', customerUuid, userUuid, profileId, 'Last Seen': new Date() })
  return project
}

/** Reports events to the page that has opened the widget and, if that page wants it, to the widget's own analytics. */
export class MfEvents {
  /** The widget's analytics project. Until it has loaded, events aren't tracked. */
  #project?: Awaited<ReturnType<typeof startProject>>
  constructor(private data: MfConnectData, private client: MfConnectClient) {}

  /** Called once the member's profile is known. */
  startAnalytics() {
    // The profile id is read when the project starts, so one that is found later wouldn't reach
    // the analytics.
    if (!this.data.enableMixpanelTracking) return
    startProject(this.data).then(
      (project) => { this.#project = project }, (error: unknown) => console.error('error setting mixpanel configurations', error))
  }
  #track(name: string, properties: object) { this.#project?.track(name, { ...properties }) }

  /**
   * Tracking comes first, so an `onEvent` that throws doesn't lose the tracked event. `target` is
   * set last and wins over a field of that name in the payload.
   */
  tell(event: MfEvent, payload: object = {}) {
    const name = USER_EVENTS[event]
    this.#track(`A: ${name}`, payload)
    if (typeof this.data.onEvent === 'function') this.data.onEvent(name, { ...payload, target: this.client })
  }
  tellView(view: View) {
    // Just the details view reports its connection. For other views `id` is undefined, and the
    // event goes out without properties.
    const { id, portal, status } = view.name === 'details' ? view.connection : {}
    this.#track(`V: ${nameOf(view)}`, id ? { connectionStatus: status, connectionId: id, portalId: portal?.id } : {})
  }
}
