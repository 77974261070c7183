/*
 * Fetches a provider or a facility and turns it into the record and card that a profile page
 * shows. Both loaders choose between the plain lookup and the combined one by a feature flag and
 * the kind of id in the address. They return the same shape, so a caller can treat the two alike.
 * A provider's result also carries a way to open the booking, which shares its code with the
 * card's button.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { noteInAddress } from '@/core/noteInAddress'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { RouteParams } from '@/core/routes'
import type { MemberSettings } from '@/core/settings/records'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import type { BookingUserData } from '@/modules/find_care/scheduling/bookingWizard'
import { getTiersData } from '@/shared/commonUtils/care/getTiersData'
import { facilityId, pssClient, startsIn } from '@/shared/doctor_card/freeTimes'
import type { ProviderCardDetails } from '@/shared/doctor_card/providerCardDetails'
import type { FacilityRecord, HybridDetail, ProviderDetailParams, ProviderRecord } from '@/shared/records/providerRecords'
import type { ProviderSearchResponse, PssPosition } from '@/shared/records/providerSearch'
import { specialitiesOf } from '../find_a_doctor/careResult'
import { careOf, isForAdultVaccines, nameWithTitle, providerLocations, providerName } from './profileRecords'

const { FACILITY_ALIAS_PREFIX, templateUrls } = OV_CONSTANTS

const BOOKING = 'Providers - Provider Profile - '
/** Search radius in miles, if the search had none. */
export const USUAL_DISTANCE = 50

/**
 * `record` is the same object as either `provider` or `facility`. Each loader sets just its own
 * one of the two, so their presence tells which kind was loaded.
 */
export interface Profile {
  record: HybridDetail<ProviderRecord> | HybridDetail<FacilityRecord>
  provider?: HybridDetail<ProviderRecord>
  facility?: HybridDetail<FacilityRecord>
  card: ProviderCardDetails
  /** Providers only: opens the booking, for links that ask for it. */
  book?(): void
}

/** Drops the query parameters that open a dialog, so that it doesn't open again on the way back. */
export async function noteOpened() {
  try {
    await noteInAddress({ isOpenMrcModal: undefined, openBookAppointmentModal: undefined })
  } catch { /* The member has opened another page. */ }
}

/**
 * '38' is an id of the platform and 'BHM24' an alias. A missing id turns into the text 'undefined'
 * and so counts as an alias too, which keeps `ownId` from returning NaN for it.
 */
const hasAlias = ({ facilityId, useAlias }: RouteParams) => useAlias === true || !/^\d+$/.test(String(facilityId))
/** The platform's id. Missing if the address has an NPI or alias of the search. */
export const ownId = (params: RouteParams, isFacility: boolean) =>
  (isFacility ? hasAlias(params) : params.useNpi) ? undefined : Number(isFacility ? params.facilityId : params.doctorId)

/**
 * Rejects if the lookup fails; nothing is caught here. The way back is read as well, because it
 * knows which of the provider's places the member picked in the search.
 */
