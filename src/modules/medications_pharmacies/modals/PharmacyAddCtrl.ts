import { nextTick, reactive } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { backBySteps } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { isSameId } from '@/core/isSameId'
import { loading } from '@/core/loading/loading'
import type { Loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import { isAlike } from '@/core/sending/isAlike'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import type { Pharmacy, PharmacyEntry } from '../pharmaciesService'

const { PHARMACY_MIXPANEL_TEXT, settings: { BAD_REQUEST } } = OV_CONSTANTS
const TIME_TO_READ_TOAST = 2_000

/** The refusal of a phone number, which may come without the field's name. */
const refusalOf = (error: unknown) => {
  const { '': general, phone } = refusalsOf(error)
  return general ?? phone
}

/** Adds a pharmacy that the directory seems to lack, and closes with it. */
export function PharmacyAddCtrl(
  { accountsService, commonUtils, mixPanelService, pharmaciesService }: Services,
  { modalInstance }: { modalInstance: ModalInstance<Pharmacy> },
) {
  const form = useForm()
  const phoneFailure = () => translateMarkup(
    'An error occurred while verifying your phone number. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
  const vm = reactive({
    form,
    pharmacy: {
      name: '', address_line_1: '', address_line_2: '', city: '', state: '', zipcode: '', phone: '',
    } satisfies PharmacyEntry,
    states: loading(() => accountsService.getStateOptions()),
    /** Pharmacies in the directory that may be the same; undefined while the form shows. */
    matches: undefined as Loading<Pharmacy[]> | undefined,
    checking: sending(phoneFailure, { mayRepeat: true, outcomes: { [BAD_REQUEST]: refusePhone } }),
    adding: sending(
      () => translateMarkup('An error occurred while adding pharmacy. Please contact us at [[email]].'),
      { form, outcomes: { [BAD_REQUEST]: refuseEntry } }),
    /** Set once the pharmacy has been added: the dialog then closes by itself. */
    nonDismissable: false,
    track, entered, findMatches, matchFailure, submitPharmacy, edit, leave,
  })
  /** The last accepted number, which isn't checked again. */
  let goodPhone: string | undefined
  let added: Pharmacy | undefined
  let handOver = () => {}

  function track(action: string) {
    mixPanelService.trackEvent(`Medicines - Add a Pharmacy - ${action}`)
  }
  function entered(field: keyof PharmacyEntry, label: string) {
    if (vm.pharmacy[field]) track(`Entered ${label} Field`)
  }

  const described = (): PharmacyEntry => ({ ...vm.pharmacy, address_line_2: vm.pharmacy.address_line_2 || undefined })
  function findMatches() {
    track('Clicked Add Pharmacy')
    vm.adding.failure = undefined
    const entry = described()
    return vm.checking.send(async () => {
      if (entry.phone !== goodPhone) await pharmaciesService.validatePhoneNumber(entry.phone)
      goodPhone = entry.phone
    }, () => {
      vm.matches = loading(async () => {
        const matches = await pharmaciesService.matchPharmacy(entry)
        mixPanelService.trackEvent(PHARMACY_MIXPANEL_TEXT, { name: 'match', type: matches.length > 0 })
        return matches
      })
    })
  }
  function refusePhone(error: ApiError) {
    const refusal = refusalOf(error)
    if (!refusal) return phoneFailure()
    form.setError('phone', refusal)
  }
  function matchFailure(error: unknown) {
    return refusalOf(error) ?? translateMarkup(
      'An error occurred while matching pharmacy. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
  }

  /** Adds the match with this id, or a new pharmacy. */
  async function submitPharmacy(pharmacy_id?: number) {
    if (added || vm.adding.isSending) return
    track('Selected Pharmacy from The Pharmacy You Entered May Already Exist List')
    const entry = described()
    const { name, phone, zipcode } = entry
    const body = pharmacy_id ? { pharmacy_id } : entry
    await vm.adding.send(() => pharmaciesService.addPharmacy(body), (pharmacy) => {
      added = pharmacy
      vm.nonDismissable = true
      commonUtils.showSuccessToast(translate('[[name]] has been added', { name: pharmacy.name }))
      // This second `send` only waits: while it runs, Escape can't dismiss the dialog and lose the pharmacy.
      void vm.adding.send(() => new Promise<void>((end) => {
        handOver = end
        setTimeout(end, TIME_TO_READ_TOAST)
      }), () => modalInstance.close(pharmacy), { about: pharmacy })
    }, {
      // After a lost answer the member may choose another match: `about` marks that as a new change, not another try.
      about: pharmacy_id, entry: body,
      found: async () => (await pharmaciesService.getPharmacies({}, false)).find((own) =>
        pharmacy_id ? isSameId(own.id, pharmacy_id) : isAlike({ name, phone, zipcode }, own)),
      success: translate('[[name]] has been added', { name }),
    })
  }
  /** Refusals of single fields lead back to the form and show there. */
  function refuseEntry(error: ApiError) {
    const { '': general, ...refusals } = refusalsOf(error)
    const fields = Object.entries(refusals).filter(([name]) => name in vm.pharmacy)
    if (fields.length) {
      edit()
      void nextTick(() => { for (const [name, text] of fields) form.setError(name, text) })
      return general
    }
    return general ?? Object.values(refusals)[0] ?? translateMarkup('An error occurred while adding pharmacy. Please contact us at [[email]].')
  }
  function edit() { vm.matches = undefined }
  backBySteps(() => !vm.matches || vm.nonDismissable, () => { if (!vm.adding.isSending) edit() }, modalInstance)
  // The form's own question would miss changes: after the list of matches its fields are drawn anew and count as untouched.
  askToLeave(() => !added && Object.values(vm.pharmacy).some(Boolean), modalInstance)

  function leave() {
    if (added) handOver()
    else modalInstance.dismiss()
  }
  return vm
}
export type PharmacyAddCtrl = ReturnType<typeof PharmacyAddCtrl>
