import { computed, reactive, watch } from 'vue'
import { backBySteps } from '@/core/backBySteps'
import { isSameId } from '@/core/isSameId'
import { latest } from '@/core/latest'
import type { ModalInstance } from '@/core/modal/modalService'
import { openAddress } from '@/core/native/openAddress'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { sending } from '@/core/sending/sending'
import type { Attempt } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { changedConnection, errorNeedsUserAuth, isPortalActive } from './connectionStatus'
import { findDirectoryLocations, getFullLocationAddress, getLocationName, selectDirectoryObject, startCase } from './directory'
import type { MfConnectClient, MfConnection, MfCredentials, MfDirectoryEntry, MfLocation, MfPortal } from './mfConnectClient'
import type { MfConnectData } from './mfConnectService'
import type { MfEvent, MfEvents } from './mfEvents'

export type SearchKind = 'Doctor' | 'Office' | 'Portal'
export interface Found { name: string, note?: string, choose(): void }
export interface Step { portal?: MfPortal, location?: MfLocation, locationName?: string, existing?: MfConnection }

export type View =
  | { name: 'overview' | 'options' }
  | { name: 'search', kind: SearchKind }
  | { name: 'results', kind: SearchKind, heading: string, term: string, found: Found[], of?: 'locations' | 'portals' }
  | { name: 'credentials' | 'launcher', step: Step }
  | { name: 'validating' | 'success' | 'details' | 'update' | 'launchPortal' | 'delete', connection: MfConnection }

const REFUSED = 401
const UNKNOWN = 404
const NOT_ACCEPTED = 'The username and password you provided were not accepted by this doctor\'s patient portal. Please verify credentials and try again.'

interface Inputs { client: MfConnectClient, data: MfConnectData, events: MfEvents, modalInstance: ModalInstance }

const isLinked = (id: string | number, connections?: MfConnection[]) =>
  !!connections?.some(({ portal, portalId }) => isSameId(portalId ?? portal?.id, id))

const inOrder = (connections?: MfConnection[]) => connections?.sort((one, other) => one.id - other.id)

type Words = string | ((error: ApiError) => string)

