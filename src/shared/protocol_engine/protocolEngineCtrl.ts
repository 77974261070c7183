import { computed, reactive } from 'vue'
import type { Moment, MomentInput } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { Orvia } from '@/core/orvia'
import moment from '@/core/texts/moment'
import type { CareOptions, ProtocolQuestion, ProtocolRequest } from '@/modules/find_care/schedulingRecords'

type Answer = string | number | boolean | MomentInput
export interface AskedQuestion extends ProtocolQuestion {
  /** What stands in the field, while it is written. */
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
  /** Known before, or answered to a question. */
  dateOfBirth?: string
  mixPanelParentText: string
  /** In place of the ordinary report of what was chosen from a list. */
  trackChoice?: (choice: Answer, question: string) => void
  /** True when the member is led elsewhere. */
  onCareOptions(options: CareOptions): void
  onNotFit(recommended: string[]): void
  onFailure(error: unknown): void
  closeModal(): void
}

const { appointmentTypes, ISO_DATE_FORMAT, mainMenuKeys } = OV_CONSTANTS
const FIVE_YEARS = 60
const TESTS = ['Associate COVID Testing', 'COVID Testing']

/** Asks question after question, until the platform knows whether the care fits and what the visit can be for. */
export function protocolEngineCtrl(protocol: Protocol) {
  const { commonUtils, mixPanelService, schedulingService } = Orvia.services
  const { trackChoice = (value, question) => mixPanelService.trackEvent(`Answered ${question}`, protocol.isUrgentCare ? { value } : {}) } = protocol
  const newest = latest()
  /** Where the questions of the chosen provider begin; before that, they only tell who fits. */
  let ownQuestions: number | undefined

  const vm = reactive({
    questions: [] as AskedQuestion[], isLoading: false, editing: undefined as string | undefined,
    careOptions: undefined as CareOptions | undefined, dateOfBirth: protocol.dateOfBirth, answer,
    /** All is answered, and nothing is being changed. */
    isDone: computed((): boolean => !!vm.careOptions && vm.editing === undefined && !vm.isLoading),
  })

  const ids = (): ProtocolRequest => protocol.isUrgentCare
    ? { location_id: String(protocol.providerId), appointment_type: appointmentTypes.urgentCare }
    : { practice_location: protocol.placeId, provider: protocol.providerId }

  async function send(request: ProtocolRequest, isPhysician: boolean) {
    vm.isLoading = true
    try {
      const { care_options, next_protocol, npi, recommended_providers: fitting } =
        await newest(schedulingService.getAppointmentProtocol({ ...ids(), ...request }, isPhysician))
      const current = vm.questions.at(-1)
      if (next_protocol) vm.questions.push(next_protocol)
      vm.isLoading = false
      if (!isPhysician && fitting !== undefined) {
        if (!fitting?.includes(npi ?? '')) return notFit(fitting ?? [], current)
        ownQuestions = vm.questions.filter((one) => one.answer !== undefined).length
        return await send({}, true)
      }
      if (care_options) offer(care_options, current)
    } catch (error) {
      vm.isLoading = false
      protocol.onFailure(error)
    }
  }

  function notFit(fitting: string[], current?: AskedQuestion) {
    const { closeModal, mixPanelParentText } = protocol
    if (protocol.isAdultVaccine && current?.type === 'age' && Number(current.answer) < FIVE_YEARS) {
      commonUtils.childCovidTestModal({ closeProtocolModal: closeModal, mainMenuKeysId: mainMenuKeys.urgentCare, mixPanelParentText })
    } else protocol.onNotFit(fitting)
  }

  /** Tests are booked elsewhere, which the platform tells by their codes. */
  function offer(options: CareOptions, current?: AskedQuestion) {
    const { closeModal: closeProtocolModal, mixPanelParentText } = protocol
    const [associate, general] = TESTS.map((name) => options[name]?.['Phone Call']?.code)
    const triage = { closeProtocolModal, mixPanelParentText }
    if (associate === 'PH2' && current?.id === 'AT1') {
      commonUtils.redirectToSpecialCareModal({ ...triage, mainMenuKeysId: mainMenuKeys.adultVaccine, variant: 'scheduleCovidTest' })
    } else if (general === 'PH2') {
      commonUtils.redirectToSpecialCareModal({ ...triage, mainMenuKeysId: mainMenuKeys.urgentCare, variant: 'reserveCovidTest' })
    } else if (associate === 'PH3') commonUtils.alternativeOptionsModal(triage)
    else {
      vm.careOptions = options
      protocol.onCareOptions(options)
    }
  }

  function answer(index: number, value: Answer) {
    const question = vm.questions[index]!
    const given = question.type === 'age' ? moment(value as MomentInput).format(ISO_DATE_FORMAT) : value
    vm.editing = undefined
    if (given === question.value) return
    const said = question.type === 'boolean' ? (value ? 'True' : 'False')
      : question.type === 'age' ? moment().diff(given as string, 'months') : value as string | number
    if (question.type === 'age') vm.dateOfBirth = given as string

    // What came after it depended on the answer.
    vm.questions.splice(index + 1)
    vm.careOptions = undefined
    if (ownQuestions !== undefined && index < ownQuestions) ownQuestions = undefined
    Object.assign(question, { value: given, answer: said })
    const { id, message, type } = question
    if (type === 'list') trackChoice(said, message)
    void send({
      current_protocol: { question: { id, message, type }, answer: said },
      past_protocols: vm.questions.slice(ownQuestions ?? 0, -1).map((past) =>
        ({ question: { id: past.id, type: past.type }, answer: { message: past.answer! } })),
      ...vm.dateOfBirth && { date_of_birth: vm.dateOfBirth },
    }, ownQuestions !== undefined)
  }

  void send({ current_protocol: {}, past_protocols: [], ...vm.dateOfBirth && { date_of_birth: vm.dateOfBirth } }, false)
  return vm
}
export type ProtocolEngineCtrl = ReturnType<typeof protocolEngineCtrl>
