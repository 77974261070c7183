/*
 * Drives the page of one place. The place is loaded with the phone's position, and contacts,
 * buttons, address and opening hours are derived from that one record, so a reload refreshes them
 * together. The member's campus comes separately: it starts from the location service's last value
 * and follows its broadcasts while the page polls. Requests for directions share one `latest()`
 * guard, whether they start from a button or from the arrival dialog.
 */
import { computed, onScopeDispose, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import { openAddress } from '@/core/native/openAddress'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type { ScreenInputs } from '@/core/screens'
import { sending, whenSent } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { toTitleCase } from '@/shared/filters/toTitleCase'
import type { PlaceContact, PlaceDetail } from '../placeDetail'
import { devicePosition, placeAddress, realAddress } from '../whereabouts'
import { destinationOf, getDirection, isOnSiteOf, PLACE_EVENT } from './directions'
import { scheduleOf, todayAt } from './schedule'
import type { ScheduleRow } from './schedule'

const {
  APP_ROUTES: { GOZIO: STATES }, CONTACT_TYPE, GROUPING_IDS, MODAL_SIZE, SAVE_MY_SPOT, templateUrls,
} = OV_CONSTANTS
/**
 * These address fields skip title case, so that a state such as TX keeps its capitals.
 */
const AS_WRITTEN = ['state', 'zipcode']
interface PlaceAction { text: string, icon: string, act(): unknown }

/** One place of a campus: how to get there, when it is open, whom to call. */
export function LocationProfileCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, deviceService, doctorsService, gozioLocationService, mixPanelService, modalService } = services
  const placeId = String(params.placeId)
  const newest = latest()
  const showWay = (place: PlaceDetail) => getDirection(services, place, placeId, newest)
  const track = (event: string) => mixPanelService.trackEvent(PLACE_EVENT + event)
  const failure = translateMarkup('An error occurred while fetching details.[[aTag]] Please refresh [[aTagEnd]]. If problem persists, please contact us at [[email]].')

  // The computed values refer to `vm` itself and to helpers declared further down. That works
  // because they run on first read; reading one before the helpers exist would throw.
  const vm = reactive({
    title: translate('Location Details'),
    place: loading(async (): Promise<PlaceDetail> => doctorsService.locationDetail(placeId, await devicePosition())),
    failure,
    hospitalId: gozioLocationService.getCurrentLocationData().hospitalId,
    photos: computed((): string[] => recordsOf(vm.place.data?.media).flatMap(({ image }) => image || [])),
    contacts: computed((): PlaceContact[] => recordsOf(vm.place.data?.contacts)
      .filter(({ contact, label }) => contact && label).map((one) => ({ ...one, contact: realAddress(one.contact) }))),
    phones: computed((): PlaceContact[] => others().filter(({ contact_type }) => contact_type === CONTACT_TYPE.PHONE)),
    websites: computed((): PlaceContact[] => others().filter(({ contact_type }) => contact_type === CONTACT_TYPE.WEBSITE)),
    actions: computed((): PlaceAction[] => actions().slice(0, 3)),
    address: computed((): string => vm.place.data
      ? placeAddress(vm.place.data, (text, field) => AS_WRITTEN.includes(field) ? text : toTitleCase(text)) : ''),
    destination: computed((): ReturnType<typeof destinationOf> => vm.place.data && destinationOf(vm.place.data)),
    schedule: computed((): ScheduleRow[] => scheduleOf(vm.place.data?.hours)),
    today: computed((): string | undefined => todayAt(vm.place.data?.hours)),
    /** Members on the campus see no distance. */
    hidesDistance: computed((): boolean => !!vm.place.data?.locations?.length && isOnSiteOf(vm.place.data, vm.hospitalId)),
    marking: sending(() => failure),
    toggleFavorite, openMap,
    call(address: string) { track('Clicked Hospital Phone Number'); openAddress(address, '_self') },
    visit(address: string) { track('Clicked More Information'); openAddress(address) },
    viewAmenities() {
      track('Clicked View Amenities')
      void openPage('places', {
        parentId: vm.place.data!.id, displayText: translate('Amenities'), groupingId: GROUPING_IDS.Amenities,
      })
    },
    goBack: () => { void leadBack(STATES.EXPLORE) },
  })

  // `vm.contacts` has dropped entries without a label, so `toLowerCase` has a string to work on.
  // `SAVE_MY_SPOT` has to be lower case to match.
  const isSpot = ({ label }: { label: string }) => label.toLowerCase() === SAVE_MY_SPOT
  // Keeps these contacts out of the phone and website lists, as they become buttons of their own.
  const others = () => vm.contacts.filter((one) => !isSpot(one))
  function actions(): PlaceAction[] {
    const { data: place } = vm.place
    if (!place) return []
    const spots = vm.contacts.filter(isSpot).map(({ contact }): PlaceAction => ({
      text: translate('Save My Spot In Line'), icon: 'icon-calendar',
      act() { track('Clicked Save My Spot In Line'); openAddress(contact) },
    }))
    // The order matters, as `vm.actions` keeps the first three: with two contacts for saving a
    // spot, directions take the third place and the indoor map is dropped.
    return [
      ...spots,
      ...place.locations?.length
        ? [{ text: translate('Get Directions'), icon: 'icon-car', act: () => showWay(place) }] : [],
      ...place.is_map_enabled && deviceService.isMobileApp
        ? [{ text: translate('View Indoor Map'), icon: 'icon-location-map', act: () => void openPage(STATES.INDOOR_MAP, { placeId }) }] : [],
    ]
  }

  function toggleFavorite(): Promise<void> {
    const place = vm.place.data!
    const isFavorite = !place.is_favorite
    // The platform can only toggle, so read the current state first: another tab may have changed it.
    const mark = async () => {
      const { is_favorite } = await doctorsService.locationDetail(placeId)
      // Comparing with the state wanted at the tap makes `mark` repeatable: if the server already
      // says true and true is wanted, no toggle is sent. A plain repeat would flip it back.
      if (!!is_favorite !== isFavorite) await doctorsService.toggleLocationFavorite(place.id)
      return isFavorite
    }
    return vm.marking.send(mark, () => {
      place.is_favorite = isFavorite
      track(isFavorite ? 'Clicked Add to Favorites' : 'Clicked Removed from Favorites')
    }, { found: mark })
  }

  function openMap() {
    track('Clicked Hospital Address')
    // Needs a loaded place with at least one location, as `destinationOf` gives `undefined`
    // otherwise.
    const { latitude, longitude } = vm.destination!
    void commonUtils.openMapsModal(
      latitude, longitude, undefined, translate('Start your drive to [[address]]', { address: vm.address }))
  }

  whenSent(() => vm.place.load())
  void gozioLocationService.startLocationPolling()
  // The service looks again every ten seconds until its chain number changes, so without this call
  // it would go on after the page is gone.
  onScopeDispose(() => gozioLocationService.stopLocationPolling())
  // Broadcasts come only when a value changes, which is why `hospitalId` is also read once when
  // `vm` is built.
  Orvia.listen('gozioLocationUpdated', ({ hospitalId }) => { vm.hospitalId = hospitalId })
  Orvia.rootScope.pageTitle = vm.title
  void commonUtils.checkBluetoothAndRaiseModal()
  // `once` limits this to the first change of the data, so later reloads do not open the dialog
  // again. The parameter may be a boolean or text: the map service passes `false`, while the
  // reminder's address carries `true` as a string.
  watch(() => vm.place.data, (place) => {
    if (!place || String(params.destinationReached) !== 'true') return
    // Drop the query parameter. Otherwise the next reminder would lead to the same address and change nothing.
    void noteInAddress({ destinationReached: undefined })
    modalService.open({
      templateUrl: templateUrls.gozioDestinationReachedModal, controller: 'GozioDestinationReachedModalCtrl',
      size: MODAL_SIZE.SIZE_400,
      resolve: { locationDetail: place, directionService: { getDirection: () => showWay(place) } },
    })
  }, { once: true })
  return vm
}
export type LocationProfileCtrl = ReturnType<typeof LocationProfileCtrl>
