/*
 * Runs the dialog in which a member searches for a diagnosis and adds it, or edits one that is
 * already recorded. `editedId` decides between the two: with it, the dialog loads that record and
 * saving updates it; without it, saving adds a new one. Choosing a diagnosis in the search leads
 * through `fillIn` to the form, whose entries live in `told`, so that they survive going back and
 * can be checked on leaving. After a save, the dialog either closes or starts again at the search.
 */
import type { MomentInput } from 'moment'
import { computed, reactive, watch } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { backBySteps } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { additions } from '@/core/sending/additions'
import { isAlike } from '@/core/sending/isAlike'
import { overNewest } from '@/core/sending/overNewest'
import { sending } from '@/core/sending/sending'
import { contains } from '@/core/texts/contains'
import { toDay } from '@/core/texts/days'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import { memberDates } from '../timeframe/timeframe'

const {
  ADD_NEW_DIAGNOSIS, DIAGNOSIS_SCREEN: { ADD, EDIT, SEARCH }, ISO_DATE_FORMAT, numericConstants: { SEARCH_MINIMUM_CHARACTERS },
  settings: { NOT_FOUND }, templateUrls,
} = OV_CONSTANTS
const TITLES = { [SEARCH]: 'Search Diagnoses', [ADD]: 'Add Diagnosis', [EDIT]: 'Edit Diagnosis' }

interface Diagnosis { id: number, name: string }
/**
 * Fits both the form and a loaded record, so `bodyOf` can turn either into the same shape.
 */
interface Told { status?: number, severity?: number, treatment?: string | null, diagnosis_end_date?: MomentInput }
const emptyForm = () => ({
  status: undefined as number | undefined, severity: undefined as number | undefined, treatment: '',
  diagnosis_end_date: undefined as MomentInput,
})