export async function loadProvider(
  { $featureFlags, commonUtils, doctorsService, modalService, providerSearchService }: Services, params: RouteParams,
  query: ProviderDetailParams, position?: PssPosition,
): Promise<Profile> {
  const { providerSearchServiceDetails, useProviderSearchService } = $featureFlags.fetchedFeatureFlags
  const id = params.doctorId as number
  const useNpi = params.useNpi as boolean
  const {
    mixpanelPageName, params: search, physician_practice_location_id, practice_location_latitude, practice_location_longitude,
  } = readWayBack()
  // The coordinates go together or not at all: if either is missing or 0, the `&&` yields a value
  // that spreads to nothing.
  const asked = {
    ...query, is_npi: useNpi, physician_practice_location_id,
    ...practice_location_latitude && practice_location_longitude && { practice_location_latitude, practice_location_longitude },
  }
  // The combined lookup is for NPIs alone; an id of the platform takes the plain one even with the
  // flag on.
  const provider = await (providerSearchServiceDetails && useNpi
    ? doctorsService.doctorProfilePssHybrid(id, asked, pssClient(), position) : doctorsService.doctorProfile(id, asked))
  const { next_available_appointment, npi, user } = provider
  const { network_type, tier: benefit_tier } = getTiersData(provider)
  const { desg, speciality } = specialitiesOf(provider)
  const isAdultVaccine = isForAdultVaccines(provider)

  // Given an answer from the search, its first start wins, and an answer without free times gives
  // an empty text instead of falling back to the record's time. Starts an hour ago, in 48 and in
  // 24 hours give the one in 24. With no answer the record's own time is used. The event prefix is
  // left empty where the way back names a page for analytics.
  function book(answer?: ProviderSearchResponse, mixPanelEvent = mixpanelPageName ? '' : BOOKING) {
    modalService.open({
      templateUrl: templateUrls.scheduleAppointmentStepsModal, controller: 'scheduleAppointmentsStepsModalCtrl',
      resolve: {
        // The patient, if the address names one.
        userData: commonUtils.decodeParams(router.globals.params.userData) as BookingUserData,
        mixPanelEvent,
        providerData: {
          id, npi, useNpi, isAdultVaccine, nextAvailableAppointment: answer ? startsIn(answer)[0] ?? '' : next_available_appointment,
        },
      },
    })
  }

  // The link's `book` passes no answer and a fixed prefix, whereas the card gets the function
  // itself and can hand over an answer. Booking needs three things at once: the search wasn't for
  // self-pay, the provider allows it, and the member may change scheduling. The search service is
  // given only with the flag on, and then only for primary care or adult vaccines.
  return {
    record: provider, provider, book: () => book(undefined, BOOKING),
    card: {
      npi, name: useProviderSearchService ? providerName(user) : nameWithTitle(user),
      desg: desg || (useProviderSearchService ? '' : translate('Physician')), speciality,
      profileImage: user.profile_pic, providerPhone: user.phone,
      isPrimaryCare: !!provider.pcp, practiceLocations: providerLocations(provider), network_type, benefit_tier,
      bookable: provider.providers?.results?.[0]?.bookable, nextAvailableAppointment: next_available_appointment, bookAppointmentClick: book,
      canBookAppointment: !commonUtils.decodeParams(search?.providerData).self_pay && !!provider.can_book_appointment && mayChange('scheduling'),
      providerService: useProviderSearchService && (provider.is_primary_care || isAdultVaccine) ? providerSearchService : undefined,
    },
  }
}

/**
 * Waits for three requests together. A failure of the facility or the client features rejects the
 * load, while failed member settings are replaced by a setting that turns booking off.
 */
export async function loadFacility(
  { $featureFlags, doctorsService, dynamicSettingsService }: Services, params: RouteParams, query: ProviderDetailParams, position?: PssPosition,
): Promise<Profile> {
  const { providerSearchServiceDetails, useProviderSearchService } = $featureFlags.fetchedFeatureFlags
  const id = String(params.facilityId)
  const isAlias = hasAlias(params)
  // False is turned into undefined, so `is_alias` has a value only for an alias.
  const asked = { ...query, use_parent_org: true, is_alias: isAlias || undefined }
  // Only an alias with the flag on takes the combined lookup, which is given a position even if
  // the member has none: the usual 50 miles and zero coordinates. The plain lookup gets the id
  // without its prefix.
  const [facility, settings, features] = await Promise.all([
    providerSearchServiceDetails && isAlias
      ? doctorsService.facilityDetailPssHybrid(facilityId(id), asked, pssClient(), position ?? { distance: USUAL_DISTANCE, lat: 0, lon: 0 })
      : doctorsService.facilityDetail(id.replace(FACILITY_ALIAS_PREFIX, ''), asked),
    // If the settings can't be read, the facility's own booking page opens.
    dynamicSettingsService.memberDynamicSettings().catch((): MemberSettings => ({ urgent_care_appointment_booking_disabled: true })),
    dynamicSettingsService.clientFeatures(),
  ])
  const { icon_url, name, next_available_appointment, provider_sub_type_name, specialities } = facility
  // With the second search on, the sub type and the record's next appointment are left out of the
  // card. A facility named 'Telehealth Urgent Care' that has a sub type is therefore described by
  // the sub type with the flag off, and as a video visit with it on. `careOf` is spread last, so
  // its values replace earlier ones of the same name.
  return {
    record: facility, facility,
    card: {
      name, is_telehealth: name.includes('Telehealth'), profileImage: icon_url,
      canBookUrgentCareAppointment: !settings.urgent_care_appointment_booking_disabled,
      desg: (!useProviderSearchService && provider_sub_type_name)
        || (name.includes('Telehealth Urgent Care') ? translate('Video Visit') : specialities?.[0]?.name || translate('Facility')),
      nextAvailableAppointment: useProviderSearchService ? undefined : next_available_appointment,
      ...careOf(facility, isVelmont() && params.isCovidVaccineFlow === true ? undefined : features.care_provider_settings),
    },
  }
}
