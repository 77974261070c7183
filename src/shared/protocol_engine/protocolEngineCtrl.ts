import type { Moment, MomentInput } from 'moment'
import { computed, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isSameId } from '@/core/isSameId'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import moment from '@/core/texts/moment'
import { searchSection } from '../book_appointment/searchSection'
import type { ProviderSearchQuery } from '../commonUtils/care/providerSearchQuery'
import { isExpected } from '../commonUtils/errors/expectedStatuses'
import type { CareOptions, ProtocolQuestion, ProtocolRequest } from '../records/schedulingRecords'

type Answer = string | number | boolean | MomentInput
export interface AskedQuestion extends ProtocolQuestion {
  /** Text or date while it is being entered. */
  draft?: string | Moment
  /** As the member gave it. */
  value?: Answer
  /** As the platform understands it. */
  answer?: string | number
}

export interface Protocol {
  providerId?: number | string
  placeId?: number | string
  isUrgentCare?: boolean
  isAdultVaccine?: boolean
  /** Set if the date of birth is known before the first question. */
  dateOfBirth?: string
  mixPanelParentText: string
  /** Replaces the usual analytics event for a choice from a list. */
  trackChoice?: (choice: Answer, question: string) => void
  onCareOptions(options: CareOptions): void
  /** Runs with the providers who fit better. */
  onNotFit(recommended: string[]): void
  onFailure(): void
  closeModal(): void
  /** The patient's details, to search for another kind of care. */
  toSearchFor?(): ProviderSearchQuery
}
interface Outcome { next: ProtocolQuestion[], care_options?: CareOptions, isFit?: boolean, fitting?: string[] | null }

const { appointmentTypes, ISO_DATE_FORMAT, mainMenuKeys } = OV_CONSTANTS
const FIVE_YEARS = 60
const TESTS = ['Associate COVID Testing', 'COVID Testing']