export function addEditDiagnosisCtrl(services: Services, { memberHLDId, modalInstance }: { memberHLDId?: number, modalInstance: ModalInstance }) {
  const { $featureFlags, clinicalSummaryService, commonUtils, 'HealthData/HealthDataService': healthData, modalService, myHealthService } = services
  // Decides whether a new diagnosis is sent by its name or by its id.
  const takesWords = !!$featureFlags.fetchedFeatureFlags.useFHIRHealthData
  // Cleared when the record turns out to be gone and after `startAgain`; from then on, saving adds
  // instead of updating.
  let editedId = memberHLDId
  /** Whether the form was sent. Any try may have saved the diagnosis, even if its answer was lost. */
  let isSent = false
  /** After a lost answer, finds the new diagnosis among others of its name. */
  const known = additions(() => clinicalSummaryService.getClinicalSummaryOverview({}, true))
  const check = useForm()
  /** The form for each chosen diagnosis, in case the member goes back to it. */
  const told = new Map<number, ReturnType<typeof emptyForm>>()
  const problem = () => translateMarkup(
    'An error occurred for add diagnosis. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')

  const vm = reactive({
    screen: memberHLDId ? EDIT : SEARCH,
    title: computed((): string => TITLES[vm.screen]!),
    check,
    isComplete: computed((): boolean => !!vm.records.data && check.valid),
    form: emptyForm(),
    dates: memberDates(),
    records: loading(async () => {
      // Only the record's own request has a `catch`: if the record is gone, the two lists still
      // load and `detail` is undefined. A failure of either list fails the whole loading.
      const [choices, diagnoses, detail] = await Promise.all([
        myHealthService.getHLDAddChoices(), myHealthService.searchHLD(),
        editedId ? myHealthService.getMemberHLDDetail(editedId).catch(searchInstead) : undefined,
      ])
      // Leave out diagnoses without a name, as nobody could choose them.
      return { ...choices, diagnoses: diagnoses.filter(({ name }) => name), detail }
    }),
    problem,
    /** The diagnosis to be changed isn't there any more. */
    isGone: false,
    search: '',
    found: computed((): Diagnosis[] => {
      const all = vm.records.data?.diagnoses ?? []
      // Too short a search shows the whole list. Spaces around the text don't count towards its
      // length.
      return vm.search.trim().length < SEARCH_MINIMUM_CHARACTERS ? all : all.filter(({ name }) => contains(name, vm.search))
    }),
    selectedDiagnose: undefined as Diagnosis | undefined,
    saving: sending(problem, { form: check }),
    // Opens the form for the chosen diagnosis, so `selectedDiagnose` must be set before. The form
    // is the very object kept in `told`, not a copy, so whatever is typed is remembered without a
    // further step. Messages left from the diagnosis before are cleared.
    fillIn() {
      check.reset()
      vm.saving.failure = undefined
      vm.isGone = false
      const { id } = vm.selectedDiagnose!
      if (!told.has(id)) told.set(id, emptyForm())
      vm.form = told.get(id)!
      vm.screen = ADD
    },
    save,
    close: () => modalInstance.dismiss({ apiSuccess: isSent }),
  })
  /** If the diagnosis is gone, opens the search, to add it anew. */
  function searchInstead(error: ApiError) {
    // Other failures are passed on, so that the loading fails instead of leading to the search.
    if (error.status !== NOT_FOUND) throw error
    editedId = undefined
    vm.isGone = true
    vm.screen = SEARCH
  }

  // Gives empty entries one form, '' for a missing treatment or date. Otherwise null in a record
  // and '' in the form would look like a change.
  const bodyOf = ({ diagnosis_end_date, severity, status, treatment }: Told) => ({
    status: status!, severity: severity!, treatment: treatment ?? '', diagnosis_end_date: toDay(diagnosis_end_date)?.format(ISO_DATE_FORMAT) ?? '',
  })
  /** The diagnosis as it was loaded, then each version that was sent. `overNewest` compares with these. */
  let before: ReturnType<typeof bodyOf>[] = []

  function save(action?: string) {
    // An edit starts without a chosen diagnosis, so both can be undefined; the update goes by
    // `editedId` instead.
    const { id, name } = vm.selectedDiagnose ?? {}
    const body = bodyOf(vm.form)
    // Kept for this send, as `startAgain` clears `editedId`.
    const edited = editedId
    const deed = edited ? 'updated' : 'added'
    const success = translate(`Nice! You’ve successfully ${deed} your diagnosis.`)
    isSent = true

    return vm.saving.send((): Promise<unknown> => {
      // Reads the record again before updating, and sends what `overNewest` makes of the earlier
      // versions, this form and that reading.
      if (edited) return overNewest(before, body, () => myHealthService.getMemberHLDDetail(edited).then(bodyOf))
        .then((newest) => myHealthService.updateMemberHLD(edited, newest))
      return takesWords ? healthData.addDiagnosis({ ...body, diagnose: name! }) : myHealthService.addMemberHLD({ ...body, diagnose: id! })
    }, () => {
      if (action === ADD_NEW_DIAGNOSIS) return startAgain(deed)
      commonUtils.showSuccessToast(success)
      modalInstance.close()
    }, {
      // With `action`, the button pressed last decides what follows after a lost answer.
      about: id, success, entry: [body, action], correct: (added) => myHealthService.updateMemberHLD(added.id, body),
      found: edited ? undefined : () => {
        // Whole years from `minDate` to the entered date. From 1 June 1980 to 1 March 2020 that is
        // 39, so a record with a `diagnosis_age` of 38, 39 or 40 matches.
        const age = toDay(body.diagnosis_end_date)!.diff(vm.dates.minDate, 'years')
        return known.find(({ summary }) => summary.diagnosis?.filter((one) =>
          one.self_reported && isAlike(one.name, name) && Math.abs(Number(one.diagnosis_age) - age) <= 1))
      },
    })
  }

  // Gets the dialog ready for another diagnosis. `told` has to be emptied too, or the entries just
  // saved would count as unsaved on leaving.
  function startAgain(deed: string) {
    editedId = undefined
    told.clear()
    check.reset()
    Object.assign(vm, { form: emptyForm(), search: '', selectedDiagnose: undefined, screen: SEARCH })
    modalService.open({
      templateUrl: templateUrls.addEditDiagnosisSuccessModal,
      resolve: { heading: translate(deed === 'updated' ? 'Diagnosis Details Successfully Updated' : 'Diagnosis Details Successfully Added') },
    })
  }

  // JSON leaves out undefined fields, so an untouched form is just {"treatment":""}, and a chosen
  // status of 1 already makes a difference.
  const empty = JSON.stringify(emptyForm())
  // Back at the search, only `told` still has what was typed, so look for unsaved entries there.
  askToLeave(() => [...told.values()].some((one) => JSON.stringify(one) !== empty), modalInstance)
  // Only the form for adding has a step to go back to, the search. While a save is being sent, the
  // screen stays as it is.
  backBySteps(() => vm.screen !== ADD, () => { if (!vm.saving.isSending) vm.screen = SEARCH }, modalInstance)
  // Runs once the record has loaded: keeps it as the first version to compare with, then fills the
  // form from it.
  watch(() => vm.records.data?.detail, (detail) => {
    if (detail) {
      before = [bodyOf(detail)]
      Object.assign(vm.form, { ...detail, treatment: detail.treatment ?? '', diagnosis_end_date: toDay(detail.diagnosis_end_date) })
    }
  })
  return vm
}
export type addEditDiagnosisCtrl = ReturnType<typeof addEditDiagnosisCtrl>