/** Shows one view at a time. "Back" leads to the one before. */
export function MfConnectCtrl(_: Services, { client, data, events, modalInstance }: Inputs) {
  const newest = latest()
  let words: Words = ''
  const say = (error: ApiError) => fail(translate(typeof words === 'string' ? words : words(error)))

  const vm = reactive({
    client,
    views: [] as View[],
    view: computed((): View | undefined => vm.views.at(-1)),
    isLoading: false,
    error: '',
    changing: sending(say, { mayRepeat: true, isElsewhere: true }),
    connections: undefined as MfConnection[] | undefined,
    recommended: [] as MfPortal[],
    tell, back, showOverview, showOptions, showSearch, search, openPortal, showCredentials, launchPortal, connect, review, showDetails, show,
    refresh, update, remove,
    finish: () => modalInstance.close(),
  })

  function tell(event: MfEvent, payload?: object) { events.tell(event, payload) }
  function fail(message: string) {
    tell('ON_ERROR', { error: message })
    return message
  }
  function forgetFailure() {
    vm.error = ''
    vm.changing.failure = undefined
  }
  /** Loads what the next view needs. Only the newest request counts. Errors show above the current view. */
  async function ask<T>(question: Promise<T>, failure: Words): Promise<T | undefined> {
    vm.isLoading = true
    forgetFailure()
    try {
      return await newest(question)
    } catch (error) {
      words = failure
      vm.error = say(error as ApiError)
      return undefined
    } finally {
      vm.isLoading = false
    }
  }
  function change<T>(request: () => Promise<T>, failure: Words, then: (answer: T) => unknown, attempt?: Attempt<T, T>) {
    words = failure
    vm.error = ''
    return vm.changing.send(request, then, attempt)
  }
  /** Drops the requests of this view. Otherwise their answers would open over the next view. */
  function leaveView() { void ask(Promise.resolve(), '') }
  function show(view: View) {
    leaveView()
    // "Back" skips the view that waits for a portal's answer.
    if (!vm.view || vm.view.name === 'validating') vm.views = [{ name: 'overview' }]
    vm.views.push(view)
  }
  /** Goes back to the previous view and loads it again, as connections may have changed. */
  function back() {
    leaveView()
    const left = vm.views.pop()
    if (!vm.view || vm.view.name === 'overview' || left?.name === 'options') void showOverview()
    else if (vm.view.name === 'details') void showDetails(vm.view.connection)
    else if (vm.view.name === 'credentials') void findExisting(vm.view.step)
    else if (left?.name === 'search') events.tellView(vm.view)
  }
  const about = ({ id, portal }: MfConnection) => ({ connectionId: id, portalId: portal?.id, portalType: portal?.type, portalName: portal?.name })

  async function showOverview() {
    vm.connections = inOrder(await ask(client.findConnectionsForUser(), 'Error loading connections.'))
    vm.views = [{ name: 'overview' }]
  }
  /** Leaves the finished view at once, so that nothing is sent twice while the list loads. */
  function listAgain() {
    vm.views = [{ name: 'overview' }]
    return showOverview()
  }

  // Finding a portal

  async function showOptions() {
    events.tellView({ name: 'options' })
    const named = Array.isArray(data.recommendedPortals) ? data.recommendedPortals : []
    const open = named.filter(({ portalId }) => !isLinked(portalId, vm.connections))
    const portals = await ask(Promise.all(open.map(({ portalId }) => client.findPortalById(portalId).catch((error: ApiError) => {
      if (error.status !== UNKNOWN) throw error
    }))), 'Error loading recommended portals.')
    if (!portals) return
    vm.recommended = portals.filter((portal) => !!portal)
    show({ name: 'options' })
  }
  function showSearch(kind: SearchKind) { show({ name: 'search', kind }) }

  async function search(kind: SearchKind, term: string, zipCode: string) {
    if (kind === 'Portal') {
      tell('ON_SEARCH_PORTAL', { url: term })
      const portals = await ask(client.fetchPortalsByUrl(term), 'Error getting portal search results.')
      if (portals) showPortals(kind, 'Select your portal', term, portals, {})
      return
    }
    tell(kind === 'Doctor' ? 'ON_SEARCH_DOCTOR' : 'ON_SEARCH_LOCATION', { term, zipCode })
    const found = await ask(findDirectoryLocations(client, term, zipCode), ({ message, status }) => status === undefined ? 'An unknown error occurred.' : message)
    if (!found) return
    const isDoctor = kind === 'Doctor'
    show({
      name: 'results', kind, term, heading: isDoctor ? 'Select your doctor' : 'Select your doctor\'s location',
      found: (isDoctor ? found.providers : found.practices).map((entry) => {
        const name = startCase(isDoctor ? entry.providerName : entry.displayName)
        return { name, note: entry.fullAddress, choose: () => void (isDoctor ? chooseDoctor(entry, name) : chooseLocation(entry, name, 'ON_SELECT_LOCATION', 'ON_SELECT_LOCATION_PORTAL')) }
      }),
    })
  }

  const selection = (entry: MfDirectoryEntry, displayName: string) => ({
    displayName, address: entry.fullAddress, id: entry.providerId ?? entry.practiceId ?? entry.officeId ?? entry.facilityId,
  })
  async function chooseDoctor(doctor: MfDirectoryEntry, name: string) {
    tell('ON_SELECT_DOCTOR', selection(doctor, name))
    const answer = await ask(client.getProviderWithLocations(doctor.providerId!).then((provider) => {
      if (!provider) throw new Error('No provider found')
      return [...provider.facilities ?? [], ...provider.offices ?? []]
    }), 'Unable to load doctor\'s details.')
    if (!answer) return
    const [first] = answer
    if (!first) {
      vm.error = fail(translate('Provider is not assigned to any location.'))
      return
    }
    if (answer.length === 1) return chooseLocation(first, getLocationName(first), 'ON_SELECT_LOCATION')
    show({
      name: 'results', kind: 'Office', of: 'locations', term: name, heading: 'Select your doctor\'s location', found: answer.map((location) => ({
        name: getLocationName(location), note: getFullLocationAddress(location.address),
        choose: () => void chooseLocation(location, getLocationName(location), 'ON_SELECT_DOCTOR_LOCATION'),
      })),
    })
  }
  async function chooseLocation(entry: MfDirectoryEntry, name: string, event: MfEvent, selected: MfEvent = 'ON_SELECT_DOCTOR_PORTAL') {
    tell(event, selection(entry, name))
    const answer = await ask((async () => {
      const location = selectDirectoryObject(entry)
      return { location, portals: await client.findPortalsByDirectoryId(location.id, location.type) }
    })(), 'Error selecting directory object.')
    if (!answer) return
    const { location, portals } = answer
    const step = { location, locationName: name }
    if (portals.length > 1) showPortals(selected === 'ON_SELECT_LOCATION_PORTAL' ? 'Office' : 'Doctor', 'Confirm your doctor\'s portal', name, portals, step, selected)
    else await showCredentials({ ...step, portal: portals[0] }, selected)
  }
  function showPortals(kind: SearchKind, heading: string, term: string, portals: MfPortal[], step: Step, event?: MfEvent) {
    show({
      name: 'results', kind, heading, term, of: step.location && 'portals', found: portals.map((portal) => ({
        name: portal.name, note: portal.primaryUrl, choose: () => void showCredentials({ ...step, portal }, event),
      })),
    })
  }
  /** Opens the portal that the page around the widget has preselected. */
  async function openPortal(portalId: string | number) {
    const portal = await ask((async () => !isLinked(portalId, await client.findAllConnections()) && client.findPortalById(portalId))()
      .catch((error: ApiError) => {
        if (error.status !== UNKNOWN) throw error
        return false as const
      }), 'Error showing preselected portal')
    if (portal !== undefined) await (portal ? showCredentials({ portal }) : showOverview())
  }

  // Connecting a portal

  function eventOfPortal(portal?: MfPortal) {
    if (!portal) return { type: 'NO_PORTAL', message: 'The selected location is not associated to any portals yet.' }
    return portal.status === 'IN_DEV' || portal.typeInfo?.name === 'PLACEHOLDER_PORTAL' ? {
      type: 'PLACEHOLDER_PORTAL', message: 'The selected location is currently set to a placeholder portal until a formal mapping has been made.',
    } : { id: portal.id, name: portal.name, type: portal.typeInfo?.name }
  }
  async function showCredentials(step: Step, event: MfEvent = 'ON_SELECT_PORTAL') {
    tell(event, eventOfPortal(step.portal))
    if (await findExisting(step)) show({ name: 'credentials', step })
  }
  /**
   * Looks for a connection to the portal. If there is one, no password is needed, unless
   * the portal has refused the last one. Returns false if the connections can't be loaded.
   */
  async function findExisting(step: Step) {
    const connections = await ask(client.findConnectionsForUser(), 'Error loading data.')
    if (!connections) return false
    const existing = connections.find(({ portal }) => step.portal && isSameId(portal?.id, step.portal.id))
    vm.connections = inOrder(connections)
    step.existing = existing && !errorNeedsUserAuth(existing) ? existing : undefined
    return true
  }
  function launchPortal({ primaryUrl }: MfPortal) {
    tell('ON_REDIRECT_USER', { url: primaryUrl })
    openAddress(primaryUrl)
    back()
  }

  /** The chosen location. Undefined if the service doesn't know it any more. */
  async function knownLocation({ location }: Step) {
    if (!location?.id) return undefined
    const found = location.type === 'OFFICE' ? client.fetchOfficeById(location.id) : client.fetchFacilityById(location.id)
    return found.then(() => location, () => undefined)
  }
  function connect(step: Step, credentials: MfCredentials) {
    const { existing, locationName, portal } = step
    const before = vm.connections ?? []
    return change(async () => {
      const location = await knownLocation(step)
      return client.createConnection({
        portalId: portal?.id ?? null, credentials: existing ? {} : { ...credentials }, providerNameAlias: location ? locationName ?? null : null,
        location: location ?? { id: null, type: null },
      })
    }, ({ status }) => status === REFUSED ? NOT_ACCEPTED
      : 'There was an error creating a new connection. Please verify that your username and password are correct.', (connection) => {
      tell('ON_CREATE_CONNECTION', { connection })
      vm.connections = [...before, connection]
      if (portal?.status !== 'ACTIVE') return listAgain()
      vm.views = [{ name: 'validating', connection: { ...connection, portal: connection.portal ?? portal } }]
    }, {
      about: step,
      // Checks the portal: another tab may have connected a different one, which must never get this password.
      found: async () => (await client.findConnectionsForUser()).find((made) =>
        (!portal || isLinked(portal.id, [made])) && !before.some(({ id }) => id === made.id)),
      entry: credentials, correct: (made) => store({ ...made, credentials: { ...credentials } }),
    })
  }
  /** The portal has answered. Shows that the connection works, or where the member can correct it. */
  function review(connection: MfConnection) {
    leaveView()
    // A portal that worked before may refuse the new password, so check the error, too.
    if (connection.hasEverSucceeded && !errorNeedsUserAuth(connection)) {
      tell('ON_VALIDATING_CREDENTIALS_SUCCESS', { connection })
      vm.views = [{ name: 'success', connection }]
      return
    }
    tell('ON_VALIDATING_CREDENTIALS_ERROR', { connection })
    if (errorNeedsUserAuth(connection)) vm.views = [{ name: 'overview' }, { name: 'details', connection }]
    else void showOverview()
  }

  // Existing connections

  async function showDetails({ id }: MfConnection) {
    const connection = await ask(client.findConnectionById(id), 'Error loading data.')
    if (connection) vm.views = [{ name: 'overview' }, { name: 'details', connection }]
  }
  async function store(connection: MfConnection) {
    const { portal, profile, providers } = connection
    const answer = await client.updateConnection(
      profile!.id, { ...connection, associatedProvidersList: providers }, !portal || isPortalActive(connection))
    return changedConnection(answer, connection)
  }
  function storeAndTell(connection: MfConnection, event: MfEvent, then: (changed: MfConnection) => unknown) {
    return change(async () => {
      const changed = await store(connection)
      tell(event, about(changed))
      return changed
    }, 'Error updating connection.', then)
  }
  function refresh(connection: MfConnection) {
    return storeAndTell(connection, 'ON_REFRESH_CONNECTION', (changed) => { Object.assign(connection, changed) })
  }
  function update(connection: MfConnection, credentials: MfCredentials) {
    return storeAndTell({ ...connection, credentials: { ...credentials } }, 'ON_UPDATE_CONNECTION', (changed) => {
      vm.views = [{ name: 'overview' }, { name: 'details', connection: changed }]
    })
  }
  function remove(connection: MfConnection) {
    return change(() => client.deleteConnection(connection.profile!.id, connection.id), 'Error deleting provider.', () => {
      tell('ON_DELETE_CONNECTION', about(connection))
      vm.connections = vm.connections?.filter(({ id }) => id !== connection.id)
      return listAgain()
    })
  }

  async function begin() {
    await newest(client.setMfConnectData(data))
    events.startAnalytics()
    tell('ON_OPEN_DIALOG')
    const portalId = data.preSelectedPortal?.portalId
    if (portalId !== undefined) await openPortal(portalId)
    if (vm.view) return
    const { error } = vm
    await showOverview()
    vm.error ||= error
  }

  watch(() => vm.connections, (connectionsList = []) => { data.profileData = { connectionsList } }, { flush: 'sync' })
  watch(() => vm.view && `${vm.views.length} ${vm.view.name}`, () => {
    // `showOptions` reports its view itself, even if that doesn't load.
    if (vm.view && vm.view.name !== 'options') events.tellView(vm.view)
  })
  backBySteps(() => vm.views.length < 2, () => { if (!vm.changing.isSending) back() }, modalInstance)
  void begin()
  return vm
}
export type MfConnectCtrl = ReturnType<typeof MfConnectCtrl>
