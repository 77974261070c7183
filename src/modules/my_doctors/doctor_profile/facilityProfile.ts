/*
 * Supplies what a facility's page shows and does beyond the common profile. `load` fetches the
 * record together with the member's and client's settings and passes it to `show`. The places are
 * then computed from what `shown` returns. Each place carries its own booking handler, which leads
 * either to a web address or to the booking dialog. `vm` is the shared state: `load` writes the
 * booking switch and the physicians, which the places and the directory read later.
 */
import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { openAddress } from '@/core/native/openAddress'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import { whileHere } from '@/core/whileHere'
import type { BookingUserData } from '@/modules/find_care/scheduling/bookingWizard'
import { roundOffDistance } from '@/shared/commonUtils/text/roundOffDistance'
import { distanceAway } from '@/shared/doctor_card/callToBook'
import type { ProviderCardDetails } from '@/shared/doctor_card/providerCardDetails'
import type { FacilityPracticeLocation, FacilityRecord, HybridDetail, NearbyProvider, ProviderDetailParams } from '@/shared/records/providerRecords'
import type { ProviderSearchResponse, PssPosition } from '@/shared/records/providerSearch'
import { serviceClient } from '../find_a_doctor/engines'
import { vaccinationBooking } from '../vaccinationBooking'
import { careOf, EVENT, facilityLocations, isForAdultVaccines, nearbyProviders, operationHours } from './profileRecords'
import type { ProfilePage, ProfileRecord } from './profileRecords'

const { FACILITY_ALIAS_PREFIX, specialities: { emergencyCare, urgentCare }, templateUrls } = OV_CONSTANTS
const MOST_NEARBY = 100

