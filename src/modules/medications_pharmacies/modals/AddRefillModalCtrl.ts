import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import { additions } from '@/core/sending/additions'
import { isAlike } from '@/core/sending/isAlike'
import { sending } from '@/core/sending/sending'
import { toDay } from '@/core/texts/days'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import { placeLines } from '@/shared/records/placeLines'
import type { RefillOutcome } from '../medicationActionService'
import { chosen } from '../medications/prescriptionForm'
import type { PharmacyChoice } from '../medications/prescriptionForm'
import type { PrescriptionFill } from '../medicineRecords'

const { datePickerOptions, ISO_DATE_FORMAT, NONE_OPTION, OTHER_OPTION, settings: { BAD_REQUEST }, templateUrls } = OV_CONSTANTS

interface GeneralRefusals { non_field_errors?: unknown }

/** The refill that the member is asked to confirm. */
export type ReportedRefill = PrescriptionFill & { pharmacyName?: string }
interface Inputs { memberPharmaceuticalId: number, modalInstance: ModalInstance<RefillOutcome> }

export function AddRefillModalCtrl(
  { medicationActionService, medicPharmaciesService, modalService, prescriptionService, profileService }: Services,
  { memberPharmaceuticalId, modalInstance }: Inputs,
) {
  const other = { id: OTHER_OPTION, name: translate('Other') }
  const none = { id: NONE_OPTION, name: translate('None') }
  const form = useForm()
  /** Finds the new refill after a lost answer, and not another one that the insurer has reported for that day. */
  const added = additions(() => prescriptionService.getPrescriptionOverview(memberPharmaceuticalId, { ignore_error: true }))
  const vm = reactive({
    form,
    date: undefined as string | undefined,
    pharmacy: undefined as PharmacyChoice | undefined,
    pharmacies: [other, none] as PharmacyChoice[],
    prescriptionNumber: '',
    daysSupply: null as number | null,
    refillsRemaining: null as number | null,
    dates: { minDate: datePickerOptions.minDate, maxDate: moment() },
    saving: sending(failure, { form, outcomes: { [BAD_REQUEST]: refusal } }),
    cancel: () => modalInstance.dismiss(),
    choosePharmacy, submit,
  })

  function failure() { return translate('Your refill information could not be saved. Please try again.') }
  /** The reasons that belong to no field of the form. `non_field_errors` may hold several. */
  function refusal(error: ApiError) {
    const refusals = Object.entries(refusalsOf(error))
    if (!refusals.length) return failure()
    const body = error.response.data as { data?: GeneralRefusals } & GeneralRefusals
    const { non_field_errors } = body.data ?? body
    return refusals.filter(([field]) => !(field in form.fields))
      .map(([field, text]) => !field && Array.isArray(non_field_errors) ? non_field_errors.join(', ') : text).join(' ')
  }

  async function choosePharmacy(choice: PharmacyChoice | undefined) {
    vm.pharmacy = choice?.id === OTHER_OPTION ? none : choice ?? none
    if (choice?.id !== OTHER_OPTION) return
    const found = await modalService.open({
      templateUrl: templateUrls.pharmaciesSearch, controller: 'PharmaciesSearchCtrl',
    }).result.catch(() => undefined)
    if (!found) return
    if (!vm.pharmacies.some(({ id }) => id === found.id)) vm.pharmacies = [{ ...found, lines: placeLines(found) }, ...vm.pharmacies]
    vm.pharmacy = found
  }

  async function submit() {
    const { daysSupply, pharmacy, prescriptionNumber, refillsRemaining } = vm
    const fill: PrescriptionFill = {
      memberPharmaceutical: memberPharmaceuticalId, date: vm.date!, daysSupply: daysSupply!, refillsRemaining,
      pharmacy: chosen(pharmacy) ?? null, prescriptionNumber: prescriptionNumber || null,
    }
    const isRight = await modalService.open({
      templateUrl: templateUrls.confirmMedicationRefillModal,
      resolve: { data: { ...fill, pharmacyName: fill.pharmacy ? [pharmacy!.name, ...placeLines(pharmacy!)].join(', ') : undefined } },
    }).result.then(() => true, () => false)
    if (!isRight) return
    await vm.saving.send(
      () => medicPharmaciesService.createPrescriptionFill(fill),
      () => modalInstance.close(medicationActionService.STATES.REFILL_REPORTED),
      { entry: fill, found: () => isReported(fill.date), success: translate('Your refill information has been saved.') })
  }
  const isReported = (date: string) => added.find(({ historical_prescription_fills: earlier, prescription_fill: latest }) =>
    [latest, ...earlier ?? []].filter((fill) => isAlike(fill?.date, date)))

  profileService.getProfile().then(({ user }) => { vm.dates.minDate = toDay(user?.date_of_birth)?.format(ISO_DATE_FORMAT) ?? datePickerOptions.minDate }, () => {})
  return vm
}
export type AddRefillModalCtrl = ReturnType<typeof AddRefillModalCtrl>
