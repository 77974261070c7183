import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { openAddress } from '@/core/native/openAddress'
import type { Services } from '@/core/orvia'
import { plainParams, router } from '@/core/router'
import { pickProvider } from '../pickProvider'
import type { Position } from '../providerRecords'
import { PARTNER_PAGE } from './careResult'
import type { CareResult } from './careResult'
import type { SearchForm } from './searchForm'

const { MODAL_SIZE, templateUrls } = OV_CONSTANTS

/** Who the visit is for, as the profiles and the booking dialogs take it. */
export interface BookingUser { dateOfBirth: string, selectedUserId?: string, selectedUserName?: string }

interface Context {
  form: SearchForm
  from?: Position
  locationText: string
  user: BookingUser
  isRecordsFlow: boolean
  isForVaccination: boolean
  isGeneralSearch: boolean
  isUrgentCareBookingDisabled: boolean
}

/** What members do with a provider or a facility that they have found. */
export function resultActions(services: Services, context: () => Context) {
  const { $featureFlags, commonUtils, doctorsService, mixPanelService, modalService, providerSearchService } = services
  const pick = pickProvider(services, router.globals.params.params)

  function openProfile(result: CareResult) {
    const { details, isFacility, platform, service } = result
    mixPanelService.trackEvent('Providers - Find Care - Clicked Provider', { npi: details.npi ?? '' })
    // A quiz asks for a favorite, whoever is one needn't be marked again.
    if (pick.isForQuiz && details.favorite && !isFacility) return void select(result)
    const spots = isFacility && { isBookableOnline: !!details.bookable?.online }
    if (!service) return open(isFacility, { id: platform!.result_object.id, ...spots })
    void providerSearchService.interacted(service)
    if (!isFacility) return open(false, { id: [details.npi ?? []].flat()[0], useNpi: true })
    const ownId = $featureFlags.fetchedFeatureFlags.providerSearchServiceDetails ? service.id
      : (details.isEmergencyCare && service.facility_id) || details.alias
    open(true, { id: ownId, useAlias: true, ...spots })
  }

  function open(isFacility: boolean, { id, ...more }: { id?: number | string | null, [name: string]: unknown }) {
    const { form, from, isForVaccination, isGeneralSearch, isRecordsFlow, locationText, user } = context()
    const { current, params } = router.globals
    const common = {
      ...more, locationText, mrcFlow: isRecordsFlow || null, isCovidVaccineFlow: isForVaccination || null,
      userData: commonUtils.encodeParams(user),
      searchPositionDistance: form.distance?.id, searchPositionLatitude: from?.latitude, searchPositionLongitude: from?.longitude,
    }
    void (isFacility ? commonUtils.goToState('facility_profile', {
      ...common, facilityId: id, covidOnly: form.covid_testing_location || null,
    }, current.name, params) : commonUtils.goToState('doctor_profile', {
      ...common, doctorId: Number(id), insurances: form.insurances?.length ? JSON.stringify(form.insurances) : null,
    }, current.name, params, { mixpanelPageName: isGeneralSearch ? 'Find Care' : '' }))
  }

  let isSelecting = false
  /** Who isn't a favorite becomes one, and is handed over where that makes them one of the member's own. */
  async function select({ details, platform, service }: CareResult) {
    if (isSelecting) return
    isSelecting = true
    try {
      const { id, user } = platform && !platform.is_practice
        ? platform.result_object : await doctorsService.doctorProfile(service!.id, { is_npi: true })
      const isOwn = details.favorite || (await doctorsService.doctorFavoriteToggle(id)).connected_first_time
      if (!details.favorite) mixPanelService.trackEvent('Providers - Find Care - Favorited Facility', { providerId: id })
      details.favorite = true
      if (isOwn) pick.hand({ id, user })
    } catch { /* The mark stays as it was. */ }
    isSelecting = false
  }

  function book(event: Event, { details, platform, service }: CareResult) {
    event.stopPropagation()
    const { form, user } = context()
    modalService.open({
      templateUrl: templateUrls.scheduleAppointmentStepsModal, controller: 'scheduleAppointmentsStepsModalCtrl',
      windowClass: 'animate-bottom', size: MODAL_SIZE.DEFAULT,
      resolve: {
        slotData: {}, userData: user, insurances: form.insurances, mixPanelEvent: 'Providers - Find Care Now - ',
        providerData: {
          id: platform?.result_object.id ?? service!.id, npi: service?.id ?? details.npi, useNpi: !!service || undefined,
          isAdultVaccine: !!form.isAdultVaccine, isCovidProvider: !!form.isCovidProvider,
          nextAvailableAppointment: details.nextAvailableAppointment, speciality: details.speciality,
        },
      },
    })
  }

  async function reserve(event: Event, { details, service }: CareResult, url?: string) {
    event.preventDefault()
    event.stopPropagation()
    const { isUrgentCareBookingDisabled, user } = context()
    if (isUrgentCareBookingDisabled || !details.bookable?.online) {
      const address = url === PARTNER_PAGE
        ? (await doctorsService.facilityDetail(details.alias!, { is_alias: true }).catch(() => undefined))?.booking_url : url
      // Where no spot is free, the booking tells of other places.
      if (openAddress(address) || isUrgentCareBookingDisabled) return
    }
    modalService.open({
      templateUrl: templateUrls.scheduleUrgentCareAppointmentModal, controller: 'scheduleUrgentCareAppointmentModalCtrl',
      windowClass: 'animate-bottom', size: MODAL_SIZE.SIZE_414,
      resolve: {
        slotData: {}, userData: user, listPageStateParams: plainParams(router.globals.params),
        mixPanelEvent: 'Providers - Find Care Now - ',
        practiceLocationData: {
          facilityName: details.name, facilityCode: service?.facility_id ?? details.alias, phone: details.phone, isTelehealth: details.is_telehealth,
        },
      },
    })
  }

  return { open, openProfile, select: pick.isPicking && isVelmont() ? select : undefined, book, reserve }
}
