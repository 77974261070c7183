import { computed, nextTick, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sending, whenSent } from '@/core/sending/sending'
import { toDay } from '@/core/texts/days'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { numberOf } from '@/core/texts/numberOf'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import { whenBackInFront } from '@/core/whenBackInFront'
import { whileHere } from '@/core/whileHere'
import { scrollBehavior } from '@/shared/commonUtils/device/scrollBehavior'
import { openInfoModal } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import { onOutcome } from '@/shared/commonUtils/dialogs/queue/onOutcome'
import { asksForDetails, formOf, keepForm, keptForm } from '../medications/prescriptionForm'
import type { DrugPriceComparison, MemberPharmaceutical } from '../medicineRecords'
import { pricesOf } from '../medicineRecords'
import { cropOwnPicture } from '../ownPicture'
import { planPrices } from './planPrices'

const { MEDICATION_TAB, settings, templateUrls } = OV_CONSTANTS
/** Higher than any real price, so that an unknown one is never the lowest. */
const NO_PRICE = 100_000_000

export function MedicationDetailsCtrl(services: Services, { params }: ScreenInputs) {
  const { $featureFlags, clientConfigService, commonUtils, medicationActionService, modalService, prescriptionService } = services
  const id = params.memberPharmaceuticalId as string | undefined
  const wayBack = readWayBack()
  const here = whileHere()
  const hasFormulary = clientConfigService.isEnabled('formulary')
  const isFormulary = hasFormulary && !!params.isFormulary && params.isFormulary !== 'false'
  const tabs = isFormulary ? ['pricing'] : MEDICATION_TAB
  keptForm.remove()
  Orvia.rootScope.headerTitle = translate('Information')
  if (!id) {
    void leadOn('page_not_found')
    return
  }

  const vm = reactive({
    medicine: loading(load),
    prices: undefined as DrugPriceComparison | undefined,
    arePricesLoading: true,
    cheapest: computed((): number | undefined => {
      const lowest = Math.min(NO_PRICE, ...pricesOf(vm.prices).map(({ price }) => numberOf(price) ?? NO_PRICE))
      return lowest < NO_PRICE ? lowest : undefined
    }),
    plan: hasFormulary ? planPrices(services, id, params) : undefined,
    isFormulary, tabs,
    currentTab: Math.max(tabs.indexOf(String(params.tab ?? (params.section ? 'whatIsIt' : tabs[0]))), 0) as number | undefined,
    /** The section of the label that is open. */
    section: params.section as string | undefined,
    mayChange: mayChange('medication'),
    hasWayBack: !!wayBack.back,
    moving: sending(() => translate('This medicine is still in your current list. Please try again.')),
    removing: sending(() => translate('This medicine could not be removed. Please try again.')),
    picturing: sending(() => translateMarkup(
      'An error occurred while updating prescription image. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].'),
    {
      outcomes: {
        [settings.BAD_REQUEST]: () => translate('Please upload a valid image. The file you uploaded was either not an image or a corrupted image.'),
      },
    }),
    isBusy: computed((): boolean => vm.moving.isSending || vm.removing.isSending || vm.picturing.isSending),
    pictureError: undefined as string | Markup | undefined,
    isNoPicture: false as boolean | undefined,
    isOutOfRefills: computed((): boolean => {
      const { is_historical, prescription_fill: fill } = vm.medicine.data ?? {}
      return !is_historical && numberOf(fill?.refills_remaining) === 0 && !!toDay(fill?.next_refill_date)?.isSameOrBefore(moment(), 'day')
    }),
    goBack, setReminder, onImageChange, prescriptionModal, addMedicationToHistorical, refill, editMedication,
  })

  async function load(): Promise<MemberPharmaceutical> {
    const medicine = await here(prescriptionService.getPrescriptionOverview(id!, {
      ...hasFormulary ? { is_formulary: params.isFormulary } : {},
    }))
    // Without its drug there is nothing to show.
    if (!medicine.pharmaceutical) throw new TypeError('The medicine has no drug.')
    // A formulary drug isn't the member's medicine, so it can't be edited.
    const isEditable = !isFormulary && !medicine.is_historical && mayChange('medication')
    if ($featureFlags.fetchedFeatureFlags.newMedicineFlow && isEditable && !asksForDetails(params)) editMedication(medicine, true)
    return medicine
  }

  watch(() => vm.medicine.data, (medicine, before) => {
    if (!medicine) return
    const { pharmaceutical, quantity } = medicine
    const { name, ndc_code, strength, strength_measure } = pharmaceutical
    Orvia.rootScope.pageTitle = `${translate('Medicine')} - ${name}`
    prescriptionService.goodRXPriceCompare({
      // The strength as the platform writes it, such as ".5mg".
      name, quantity, dosage: [strength, strength_measure].join('') || undefined, ndc: ndc_code ?? undefined,
    }).then((prices) => { vm.prices = prices }, () => { vm.prices = undefined }).finally(() => { vm.arePricesLoading = false })
    if (vm.section && !before) void nextTick(() => document.getElementById(`section-${vm.section}`)?.scrollIntoView({ behavior: scrollBehavior() }))
  })

  function goBack() { void leadBack('medications_pharmacies') }

  const reload = () => { void vm.medicine.load() }
  /**
   * Loads the medicine again, as another tab, or a change whose answer
   * was lost, may have changed it. If that fails, what is shown stays.
   */
  async function lookAgain() {
    const before = vm.medicine.data
    const now = before && await here(prescriptionService.getPrescriptionOverview(before.id, { ignore_error: true })).catch(() => undefined)
    const isNews = !!now && JSON.stringify(now) !== JSON.stringify(before)
    if (isNews && vm.medicine.data === before && !vm.medicine.isLoading && !vm.isBusy) vm.medicine.data = now
  }
  if (!isFormulary) {
    whenBackInFront(lookAgain)
    whenSent(() => vm.medicine.data ? lookAgain() : reload())
  }

  function setReminder() {
    const { alert, id: memberPharmaceuticalId, instructions_for_use, pharmaceutical } = vm.medicine.data!
    modalService.open({
      templateUrl: templateUrls.medicineSetReminderModal, controller: 'MedicationSetReminderModalCtrl',
      resolve: {
        memberPharmaceuticalId, pharmaceuticalName: pharmaceutical.name, editMode: !!alert?.frequency,
        alertData: { ...alert, instructionForUse: instructions_for_use },
      },
    }).result.then(reload, lookAgain)
  }
  function refill() {
    const { id: medicineId, pharmaceutical } = vm.medicine.data!
    medicationActionService.refillPrescription(medicineId, pharmaceutical.name).result.then(reload, lookAgain)
  }
  function addMedicationToHistorical() {
    const { id: medicineId, pharmaceutical: { name } } = vm.medicine.data!
    const success = translate('[[name]] is now in your past medicines.', { name })
    void vm.moving.send(() => prescriptionService.historicalPrescription(medicineId), () => {
      commonUtils.showSuccessToast(success)
      reload()
    }, { success })
  }

  function prescriptionModal() {
    const { id: medicineId, pharmaceutical: { name } } = vm.medicine.data!
    const sure: ModalInstance = openInfoModal({
      heading: translate('Are you sure you want to remove this medicine?'),
      buttons: [
        { id: 'close-action', text: translate('Yes, I\'m Sure'), class: 'orvia-btns__primary', onClick: () => sure.close() },
        { id: 'dismiss-action', text: translate('Cancel'), class: 'orvia-btns__secondary', onClick: () => sure.dismiss() },
      ],
    })
    onOutcome(sure, {
      closed: () => {
        void vm.removing.send(() => prescriptionService.removePrescription(medicineId),
          () => leadBack('medications_pharmacies', {}, { replace: true }), { success: translate('[[name]] has been removed', { name }) })
      },
    })
  }

  function editMedication(medicine = vm.medicine.data!, replace = false) {
    keepForm(formOf(medicine))
    void openPage('add_medicine', {}, { waits: true, replace })
  }

  async function onImageChange(file: File) {
    vm.picturing.failure = vm.pictureError = undefined
    const { error, picture } = await cropOwnPicture(file, 'Medicine', 'Onboarding - Add Your Medicines - Add Image Of Your Card - ')
    vm.pictureError = error
    if (!picture) return
    await vm.picturing.send(
      () => prescriptionService.updatePrescriptionImage({ pill_image: picture.split('base64,')[1]! }, vm.medicine.data!.id),
      () => { vm.medicine.data!.pill_image = picture }, { success: translate('Changes saved') })
  }
  return vm
}
export type MedicationDetailsCtrl = NonNullable<ReturnType<typeof MedicationDetailsCtrl>>
