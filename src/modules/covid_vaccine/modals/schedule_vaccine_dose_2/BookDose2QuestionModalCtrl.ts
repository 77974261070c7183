/*
 * Collects the answers about the first dose in `vm` and leads on to one of three dialogs. A yes to
 * either question about reactions or other vaccines ends the booking with an explanation, while a
 * no is only stored and leaves this dialog open. `book` hands the vaccine type and the details of
 * the first appointment to the scheduling dialog. Each of these paths dismisses this dialog before
 * it opens the next.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import type { AppointmentRecord } from '@/shared/records/appointmentRecords'
import type { VaccineBookingExtraData } from '../schedule_vaccine/covidVaccineScheduleModalCtrl'

const { templateUrls } = OV_CONSTANTS
/**
 * Ends in a space because `track` appends the answer directly: 'Pfizer' gives '... - Clicked
 * Pfizer'.
 */
const EVENT = 'What vaccine type did you receive for Dose 1? - Clicked '

/** Asks whether the second dose can be given, before a time is chosen. */
export function BookDose2QuestionModalCtrl(
  { commonUtils, mixPanelService, modalService }: Services,
  { doseOne, modalInstance }: { doseOne: AppointmentRecord, modalInstance: ModalInstance },
) {
  // In both yes/no fields undefined means not answered yet, which differs from false, an answered
  // no.
  const vm = reactive({
    form: useForm(), vaccineType: undefined as string | undefined,
    hadReaction: undefined as boolean | undefined, hadOtherVaccine: undefined as boolean | undefined,
    track: (event: string) => mixPanelService.trackEvent(EVENT + event),
    tellReaction, tellOtherVaccine, book,
  })

  function tellReaction(hadReaction: boolean) {
    vm.hadReaction = hadReaction
    if (!hadReaction) return
    modalInstance.dismiss()
    commonUtils.genericInfoModal({
      paragraphs: [translate('Patients who experience an allergic reaction (anaphylaxis) or severe immediate reaction to the first vaccination should not receive a second dose. Please consult with your doctor to discuss receiving the Jansen/Johnson & Johnson vaccine.')],
      buttons: [{ id: 'acceptAction', class: 'orvia-btns__primary', text: translate('Got it') }],
    })
  }

  function tellOtherVaccine(hadOtherVaccine: boolean) {
    vm.hadOtherVaccine = hadOtherVaccine
    if (!hadOtherVaccine) return
    modalInstance.dismiss()
    modalService.open({ templateUrl: templateUrls.vaccineUnavailableModal })
  }

  function book() {
    modalInstance.dismiss()
    // The slot of the first dose is passed on as `firstApptSlot`, from which `earliestDay` counts
    // the wait. The reason code follows the first visit: 'C1A' leads to 'C2A', and any other code,
    // or none, to 'C2V'. Physician and place may be absent, in which case their fields are
    // undefined.
    const { physician, practice_location: place, slot: firstApptSlot, visit_reason_code, visitor_data: visitorData } = doseOne
    modalService.open({
      templateUrl: templateUrls.vaccineScheduleModal, controller: 'covidVaccineScheduleModalCtrl', size: 'SIZE_512',
      backdrop: 'static', keyboard: false, resolve: {
        extraData: {
          physicianId: physician?.id, physicianProfilePic: physician?.user?.profile_pic ?? undefined,
          practiceLocation: {
            id: place?.id, name: place?.name, showMultipleProvidersSlot: place?.vaccine_location_settings?.show_multiple_providers_slot,
          },
          isBookingVaccineDose2: true, vaccineType: vm.vaccineType, firstApptSlot, visitorData,
          secondDoseApptReason: visit_reason_code === 'C1A' ? 'C2A' : 'C2V',
        } satisfies VaccineBookingExtraData,
      },
    })
  }
  return vm
}
export type BookDose2QuestionModalCtrl = ReturnType<typeof BookDose2QuestionModalCtrl>
