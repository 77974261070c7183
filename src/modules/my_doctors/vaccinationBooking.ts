import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import type { Services } from '@/core/orvia'
import type { ProviderCardDetails } from '@/shared/doctor_card/providerCardDetails'

const { MODAL_SIZE, templateUrls } = OV_CONSTANTS

/** Opens the booking for a location, or a notice if it has no provider or the client takes no bookings now. */
export function vaccinationBooking(
  { commonUtils, covidVaccineUtils, doctorsService, modalService }: Services, step: 'provider_list' | 'provider_profile',
) {
  const newest = latest()
  const booking = reactive({
    /** Id of the card that is loading. `null` is none, as some locations have no id. */
    asked: null as ProviderCardDetails['id'] | null,
    open,
  })
  async function open({ id: placeId, name, practiceLocations, vaccineSettings }: ProviderCardDetails) {
    booking.asked = placeId
    // Cards in a search are facilities with locations; cards on a facility's profile are locations.
    const [place] = practiceLocations ?? []
    const id = place?.id ?? place?.practice_location_id ?? placeId as number
    const { results: [provider] = [] } =
      await newest(doctorsService.practiceLocationsProvidersSearch(id, { is_alias: false }).catch(() => ({ results: [] })))
    // Clear the cache: the notice asks members to try again later.
    if (!provider) commonUtils.emptyHttpCache()
    // If the client's settings can't be read, members can book.
    const isPossible = provider && await newest(covidVaccineUtils.isCovidVaccineEnabled(step).catch(() => true))
    booking.asked = null
    if (!isPossible) return void commonUtils.openIDXoverCapacityModal()
    modalService.open({
      templateUrl: templateUrls.vaccineScheduleModal, controller: 'covidVaccineScheduleModalCtrl', size: MODAL_SIZE.SIZE_512,
      backdrop: 'static', keyboard: false,
      resolve: {
        extraData: {
          physicianId: provider.id, physicianProfilePic: provider.profile_photo,
          practiceLocation: { id, name, showMultipleProvidersSlot: vaccineSettings?.show_multiple_providers_slot },
        },
      },
    })
  }
  return booking
}
