import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { loading } from '@/core/loading/loading'
import type { Loading } from '@/core/loading/loading'
import { refusalsOf } from '@/core/rest/refusals'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { StateOption } from '@/modules/login/accountsService'
import { useForm } from '@/shared/forms/useForm'
import type { ModalInstance } from '@/shared/modal/modalService'
import type { Pharmacy, PharmacyEntry } from '../pharmaciesService'

const TIME_TO_READ_TOAST = 2_000

/** What the server says, however it names it. */
const refusalOf = (error: unknown) => {
  const { '': general, phone } = refusalsOf(error)
  return general ?? phone
}

/** Adds a pharmacy that the directory seems to lack. Closed with it. */
export function PharmacyAddCtrl(
  { accountsService, commonUtils, mixPanelService, pharmaciesService }: Services,
  { modalInstance }: { modalInstance: ModalInstance<Pharmacy> },
) {
  const vm = reactive({
    form: useForm(),
    pharmacy: {
      name: '', address_line_1: '', address_line_2: '', city: '', state: '', zipcode: '', phone: '',
    } satisfies PharmacyEntry,
    states: [] as StateOption[],
    /** What the directory has that it may be; nothing while the member describes it. */
    matches: undefined as Loading<Pharmacy[]> | undefined,
    error: undefined as string | Markup | undefined,
    isAdding: false,
    /** Escape would lose what has just been added. */
    nonDismissable: false,
    track, entered, findMatches, matchFailure, submitPharmacy, leave,
  })
  let added: Pharmacy | undefined

  function track(action: string) {
    mixPanelService.trackEvent(`Medicines - Add a Pharmacy - ${action}`)
  }
  function entered(field: keyof PharmacyEntry, label: string) {
    if (vm.pharmacy[field]) track(`Entered ${label} Field`)
  }

  async function findMatches() {
    track('Clicked Add Pharmacy')
    vm.error = undefined
    try {
      await pharmaciesService.validatePhoneNumber(vm.pharmacy.phone)
    } catch (error) {
      const refusal = refusalOf(error)
      if (refusal) vm.form.setError('phone', refusal)
      else {
        vm.error = translateMarkup(
          'An error occurred while verifying your phone number. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
      }
      return
    }
    vm.matches = loading(async () => {
      const matches = await pharmaciesService.matchPharmacy(vm.pharmacy)
      mixPanelService.trackEvent(OV_CONSTANTS.PHARMACY_MIXPANEL_TEXT, { name: 'match', type: matches.length > 0 })
      return matches
    })
  }

  function matchFailure(error: unknown) {
    return refusalOf(error) ?? translateMarkup(
      'An error occurred while matching pharmacy. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
  }

  /** With the id of a match it is that one, without it is a new one. */
  async function submitPharmacy(pharmacy_id?: number) {
    if (vm.isAdding) return
    vm.isAdding = true
    vm.error = undefined
    track('Selected Pharmacy from The Pharmacy You Entered May Already Exist List')
    try {
      added = await pharmaciesService.addPharmacy(pharmacy_id ? { pharmacy_id } : vm.pharmacy)
    } catch (error) {
      vm.error = refusalOf(error)
        ?? translateMarkup('An error occurred while adding pharmacy. Please contact us at [[email]].')
      vm.isAdding = false
      return
    }
    commonUtils.showSuccessToast(translate('[[name]] has been added', { name: added.name }))
    vm.nonDismissable = true
    setTimeout(leave, TIME_TO_READ_TOAST)
  }

  function leave() {
    if (added) modalInstance.close(added)
    else modalInstance.dismiss()
  }

  accountsService.getStateOptions().then(
    (states) => { vm.states = states }, () => { vm.error = translate('An error occurred while loading data.') })
  return vm
}
export type PharmacyAddCtrl = ReturnType<typeof PharmacyAddCtrl>
