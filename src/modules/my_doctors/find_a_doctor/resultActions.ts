/*
 * Holds what a member can do with a search result: open its profile, pick it as a provider, book
 * an appointment or reserve an urgent-care spot. A result carries data from the platform or from
 * the provider-search service, and that decides which id is passed on and how it is marked. The
 * current search is read anew at each action, so links and dialogs get the form as it is at that
 * moment. Picking and reserving run through one shared sending object, which also holds the
 * failure text.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { openAddress, openAddressOnceKnown } from '@/core/native/openAddress'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { plainParams, router } from '@/core/router'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { readWayBack } from '@/core/wayBack'
import { pickProvider } from '../pickProvider'
import { idOf, PARTNER_PAGE } from './careResult'
import type { CareResult } from './careResult'
import type { Search } from './engines'
import { careModes } from './searchForm'
import { visitorOf } from './searchVisitor'

const { LOCATION_CONSTANTS: { HOME_ADDRESS_ID }, templateUrls } = OV_CONSTANTS

export function resultActions(services: Services, search: () => Search) {
  const { $featureFlags, commonUtils, doctorsService, mixPanelService, modalService, providerSearchService } = services
  const pick = pickProvider(readWayBack())

  // Set when a profile starts to open and cleared once that has settled. Picking a favorite for a
  // quiz doesn't set it.
  let isOpening = false
  /** Returns false for a second click while the profile is opening. */
  function openProfile(result: CareResult): boolean {
    if (isOpening) return false
    lead(result)
    return true
  }
  function lead(result: CareResult) {
    const { details, isFacility, platform, service } = result
    if (service) void providerSearchService.interacted(service)
    // For a quiz, a provider who is a favorite already is picked without opening the profile.
    if (pick.isForQuiz && details.favorite && !isFacility) return select(result)
    // For a provider this is false, and spreading false adds nothing to the parameters. A facility
    // always gets true or false.
    const spots = isFacility && { isBookableOnline: !!details.bookable?.online }
    if (!service) return open(isFacility, { id: idOf(platform!), ...spots })
    // The NPI may be a single value or a list: ['12', '34'] gives '12'. A missing one becomes an
    // empty list, whose first item is undefined, so the service's id is used.
    if (!isFacility) return open(false, { id: [details.npi ?? []].flat()[0] ?? service.id, useNpi: true })
    // With the feature flag on, the service's own id is used. Otherwise emergency care prefers its
    // facility id, and all else, or emergency care without one, goes by the alias.
    const ownId = $featureFlags.fetchedFeatureFlags.providerSearchServiceDetails ? service.id
      : (details.isEmergencyCare && service.facility_id) || details.alias
    open(true, { id: ownId, useAlias: true, ...spots })
  }

  function open(isFacility: boolean, { id, ...more }: { id?: number | string | null, [name: string]: unknown }) {
    const { context: { isForVaccination, locationText }, form, from, request } = search()
    // A form without a chosen place counts as searching from home. The position is then left out
    // for platform ids, but kept for results opened by NPI or alias.
    const isFromHome = (form.locationSelect?.id ?? HOME_ADDRESS_ID) === HOME_ADDRESS_ID
    // The platform knows the home address. Keep it out of the link, which may be shared.
    const position = isFromHome && !more.useNpi && !more.useAlias ? undefined : from
    const common = {
      ...more, locationText, mrcFlow: request.mrc_flow ?? null, isCovidVaccineFlow: isForVaccination || null,
      userData: commonUtils.encodeParams(visitorOf(form)),
      searchPositionDistance: form.distance?.id, searchPositionLatitude: position?.latitude, searchPositionLongitude: position?.longitude,
    }
    // Passed for both outcomes, so a failed opening doesn't block later clicks.
    const end = () => { isOpening = false }
    isOpening = true
    Promise.resolve(isFacility ? openPage('facility_profile', {
      ...common, facilityId: id, covidOnly: form.covid_testing_location || null,
    }) : openPage('doctor_profile', {
      ...common, doctorId: Number(id), insurances: form.insurances?.length ? JSON.stringify(form.insurances) : null,
    }, { wayBack: { mixpanelPageName: careModes.some((mode) => form[mode]) ? '' : 'Find Care' } })).then(end, end)
  }

  const selecting = sending(() => translateMarkup('An error occurred while marking provider as Favorite. Please contact us at [[email]].'))
  /** First makes the provider a favorite. */
  function select({ details, key, platform, service }: CareResult) {
    // Read before the request, so that marking and tracking agree even if the flag changes in the
    // meantime.
    const wasFavorite = details.favorite
    // A platform provider already has its id and user; anything else is looked up by NPI first.
    // Marking comes before the return, so a provider whose marking failed is not handed on.
    const choose = async () => {
      const { id, user } = platform && !platform.is_practice
        ? { id: idOf(platform), user: platform.result_object.user } : await doctorsService.doctorProfile(service!.id, { is_npi: true, ignore_error: true })
      if (!wasFavorite) await doctorsService.mark(id, 'favorite', true)
      return { id, user }
    }
    void selecting.send(choose, (provider) => {
      if (!wasFavorite) mixPanelService.trackEvent('Providers - Find Care - Favorited Facility', { providerId: provider.id })
      details.favorite = true
      pick.hand(provider)
    }, { about: key, found: choose })
  }

  // A result from the service alone passes the service's id both as id and as NPI, with useNpi
  // true. A platform result passes its own id, with useNpi false unless it has service data too.
  function book({ details, platform, service }: CareResult) {
    const { form } = search()
    modalService.open({
      templateUrl: templateUrls.scheduleAppointmentStepsModal, controller: 'scheduleAppointmentsStepsModalCtrl',
      resolve: {
        userData: visitorOf(form), mixPanelEvent: 'Providers - Find Care Now - ',
        providerData: {
          id: platform ? idOf(platform) : service!.id, npi: service?.id, useNpi: !!service,
          isAdultVaccine: !!form.isAdultVaccine, nextAvailableAppointment: details.nextAvailableAppointment,
        },
      },
    })
  }

  // Turns a failed lookup into false instead of a rejection, so that reserving goes on to the
  // dialog rather than ending in an error.
  const openPartnerPage = (alias: string) => openAddressOnceKnown(
    doctorsService.facilityDetail(alias, { is_alias: true, ignore_error: true }).then(({ booking_url }) => booking_url), '_system',
  ).then(() => true, () => false)
  /** Opens the facility's own booking page, or the booking dialog. A second click does nothing while the address loads. */
  function reserve({ details, key, service }: CareResult) {
    const { context: { isUrgentCareBookingDisabled }, form } = search()
    const openOwnPage = async () => {
      // A facility that can be booked online goes straight to the dialog. With urgent-care booking
      // disabled, even such a facility is sent to its own page.
      if (!isUrgentCareBookingDisabled && details.bookable?.online) return false
      // PARTNER_PAGE is a marker in place of an address; the real one is fetched by the facility's
      // alias.
      return details.bookingUrl === PARTNER_PAGE ? openPartnerPage(details.alias!) : openAddress(details.bookingUrl, '_system')
    }
    void selecting.send(openOwnPage, (isOpen) => {
      if (isOpen) return
      // The facility's own page wasn't opened. Unless booking is disabled, open the dialog, which may offer other locations.
      if (isUrgentCareBookingDisabled) {
        // Set by hand because the step before succeeded with false, so nothing was rejected.
        selecting.failure = translateMarkup('An error occurred while loading data. Please contact us at [[email]].')
        return
      }
      modalService.open({
        templateUrl: templateUrls.scheduleUrgentCareAppointmentModal, controller: 'scheduleUrgentCareAppointmentModalCtrl',
        resolve: {
          userData: visitorOf(form), listPageStateParams: plainParams(router.globals.params), mixPanelEvent: 'Providers - Find Care Now - ',
          practiceLocationData: {
            facilityName: details.name, facilityCode: (service?.facility_id ?? details.alias)!, phone: details.phone, isTelehealth: details.is_telehealth,
          },
        },
      })
    }, { about: key })
  }

  // Only the offered action depends on picking and on the edition. Opening a profile for a quiz
  // calls the inner function directly.
  return { open, openProfile, selecting, select: pick.isPicking && isVelmont() ? select : undefined, book, reserve }
}
