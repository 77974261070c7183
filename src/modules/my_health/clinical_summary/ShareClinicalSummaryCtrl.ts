import { computed, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { isSafeAddress } from '@/core/native/isSafeAddress'
import { openAddress } from '@/core/native/openAddress'
import type { Services } from '@/core/orvia'
import { refusalsOf } from '@/core/rest/refusals'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { endOfDay, toDay } from '@/core/texts/days'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import type { KinfoldMember, KinfoldRelationshipChoice } from '@/modules/kinfold/kinfoldMember'
import { toUTC } from '@/shared/commonUtils/dates/toUTC'
import { useForm } from '@/shared/forms/useForm'
import type { Choice } from '../choice'
import { endsBeforeStart } from '../timeframe/timeframe'
import type { Timeframe } from '../timeframe/timeframe'
import { recipientsOf } from './recipients'
import type { Recipient } from './recipients'

const { formats: { filterDateTime }, ROUTE_STATES: { SHARE_CLINICAL_SUMMARY }, settings: { BAD_REQUEST }, templateUrls } = OV_CONSTANTS
const SELF = 'Self'

/** Sends the health summary to somebody by e-mail, or hands it to the member as a document. */
export function ShareClinicalSummaryCtrl(services: Services, { params }: ScreenInputs) {
  const { appStorage, clinicalSummaryService, commonUtils, deviceService, doctorsService, familyMemberService, kinfoldService, modalService } = services
  const isSharing = router.globals.current.name === SHARE_CLINICAL_SUMMARY
  const emptySections = [params.emptySections ?? []].flat().map(Number)

  const vm = reactive({
    isSharing,
    form: useForm(),
    choices: loading(loadChoices),
    recipient: undefined as Recipient | undefined,
    person: { firstName: '', lastName: '', email: '', relationship: undefined as KinfoldRelationshipChoice | undefined },
    /** The family knows it. */
    isRelationshipKnown: false,
    hasTimeframe: false,
    timeframe: { startDate: undefined, endDate: undefined } as Timeframe,
    sections: [] as number[],
    providers: [] as number[],
    isEmpty: (section: Choice) => emptySections.includes(section.id),
    lacksSections: false, lacksProviders: false,
    apiError: undefined as string | undefined,
    chooseRecipient, send, openHistory,
    allSections: computed({ get: (): boolean => vm.sections.length === fullSections().length, set: (all: boolean) => { vm.sections = all ? fullSections() : [] } }),
    allProviders: computed({
      get: (): boolean => vm.providers.length === vm.choices.data?.providers.length,
      set: (all: boolean) => { vm.providers = all ? vm.choices.data!.providers.map(({ id }) => id) : [] },
    }),
    goBack: () => void commonUtils.goBackToState(params.params, 'clinical_summary'),
  })

  const fullSections = () => (vm.choices.data?.sections ?? []).map(({ id }) => id).filter((id) => !emptySections.includes(id))

  async function loadChoices() {
    const [sections, relationships, family, tree, kinfold, found, ageOfConsent] = await Promise.all([
      clinicalSummaryService.getClinicalSummarySectionChoices(), kinfoldService.getKinfoldRelationshipChoices(),
      familyMemberService.getFamilyMemberList(), familyMemberService.getFamilyHistoryTree(),
      kinfoldService.getKinfoldMembers({ exclude_invites: true }), doctorsService.getAssociatedDoctors(), kinfoldService.getAgeOfConsent(),
    ])
    if (!Array.isArray(kinfold)) throw kinfold
    const users = found.results.flatMap(({ is_practice, result_object }) =>
      is_practice || !result_object.user ? [] : [{ id: result_object.id, user: result_object.user }])
    const ofAgeBefore = moment().subtract(ageOfConsent ?? OV_CONSTANTS.MINIMUM_REGISTRATION_AGE, 'years')
    return {
      sections, relationships,
      recipients: recipientsOf({ family, tree, kinfold: kinfold as KinfoldMember[], providers: users.map(({ user }) => user) }, ofAgeBefore),
      providers: users.map(({ id, user }) => ({ id, fullName: user.full_name ?? '' })),
    }
  }

  function chooseRecipient({ email, firstName, lastName, relationship }: Recipient) {
    const known = vm.choices.data!.relationships.find(({ id }) => id.toLowerCase() === relationship?.toLowerCase())
    vm.person = { email, firstName, lastName, relationship: known }
    vm.isRelationshipKnown = !!known
  }

  async function send() {
    vm.lacksSections = !vm.sections.length
    vm.lacksProviders = !vm.providers.length && !!vm.choices.data?.providers.length
    if (vm.lacksSections || vm.lacksProviders || endsBeforeStart(vm.timeframe)) return
    vm.apiError = undefined
    // A window opened later, when the document is ready, would count as a pop-up.
    const view = isSharing || deviceService.isMobileApp ? null : window.open('', '_blank')
    try {
      const { file_url } = await clinicalSummaryService.shareClinicalSummary({ ...personOf(), ...contentOf() })
      if (isSharing) return await confirm()
      if (view && file_url && isSafeAddress(file_url)) view.location.href = file_url
      else openAddress(file_url, '_system')
      vm.goBack()
    } catch (error) {
      view?.close()
      vm.apiError = Object.values(refusalsOf(error))[0] ?? ((error as { status?: number }).status === BAD_REQUEST
        ? translate('Please check the data you have entered.')
        : translate('An error occurred while sharing health summary. Please refresh. If problem persists, contact administrator.'))
    }
  }

  function personOf() {
    const { email, firstName, lastName, relationship } = vm.person
    if (isSharing) return { email, first_name: firstName, last_name: lastName, relationship: relationship!.id }
    const own = appStorage.get<UserInfo>('user_info')
    return { email: own?.email ?? '', first_name: own?.first_name ?? '', last_name: own?.last_name ?? '', relationship: SELF }
  }
  function contentOf() {
    const { endDate, startDate } = vm.timeframe
    return {
      sections: vm.sections, physicians: vm.allProviders ? [] : vm.providers,
      from_date: startDate ? toUTC(toDay(startDate)?.startOf('day'), filterDateTime) : undefined,
      to_date: endDate ? toUTC(endOfDay(endDate), filterDateTime) : undefined,
    }
  }

  async function confirm() {
    const { firstName, lastName } = vm.person
    const kinfoldTerm = await kinfoldService.getKinfoldTerm().catch(() => OV_CONSTANTS.DEFAULT_KINFOLD_TERM)
    const opensKinfold = await modalService.open<void>({
      templateUrl: templateUrls.shareClinicalRecordConfirmation, windowClass: 'animate-bottom', size: 'SIZE_414',
      resolve: { fullName: `${firstName} ${lastName}`, firstName, kinfoldTerm },
    }).result.then(() => true, () => false)
    if (opensKinfold) void commonUtils.goToState('kinfold')
    else vm.goBack()
  }

  function openHistory() {
    modalService.open({
      templateUrl: templateUrls.shareClinicalHistoryModal, controller: 'ShareClinicalHistoryModalCtrl', size: 'SIZE_414', backdrop: 'static',
      windowClass: 'animate-bottom',
    })
  }

  watch(() => vm.hasTimeframe, () => { vm.timeframe = {} })
  watch(() => vm.choices.data, () => {
    vm.allSections = true
    if (vm.choices.data) vm.allProviders = true
  })
  return vm
}
export type ShareClinicalSummaryCtrl = ReturnType<typeof ShareClinicalSummaryCtrl>
