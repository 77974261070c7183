/*
 * Loads a provider for the profile page and adds booking and the primary care mark. `load` fetches
 * the record, reduces it to flat details and passes both to the page's `show`; `book` and
 * `togglePCP` later read them back through `shown()`. They therefore depend on `load` having run.
 * The details are shared with the page, and a successful toggle writes the new mark straight into
 * them.
 */
import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { readWayBack } from '@/core/wayBack'
import { whileHere } from '@/core/whileHere'
import type { BookingUserData } from '@/modules/find_care/scheduling/bookingWizard'
import { getTiersData } from '@/shared/commonUtils/care/getTiersData'
import { startsIn } from '@/shared/doctor_card/freeTimes'
import type { ProviderDetailParams } from '@/shared/records/providerRecords'
import type { ProviderSearchResponse, PssPosition } from '@/shared/records/providerSearch'
import { serviceClient } from '../find_a_doctor/engines'
import { isForAdultVaccines, providerLocations, providerName } from './profileRecords'
import type { ProfilePage, ProfileRecord } from './profileRecords'

const { templateUrls, USER_INTERACTIONS } = OV_CONSTANTS

/** What only people have: their own appointments, and the mark of who looks after the member first. */
export function providerProfile(services: Services, { params }: ScreenInputs, { handBack, show, shown }: ProfilePage) {
  const {
    $featureFlags, appStorage, commonUtils, doctorsService, mixPanelService, modalService, providerSearchService, userInteractionService,
  } = services
  const flags = $featureFlags.fetchedFeatureFlags
  const back = readWayBack()
  const here = whileHere()

  // `pcp` is the stored mark, turned over while a change is being sent. With a stored false it
  // reads true during sending; a failure ends the sending and it reads false again, while a
  // success stores true first, so it stays true.
  const vm = reactive({
    /** What the member wants shows until the platform has said no. */
    pcp: computed((): boolean => !!shown().details?.isPrimaryCare !== vm.markingPCP.isSending),
    markingPCP: sending(() => translateMarkup('An error occurred while toggling PCP. Please contact us at [[email]].')),
    canTogglePCP: computed((): boolean => {
      // Before the provider has loaded the empty fallback makes this false.
      // `hide_favorite_section` counts only while the provider-search service is off.
      const { can_toggle_pcp, hide_favorite_section, is_pcp_restricted } = shown().provider ?? {}
      return !!can_toggle_pcp && !is_pcp_restricted && !isVelmont() && (!!flags.useProviderSearchService || !hide_favorite_section)
    }),
    load, togglePCP,
  })

  async function load(query: ProviderDetailParams, position?: PssPosition): Promise<ProfileRecord> {
    const doctorId = params.doctorId as number
    // `is_npi` is either true or undefined, never false. It comes after the query's fields and so
    // replaces a value given there.
    const asked = {
      ...query, is_npi: params.useNpi === true || undefined, physician_practice_location_id: back.physician_practice_location_id,
    }
    // The hybrid request needs both the flag and an NPI in the params. Otherwise the platform's
    // own request is made, which doesn't get `position`.
    const provider = await here(flags.providerSearchServiceDetails && params.useNpi
      ? doctorsService.doctorProfilePssHybrid(doctorId, asked, serviceClient(), position) : doctorsService.doctorProfile(doctorId, asked))
    const { can_book_appointment, id, next_available_appointment, npi, pcp, user } = provider
    const specialities = provider.specialities ?? []
    // `desg` lists the specialities in the record's order, while `speciality` is the one with the
    // lowest id: ids 7 and 3 give the name of 3. Sorting a copy leaves the record's own list as it
    // was. Booking needs the provider's consent to it, a member who isn't flagged as self-pay and
    // the right to change scheduling.
    void show(provider, {
      id, npi, user, name: providerName(user), desg: specialities.map(({ name }) => name).join(', '),
      speciality: [...specialities].sort((a, b) => a.id - b.id)[0]?.name ?? '', profileImage: user.profile_pic,
      phone: user.phone, providerPhone: user.phone, isPrimaryCare: !!pcp, practiceLocations: providerLocations(provider),
      network_type: getTiersData(provider).network_type, bookable: provider.providers?.results?.[0]?.bookable,
      canBookAppointment: !commonUtils.decodeParams(back.params?.providerData).self_pay && !!can_book_appointment && mayChange('scheduling'),
      nextAvailableAppointment: next_available_appointment, bookAppointmentClick: book,
      providerService: flags.useProviderSearchService && (provider.is_primary_care || isForAdultVaccines(provider)) ? providerSearchService : undefined,
    })
    Orvia.rootScope.pageTitle = user.full_name
    // This has to follow `show`, because `book` reads the details from `shown()` without a check.
    // The explainer is left out when the booking steps open by themselves, and for guest sessions.
    if (params.openBookAppointmentModal === true) book()
    else if (!appStorage.get('is_guest_session', false)) {
      void userInteractionService.openExplainerModal(USER_INTERACTIONS.SHOW_DOCTORS_PROFILE_EXPLAINER_MODAL, {
        templateUrl: templateUrls.simpleListExplainerModal, controller: 'DoctorsProfileExplainerModalCtrl',
      })
    }
    return { provider }
  }

  function book(event?: Event, answer?: ProviderSearchResponse) {
    event?.stopPropagation()
    const { details, provider } = shown()
    // Once there is an answer from the search, it alone decides: no free time in it gives an empty
    // string, not the time from the profile.
    const nextAvailableAppointment = answer ? startsIn(answer)[0] ?? '' : details!.nextAvailableAppointment
    // `npi` may be one value, a list or missing. Wrapping and flattening takes the first in each
    // case: "12" and ["12", "34"] both give "12", and undefined gives undefined.
    modalService.open({
      templateUrl: templateUrls.scheduleAppointmentStepsModal, controller: 'scheduleAppointmentsStepsModalCtrl',
      resolve: {
        userData: commonUtils.decodeParams(params.userData) as BookingUserData,
        mixPanelEvent: back.mixpanelPageName ? '' : 'Providers - Provider Profile - ',
        providerData: {
          id: params.doctorId as number, npi: [details!.npi ?? []].flat()[0], useNpi: params.useNpi as boolean, nextAvailableAppointment,
          isAdultVaccine: !!provider && isForAdultVaccines(provider),
        },
      },
    })
  }

  function togglePCP() {
    // Nothing is sent before the provider has loaded or while `isClient` is set.
    const id = shown().provider?.id
    if (!id || Orvia.rootScope.isClient) return
    // Taken from the stored mark and not from `vm.pcp`, which is turned over during sending. It is
    // fixed here so that the request and the handler below agree.
    const isWanted = !shown().details!.isPrimaryCare
    // The request names the wanted state instead of asking for a flip, so repeating it doesn't
    // undo the mark.
    const mark = () => doctorsService.mark(id, 'pcp', isWanted)
    // The stored mark changes only once the platform has answered. `handBack` runs last, and only
    // for a new mark that the answer reports as the first connection.
    void vm.markingPCP.send(mark, ({ connected_first_time }) => {
      shown().details!.isPrimaryCare = isWanted
      if (isWanted) mixPanelService.trackEvent('PCP Marked')
      if (isWanted && connected_first_time) handBack()
    }, { found: mark })
  }

  return vm
}