/** What only facilities have: places where members reserve a spot, and people who practise there. */
export function facilityProfile(services: Services, { params }: ScreenInputs, { show, shown }: ProfilePage) {
  const { $featureFlags, commonUtils, doctorsService, dynamicSettingsService, mixPanelService, modalService, providerSearchService } = services
  const flags = $featureFlags.fetchedFeatureFlags
  const track = (event: string, properties?: Record<string, unknown>) => mixPanelService.trackEvent(EVENT + event, properties)
  // The parameter has to be the boolean true; the text 'true' from an address would not count.
  const isForVaccination = isVelmont() && params.isCovidVaccineFlow === true
  const locationText = params.locationText as string
  const back = readWayBack()
  const here = whileHere()
  const bookVaccination = vaccinationBooking(services, 'provider_profile')

  // `reactive` unwraps the computed, so `vm.places` reads as a plain array. It is worked out again
  // when `canBookUrgentCare` changes, which is how the cards learn of the member's setting.
  const vm = reactive({
    isForVaccination,
    canBookUrgentCare: true,
    places: computed(places),
    physicians: [] as NearbyProvider[],
    reserving: sending(() => translateMarkup('An error occurred while fetching data. Please contact us at [[email]].'), { mayRepeat: true }),
    load, openProvider, openDirectory, viewMore,
    scheduleVaccination: (details: ProviderCardDetails) => bookVaccination(details.id as number, details),
  })

  // Shows the record before it asks for physicians, and doesn't wait for them, so a slow list
  // can't hold up the page. The facility and the client features must both arrive, or the whole
  // load rejects.
  async function load(query: ProviderDetailParams, position?: PssPosition): Promise<ProfileRecord> {
    const wanted = String(params.facilityId)
    // Anything but digits counts as an alias: '38' is a plain id, 'BHM24' is an alias. `useAlias`
    // makes even '38' an alias.
    const isAlias = params.useAlias === true || !/^\d+$/.test(wanted)
    // `is_alias` is either true or undefined, so a plain id sends no false.
    const asked = { ...query, use_parent_org: true, is_alias: isAlias || undefined }
    // The three requests run side by side. The combined lookup needs both the flag and an alias;
    // the plain one gets the id with its prefix removed. Without a position the combined lookup
    // still gets one, with a distance of 50 and zero coordinates. Only the member's settings may
    // fail without failing the load.
    const [facility, settings, features] = await here(Promise.all([
      flags.providerSearchServiceDetails && isAlias
        ? doctorsService.facilityDetailPssHybrid(wanted, asked, serviceClient(), position ?? { distance: 50, lat: 0, lon: 0 })
        : doctorsService.facilityDetail(wanted.replace(FACILITY_ALIAS_PREFIX, ''), asked),
      dynamicSettingsService.memberDynamicSettings().catch(() => undefined), dynamicSettingsService.clientFeatures(),
    ]))
    const { id, is_lab, name } = facility
    // Settings that failed to load are undefined here, which leaves booking switched on.
    vm.canBookUrgentCare = !settings?.urgent_care_appointment_booking_disabled
    Orvia.rootScope.pageTitle = name
    // A lab goes by its parent organisation where it has one: lab 38 under organisation 7 passes
    // 7, without a parent it passes 38. For the description, a telehealth urgent care name comes
    // before the sub type, then the first speciality, then the general word. In the vaccine flow
    // `careOf` gets no care settings.
    void show(facility, {
      id, name, profileImage: facility.icon_url, ...careOf(facility, isForVaccination ? undefined : features.care_provider_settings),
      desg: name.includes('Telehealth Urgent Care') ? translate('Video Visit')
        : facility.provider_sub_type_name || facility.specialities?.[0]?.name || translate('Facility'),
    }, { id: (is_lab && facility.parent_organization) || id, isLab: !!is_lab })
    // One page of at most 100 people. If the search fails the list stays empty and the rest of the
    // profile is unaffected.
    if (id && facility.has_associated_physicians) {
      const { latitude, longitude, mrc_flow } = query
      here(doctorsService.doctorSearch({ practice: id, page_size: MOST_NEARBY, mrc_flow, latitude, longitude }))
        .then(({ results }) => { vm.physicians = nearbyProviders(results) }, () => {})
    }
    // Comes after `show`, so a link that asks for booking opens the dialog over a filled page.
    if (params.openBookAppointmentModal === true) reserveIn(facility.alias!, name, facility.phone)
    return { facility }
  }

  // Gives an empty list until a facility is shown. `show` has to set the details along with the
  // facility, because they are read here without a check.
  function places(): ProviderCardDetails[] {
    const { details, facility } = shown()
    if (!facility) return []
    const { desg, favorite, isEmergencyCare, isUrgentCare } = details!
    // Urgent and emergency care are cut down to one place. A place's own name and phone win over
    // the facility's. Distance is tested by type, so a place 0 miles away keeps its distance,
    // while one without miles gets none.
    return facilityLocations(facility, !!isUrgentCare || !!isEmergencyCare).map((place) => ({
      id: place.practice_location_id, name: place.name ?? facility.name, desg, alias: facility.alias,
      is_telehealth: facility.name.includes('Telehealth'), favorite, address: place,
      distance: typeof place.miles === 'number' ? roundOffDistance(place.miles) : undefined, locationText,
      phone: place.phone ?? facility.phone, operationTime: operationHours(place.scheduling_time),
      isUrgentCare, isEmergencyCare, isBookableOnline: (params.isBookableOnline === true || !!isUrgentCare) && mayChange('scheduling'),
      bookingUrl: facility.booking_url,
      providerService: flags.useProviderSearchService && (isUrgentCare || isForAdultVaccines(facility)) ? providerSearchService : undefined,
      canBookUrgentCareAppointment: vm.canBookUrgentCare, parkingInfo: place.extra_data?.parking_info,
      // Reads the parking text without a check, so a card may call this only where `parkingInfo`
      // is set.
      openParkingModal() {
        track('Clicked on Parking information')
        commonUtils.genericInfoModal({
          heading: translate('Free Parking Available'), paragraphs: [place.extra_data!.parking_info!],
          crossMixpanelEvent: 'Free Parking Available modal - Clicked on X',
        })
      },
      handleReserveMySpot: (event, url, answer) => reserve(event, facility, place, url, answer),
      vaccineSettings: isForVaccination ? place.vaccine_location_settings : undefined,
    }))
  }

  // Booking

  /** `answer` is what the card knows of the free times. */
  function reserve(
    event: Event, { alias, name, phone }: HybridDetail<FacilityRecord>, { miles }: FacilityPracticeLocation, url?: string,
    answer?: ProviderSearchResponse,
  ) {
    // Keeps the click from also reaching handlers on the elements around the button.
    event.stopPropagation()
    // Counted before the way is chosen, so the event covers those who go to the web address as
    // well as those who get the dialog.
    track('Clicked Reserve a spot', {
      'Urgent Care Location': name,
      distance_away: distanceAway({ name, distance: miles && roundOffDistance(miles), locationText }),
    })
    // Without an alias there is nothing to ask the search for, and with booking switched off there
    // is no use in asking, so the address is the only way left.
    if (!vm.canBookUrgentCare || !alias) return void openAddress(url)
    // The prefix is added just where it is missing, so an alias that has it already isn't given it
    // twice.
    const id_ = alias.includes(FACILITY_ALIAS_PREFIX) ? alias : FACILITY_ALIAS_PREFIX + alias
    // An answer the card holds already saves the request. Asking inside `send` lets `reserving`
    // keep track of a failure, for which it has the text.
    void vm.reserving.send(async () => answer ?? providerSearchService.getProviders({ id_, client: serviceClient() }), ({ data }) => {
      // The first result decides. If it can be booked online, the dialog opens and the address
      // isn't tried. Otherwise the address goes first, and the dialog follows only if
      // `openAddress` returns something falsy. Code, name and phone fall back to the facility's
      // own where the search returned nothing.
      const found = data.providers?.results?.[0]
      // Where no spot is free, the booking tells of other places.
      if (found?.bookable?.online || !openAddress(url)) reserveIn(found?.facility_id ?? alias, found?.content ?? name, found?.phone ?? phone)
    })
  }
  // Both ways into the dialog end here: the link handled in `load` and the button handled in
  // `reserve`. The search's parameters go along only if the member came from the search; otherwise
  // an empty object does.
  function reserveIn(facilityCode: string, facilityName: string, phone?: string) {
    modalService.open({
      templateUrl: templateUrls.scheduleUrgentCareAppointmentModal, controller: 'scheduleUrgentCareAppointmentModalCtrl',
      resolve: {
        userData: commonUtils.decodeParams(params.userData) as BookingUserData, mixPanelEvent: 'Providers - Find Care Now - ',
        listPageStateParams: back.back === 'find_a_doctor' ? back.params : {},
        practiceLocationData: { facilityName, facilityCode, phone, isTelehealth: facilityName.includes('Telehealth') },
      },
    })
  }

  // Ways on

  function openProvider(doctorId: number) {
    void openPage('doctor_profile', { doctorId, locationText })
  }
  // The dialog's result is the number of the chosen doctor, which goes straight to `openProvider`.
  // Closing without a choice rejects, and that is swallowed because nothing needs to happen.
  function openDirectory() {
    modalService.open<number>({
      templateUrl: templateUrls.providerDirectoryModal, resolve: { physicians: vm.physicians },
    }).result.then(openProvider, () => {})
  }
  // The search wants a speciality's id, but only its name is known here, so the list is fetched
  // and matched by exact name. Without a match the member stays on the page.
  async function viewMore() {
    if (shown().details!.isUrgentCare) mixPanelService.trackEvent('Location Profile - Location Profile - Clicked on View more Urgent Care locations')
    const wanted = shown().details!.isUrgentCare ? urgentCare : emergencyCare
    // Copes with no response at all as well as with a response that has no specialties; both end
    // as an empty list.
    const { specialties = [] } = await here(doctorsService.getSpecialties()) ?? {}
    const found = specialties.find(({ name }) => name === wanted)
    if (!found) return
    void openPage('find_a_doctor', { providerData: commonUtils.encodeParams({ specialities: [found.id], specialityName: wanted }) })
  }

  return vm
}
