import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import type { Services } from '@/core/orvia'
import type { ProviderCardDetails } from '@/shared/doctor_card/providerCardDetails'

const { MODAL_SIZE, templateUrls } = OV_CONSTANTS

/** Opens the booking at a place or, where nobody gives vaccinations or the client takes no bookings now, a notice. */
export function vaccinationBooking(
  { commonUtils, covidVaccineUtils, doctorsService, modalService }: Services, step: 'provider_list' | 'provider_profile',
) {
  const newest = latest()
  const booking = reactive({
    /** Id of the card that waits for an answer; some places have none. */
    asked: null as ProviderCardDetails['id'] | null,
    open,
  })
  async function open({ id: placeId, name, practiceLocations, vaccineSettings }: ProviderCardDetails) {
    booking.asked = placeId
    // In a search the card stands for the facility, on its profile for one of its places.
    const [place] = practiceLocations ?? []
    const id = place?.id ?? place?.practice_location_id ?? placeId as number
    const { results: [provider] = [] } =
      await newest(doctorsService.practiceLocationsProvidersSearch(id, { is_alias: false }).catch(() => ({ results: [] })))
    // Members are asked to try again later, when somebody may be there.
    if (!provider) commonUtils.emptyHttpCache()
    // A question about the client's switches that fails keeps nobody from booking.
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
