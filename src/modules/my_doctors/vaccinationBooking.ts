import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'

const { MODAL_SIZE, templateUrls } = OV_CONSTANTS

interface VaccinationPlace {
  id: number
  name: string
  /** Whoever is free there gives the vaccine. */
  showMultipleProvidersSlot?: boolean
}

/** Answers with what opens the booking or, where nobody gives vaccinations or the client takes no bookings now, a notice. */
export async function vaccinationBooking(
  { commonUtils, covidVaccineUtils, doctorsService, modalService }: Services, step: 'provider_list' | 'provider_profile',
  practiceLocation: VaccinationPlace,
): Promise<() => unknown> {
  const { results: [provider] = [] } =
    await doctorsService.practiceLocationsProvidersSearch(practiceLocation.id, { is_alias: false }).catch(() => ({ results: [] }))
  // A question about the client's switches that fails keeps nobody from booking.
  if (!provider || !await covidVaccineUtils.isCovidVaccineEnabled(step).catch(() => true)) {
    return commonUtils.openIDXoverCapacityModal
  }
  return () => modalService.open({
    templateUrl: templateUrls.vaccineScheduleModal, controller: 'covidVaccineScheduleModalCtrl', size: MODAL_SIZE.SIZE_512,
    backdrop: 'static', keyboard: false,
    resolve: { extraData: { physicianId: provider.id, physicianProfilePic: provider.profile_photo, practiceLocation } },
  })
}
