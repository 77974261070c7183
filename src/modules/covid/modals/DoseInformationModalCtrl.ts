import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { toDay } from '@/core/texts/days'
import type { Markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { failureOf } from '@/modules/my_doctors/appointments/changeAppointment'
import type { Dose, ImmunizationChoice } from '@/modules/my_health/clinicalSummaryService'
import type { ImmunizationDose } from '@/modules/my_health/connected_health/dodirUPIService'
import { openCropperModal } from '@/shared/commonUtils/files/openCropperModal'
import { useForm } from '@/shared/forms/useForm'
import type { ModalInstance } from '@/shared/modal/modalService'

interface Inputs {
  doseInfo?: ImmunizationDose
  immunizationChoices?: ImmunizationChoice[]
  armChoices?: unknown[]
  /** Of the dose before. */
  minDate?: string
  mixPanelEvent?: string
  doseIndex?: number
  modalInstance: ModalInstance<void>
}
const { IMAGE_HEIGHT, IMAGE_WIDTH, ISO_DATETIME_FORMAT, settings: { BAD_REQUEST } } = OV_CONSTANTS

/** What the vaccine card says of one dose. */
export function DoseInformationModalCtrl(
  { clinicalSummaryService, IdCardsService, mixPanelService }: Services,
  { armChoices = [], doseIndex = 1, doseInfo, immunizationChoices = [], minDate, mixPanelEvent = '', modalInstance }: Inputs,
) {
  const card = doseInfo?.card
  /** Its removal is asked for again until it has gone through. */
  let isCardRemoved = false

  const vm = reactive({
    form: useForm(), mayChange: mayChange('immunization'), doseIndex, choices: immunizationChoices, armChoices, isNoPicture: undefined as boolean | undefined,
    dates: { maxDate: moment(), minDate: minDate && toDay(minDate)!.add(1, 'day') },
    date: toDay(doseInfo?.date), location: doseInfo?.physician_location ?? '', lot: doseInfo?.lot_number ?? '', arm: doseInfo?.arm ?? undefined,
    vaccine: doseInfo?.immunization.immunization_id ?? immunizationChoices[0]?.id, wantsReminder: !!doseInfo?.reminder_needed_for_next_dose,
    picture: card?.front_image, newPicture: undefined as string | undefined,
    apiError: undefined as Markup | undefined,
    offersReminder: computed((): boolean =>
      !minDate && (immunizationChoices.find(({ id }) => id === vm.vaccine)?.doses?.length ?? 2) > 1),
    track: (event: string) => mixPanelService.trackEvent(`${mixPanelEvent} Dose Entry - ${event}`),
    save, takePicture,
    removePicture() {
      Object.assign(vm, { picture: undefined, newPicture: undefined })
      vm.track('Deleted Card Image')
    },
  })

  async function takePicture(file: File) {
    const cropped = await openCropperModal(file, IMAGE_WIDTH / IMAGE_HEIGHT, null, translate('Vaccine Card')).catch(() => undefined)
    if (!cropped) return
    vm.picture = cropped.toDataURL('image/jpeg')
    vm.newPicture = vm.picture.split('base64,')[1]
    vm.track('Updated Card Image')
  }

  async function save() {
    vm.track('Clicked Submit')
    vm.apiError = undefined
    const date = moment(vm.date).format(ISO_DATETIME_FORMAT)
    const body: Dose = {
      immunization: vm.vaccine!, lot_number: vm.lot, arm: vm.arm, reminder_needed_for_next_dose: vm.wantsReminder,
      ...(vm.location || doseInfo?.physician_location) && { physician_location: vm.location }, ...vm.newPicture && { front_image: vm.newPicture },
    }
    try {
      if (!doseInfo) await clinicalSummaryService.addImmunization({ ...body, immunization_dates: [date] })
      else {
        await clinicalSummaryService.updateImmunizationDate(String(doseInfo.id), { ...body, date })
        if (card && !vm.picture && !isCardRemoved) {
          await IdCardsService.removeCard(card.id)
          isCardRemoved = true
        }
      }
      modalInstance.dismiss()
    } catch (error) {
      if ((error as ApiError).status === BAD_REQUEST) {
        vm.form.setError('date', translate('A vaccine dose was already entered for this date. Please enter a different date.'))
      } else vm.apiError = failureOf(error, 'An error occurred while loading data. Please contact us at [[email]].')
    }
  }
  return vm
}
export type DoseInformationModalCtrl = ReturnType<typeof DoseInformationModalCtrl>