/** Asks question after question, until the platform knows whether the care fits and what the visit can be for. */
export function protocolEngineCtrl(protocol: Protocol) {
  const { commonUtils, mixPanelService, schedulingService } = Orvia.services
  const { closeModal, mixPanelParentText, trackChoice = (value, question) => mixPanelService.trackEvent(`Answered ${question}`, protocol.isUrgentCare ? { value } : {}) } = protocol
  /** Index of the chosen provider's first own question. The questions before it only find out which providers fit. */
  let ownQuestions: number | undefined
  /** Answers that the next request sends. */
  let given: ProtocolRequest = { current_protocol: {}, past_protocols: [] }

  const vm = reactive({
    questions: [] as AskedQuestion[],
    /** Index of the question being answered. Not its id, as the same id may come twice. */
    editing: undefined as number | undefined,
    careOptions: undefined as CareOptions | undefined, answer, track,
    isBegun: computed((): boolean => vm.questions.some(({ value }) => value !== undefined)),
    /** From the latest answer to a question about age. */
    dateOfBirth: computed((): string | undefined => vm.questions.findLast(({ type, value }) => type === 'age' && value)?.value as string | undefined),
    /** The providers who fit better: their NPIs, or ids of urgent care locations. */
    recommended: [] as string[],
    asking: loading(ask),
    /** All is answered, and nothing is being changed. */
    isDone: computed((): boolean => !!vm.careOptions && vm.editing === undefined && !vm.asking.isLoading),
  })
  watch(() => vm.asking.data, (outcome) => { if (outcome) take(outcome) })
  watch(() => vm.asking.error, (error) => { if (error && !isExpected(error)) protocol.onFailure() })

  /** Analytics get the answers only for bookings that began in the search. */
  function track(event: string, properties?: Record<string, unknown>) {
    const section = searchSection()
    mixPanelService.trackEvent(mixPanelParentText + event, section && properties, false, undefined, section)
  }

  async function ask(): Promise<Outcome> {
    const ids = protocol.isUrgentCare
      ? { location_id: String(protocol.providerId), appointment_type: appointmentTypes.urgentCare }
      : { practice_location: protocol.placeId, provider: protocol.providerId }
    const isOwn = ownQuestions !== undefined
    const { care_options, next_protocol, npi = '', recommended_providers: fitting } =
      await schedulingService.getAppointmentProtocol({ ...ids, ...given, date_of_birth: vm.dateOfBirth ?? protocol.dateOfBirth }, isOwn)
    const next = next_protocol ? [next_protocol] : []
    if (isOwn || fitting === undefined) return { next, care_options }
    if (!fitting?.some((one) => isSameId(one, npi))) return { next, fitting, isFit: false }
    const own = await schedulingService.getAppointmentProtocol(ids, true)
    if (own.next_protocol) next.push(own.next_protocol)
    // If the provider has neither questions nor options of their own, the earlier options still hold.
    return { next, care_options: own.care_options ?? (next.length ? undefined : care_options), fitting, isFit: true }
  }

  function take({ care_options, fitting, isFit, next }: Outcome) {
    const current = vm.questions.at(-1)
    if (isFit) ownQuestions = vm.questions.length
    if (fitting !== undefined) vm.recommended = fitting ?? []
    vm.questions.push(...next)
    if (isFit === false) notFit(current)
    else if (care_options) offer(care_options, current)
  }

  /** Inputs for dialogs that offer another kind of care. */
  const triage = () => ({ closeProtocolModal: closeModal, mixPanelParentText, query: protocol.toSearchFor?.() })
  function notFit(current?: AskedQuestion) {
    // Without questions there is no answer to change, so the dialog closes.
    if (!vm.questions.length) closeModal()
    if (protocol.isAdultVaccine && current?.type === 'age' && Number(current.answer) < FIVE_YEARS) {
      commonUtils.childCovidTestModal({ ...triage(), mainMenuKeysId: mainMenuKeys.urgentCare })
    } else protocol.onNotFit(vm.recommended)
  }

  /** Hands on the care options. If their code means a COVID-19 test, opens a dialog that leads to its booking instead. */
  function offer(options: CareOptions, current?: AskedQuestion) {
    const [associate, general] = TESTS.map((name) => options[name]?.['Phone Call']?.code)
    if (associate === 'PH2' && current?.id === 'AT1') {
      commonUtils.redirectToSpecialCareModal({ ...triage(), mainMenuKeysId: mainMenuKeys.adultVaccine, variant: 'scheduleCovidTest' })
    } else if (general === 'PH2') {
      commonUtils.redirectToSpecialCareModal({ ...triage(), mainMenuKeysId: mainMenuKeys.urgentCare, variant: 'reserveCovidTest' })
    } else if (associate === 'PH3') commonUtils.alternativeOptionsModal(triage())
    else {
      vm.careOptions = options
      protocol.onCareOptions(options)
    }
  }

  function answer(index: number, value: Answer) {
    const question = vm.questions[index]!
    const { id, message, type } = question
    const chosen = type === 'age' ? moment(value as MomentInput).format(ISO_DATE_FORMAT) : value
    vm.editing = undefined
    if (chosen === question.value) return
    const said = type === 'boolean' ? (value ? 'True' : 'False')
      : type === 'age' ? moment().diff(chosen as string, 'months') : value as string | number
    if (type === 'list') trackChoice(said, message)
    else if (type === 'boolean') track(`${message} - Clicked ${value ? 'Yes' : 'No'}`)
    else track(`Entered ${message}`, { value: said })

    // Later questions depended on the old answer.
    vm.questions.splice(index + 1)
    vm.careOptions = undefined
    if (ownQuestions !== undefined && index < ownQuestions) ownQuestions = undefined
    Object.assign(question, { value: chosen, answer: said })
    given = {
      current_protocol: { question: { id, message, type }, answer: said },
      past_protocols: vm.questions.slice(ownQuestions ?? 0, -1).map((past) =>
        ({ question: { id: past.id, type: past.type }, answer: { message: past.answer! } })),
    }
    void vm.asking.load()
  }
  return vm
}
export type ProtocolEngineCtrl = ReturnType<typeof protocolEngineCtrl>
