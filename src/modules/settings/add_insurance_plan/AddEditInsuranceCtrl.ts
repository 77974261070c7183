import { computed, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import { leadBack, leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import type { ScreenInputs } from '@/core/screens'
import { sameSession } from '@/core/storage/sameSession'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import { failureText } from '@/modules/insurance/failureText'
import type { MemberPayor, MemberPayorEntry, SavedMemberPayor } from '@/modules/insurance/payorService'
import { showRefusals } from '@/shared/forms/showRefusals'
import { useForm } from '@/shared/forms/useForm'
import { OTHER } from '../modals/insurance/InsurancePlanPayorModalCtrl'
import type { PickerInputs } from '../modals/insurance/InsurancePlanPayorModalCtrl'
import { askForTier } from './askForTier'
import { changedEntry, currentPlansOf, dataOf, emptyData, isHistoric, newEntry } from './insuranceForm'
import type { PayorState } from './insuranceForm'
import { insurerSignIn } from './insurerSignIn'

const { ADD_INSURANCE_MXPANEL_TEXT, INSURANCE_TIER, settings: { BAD_REQUEST, NOT_FOUND }, STATUS_LIST, templateUrls } = OV_CONSTANTS
const PREFIX = 'Insurance - Add Health Insurance Plan - '
const WRONG_CREDENTIALS = 'The given credentials are invalid. Please check the data you have entered.'

/** Adds an insurance plan, or changes the one that the address names. */
export function AddEditInsuranceCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, consentService, insurancePayorsService, loginService, mixPanelService, modalService, payorService, profileService } = services
  const memberPayorId = Number(params.memberPayorId) || undefined
  const memberPlanId = Number(params.memberPlanId) || undefined
  const { params: openerParams } = readWayBack()
  const isExpired = !!memberPayorId && openerParams?.status === STATUS_LIST.EXPIRED
  const [forChoice, forSaving] = [latest(), latest()]
  const track = (action: string) => mixPanelService.trackEvent(PREFIX + action)

  const vm = reactive({
    form: useForm(),
    data: emptyData(),
    payorState: 'MAIN' as PayorState,
    isEditing: !!memberPayorId,
    start: loading(async () => {
      const [insurances, record] = await Promise.all([
        insurancePayorsService.getInsurancePayors(),
        memberPayorId ? payorService.getMemberPayor(memberPayorId, memberPlanId) : undefined,
      ])
      return { current: currentPlansOf(insurances), record }
    }),
    /** On the way to the insurer's own page. */
    isLeaving: false,
    error: undefined as string | Markup | undefined,
    /** A list was closed without a choice. */
    lacksPayor: false,
    lacksPlan: false,
    /** The user name is nothing without the password, and the other way round. */
    lacksCredential: false,
    /** The insurer's portal has refused the credentials. The plan is there all the same. */
    refusedPayorId: undefined as number | undefined,
    /** The member's answer when asked about the plan to replace. */
    chosenTier: undefined as number | undefined,
    asksForStatus: computed((): boolean => vm.payorState === 'MAIN' && !!vm.data.healthInsurancePlan && !isExpired),
    asksForTier: computed((): boolean => {
      const { count = 0, secondary } = vm.start.data?.current ?? {}
      if (vm.payorState !== 'MAIN' || !vm.data.healthInsurancePlan) return false
      return vm.asksForStatus && vm.data.insuranceStatus ? !!secondary && !isHistoric(vm.data) : count > 1
    }),
    isComplete: computed((): boolean => {
      const { healthInsurancePlan, insuranceStatus, insuranceTier, payor } = vm.data
      return vm.form.valid && (vm.payorState !== 'MAIN' || (!!payor && (vm.isEditing || !!healthInsurancePlan)))
        && (!vm.asksForStatus || !!insuranceStatus) && (!vm.asksForTier || !!insuranceTier)
    }),
    buttonText: computed((): string => vm.isEditing ? 'Edit Insurance'
      : ({ MAIN: 'Add Insurance', SIGNUP_FOR_BETA: 'Done', INFORMATION_ONLY: 'Next' })[vm.payorState]),
    track, choosePayor, choosePlan, submit, reset, goBack,
  })
  const signIn = insurerSignIn(services, vm)

  const leave = () => leadBack('insurance_payors')
  function goBack() {
    track('Clicked Back')
    void leave()
  }
  function reset() {
    vm.data = emptyData()
    vm.form.reset()
  }

  // What members choose

  const pick = (options: PickerInputs) => forChoice(modalService.open({
    templateUrl: templateUrls.insurancePlanPayorModal, controller: 'InsurancePlanPayorModalCtrl', resolve: options,
  }).result.catch(() => undefined))

  async function choosePayor() {
    const { payor: before } = vm.data
    const payor = await pick({ modalFor: 'PAYOR', insurancePlanPayorInput: before })
    vm.lacksPayor = !payor && !before
    if (!payor) return
    vm.error = undefined
    track('Selected Insurance Provider')
    if (payor.id === OTHER.id) return offerBeta()
    if (before && before.id !== payor.id) vm.data = { ...emptyData(), member_insurance_id: vm.data.member_insurance_id }
    vm.data.payor = payor
    return signIn(payor)
  }

  async function choosePlan() {
    const { healthInsurancePlan: before, payor } = vm.data
    const plan = await pick({ modalFor: 'PLAN', insurancePlanPayorInput: before, extraData: { payor: payor!.id } })
    vm.lacksPlan = !plan && !before
    if (!plan) return
    vm.error = undefined
    vm.data.healthInsurancePlan = plan
    track('Selected Health Insurance Plan')
  }

  /** The insurer isn't in the list. Members may help to connect it, or just leave its name. */
  async function offerBeta() {
    reset()
    const accepts = await forChoice(modalService.open({
      templateUrl: templateUrls.unknownProviderBetaModal,
    }).result.then(() => true, () => false))
    if (!accepts) {
      vm.payorState = 'INFORMATION_ONLY'
      return
    }
    vm.isLeaving = true
    try {
      await forChoice(consentService.getConsentForMember(consentService.APPROVAL_TYPES.BETA_INSURANCE_INFORMATION_APPROVAL))
      vm.payorState = 'SIGNUP_FOR_BETA'
    } catch (error) {
      vm.error = failureText(error, translateMarkup(
        'An error occurred while sending information approval. [[linkStart]]Please Refresh[[linkEnd]]. If problem persists, please contact us at [[email]].'))
    }
    vm.isLeaving = false
  }

  watch(() => vm.start.data?.record, (record) => { if (record) vm.data = dataOf(record) })
  watch(() => vm.data.insuranceTier, () => { vm.chosenTier = undefined })
  watch(() => [vm.data.username, vm.data.password], () => { vm.lacksCredential = false })

  // It stands above the form, and what sends the form below.
  watch(() => vm.error, (error) => { if (error) window.scrollTo(0, 0) })

  // Saving

  async function submit() {
    const { data } = vm
    track(`Clicked ${translate(vm.buttonText)}`)
    vm.lacksCredential = !data.username !== !data.password
    if (vm.lacksCredential) return
    vm.error = undefined

    const { current, record } = vm.start.data!
    const isActive = !!data.healthInsurancePlan && !isExpired && !isHistoric(data)
    const keepsTier = !!data.insuranceTier && data.insuranceTier.id === INSURANCE_TIER[record?.plan?.tier ?? -1]?.id
    if (current.primary && isActive && !keepsTier) {
      const tier = await forSaving(askForTier(current, data, PREFIX))
      if (tier === undefined) return
      vm.chosenTier = tier
    }
    try {
      await (record ? saveChange(record) : saveNew())
    } catch (error) {
      showFailure(error)
    }
  }

  async function credentials() {
    const { password, username } = vm.data
    const none = vm.isEditing ? '' : undefined
    return {
      username: username || none, password: password ? await commonUtils.encryptDataInRSA(password) : none,
      is_rsa_encrypted: !!(username && password),
    }
  }

  async function saveNew() {
    const isListed = vm.payorState === 'MAIN'
    const body = newEntry(vm.data, await credentials(), vm.chosenTier)
    if (isListed && !vm.refusedPayorId) {
      const { payor_id } = await forSaving(payorService.getEmptyPayor(vm.data.payor!.id))
      if (payor_id) return tellOfPayor()
    }
    const { id, insurance_portal_data: portal } = await forSaving(send(body, isListed))
    trackNew(isListed)

    const { username } = vm.data
    if (isListed && username && portal?.login_status === false) {
      vm.refusedPayorId = id
      vm.error = translate(WRONG_CREDENTIALS)
      return
    }
    if (isListed && username && portal) await askForCode(portal)
    else commonUtils.showSuccessToast(translate('Success! Your new insurance  connection has been added.'), translate('Insurance added'))
    await forSaving(reloading)
    void leave()
  }

  /** The app has to learn of the new plan even when the member has gone on meanwhile. */
  let reloading: Promise<unknown> = Promise.resolve()
  async function send(body: MemberPayorEntry, isListed: boolean): Promise<SavedMemberPayor> {
    const goesOn = sameSession()
    const saved = await (vm.refusedPayorId ? payorService.updateMemberPayor(vm.refusedPayorId, body)
      : isListed ? payorService.addMemberPayor(body) : payorService.addUnknownMemberPayor(body))
    if (goesOn()) {
      profileService.setScraperFlag()
      reloading = profileService.refreshProfileCache().catch(() => {})
    }
    return saved
  }

  function trackNew(isListed: boolean) {
    const { password, username } = vm.data
    const tell = (properties: Record<string, string>) => mixPanelService.trackEvent(ADD_INSURANCE_MXPANEL_TEXT, properties)
    if (!isListed) tell({ type: 'added', name: 'other' })
    tell({ type: 'success', other: username && password ? 'With Username/Password' : 'No Username/Password' })
    if (!vm.refusedPayorId) tell({ type: 'success' })
  }

  async function tellOfPayor() {
    const { display_text, name } = vm.data.payor!
    await leave()
    modalService.open({
      templateUrl: templateUrls.openPayorUpdateModalTemplate, windowClass: '', backdrop: 'static',
      resolve: { payorName: display_text ?? name },
    })
  }

  async function saveChange(record: MemberPayor) {
    const body = changedEntry(vm.data, record, await credentials(), isExpired, vm.chosenTier)
    const { insurance_portal_data: portal } = await forSaving(payorService.updateMemberPayor(memberPayorId!, body, memberPlanId))
    if (vm.data.username && portal?.login_status === false) {
      vm.error = translate(WRONG_CREDENTIALS)
      return
    }
    const hasAsked = await askForCode(portal)
    if (hasAsked || !memberPlanId) return void leave()
    void leaveFor('insurance_status', {
      member_id: memberPlanId, status: vm.data.insuranceStatus?.display_text, params: openerParams?.params,
    }, { replace: true })
  }

  /** The insurer may have sent the member a code, and collects nothing without it. */
  async function askForCode(portal: SavedMemberPayor['insurance_portal_data']) {
    const { member_payor_id, tfa_data_string, tfa_status } = portal ?? {}
    if (tfa_data_string) {
      loginService.setTFADataString(tfa_data_string)
      loginService.setTFAMemberPayor(member_payor_id!)
    }
    await forSaving(Promise.resolve(commonUtils.openInsurance2FAModal(tfa_status, 'static')?.result.catch(() => {})))
    return !!tfa_status
  }

  function showFailure(error: unknown) {
    const { status } = error as ApiError
    if (status === BAD_REQUEST) {
      const otherwise = vm.isEditing ? 'Member payor is expired and cannot be edited' : WRONG_CREDENTIALS
      const isExplained = Object.keys(refusalsOf(error)).length > 0
      vm.error = showRefusals(vm.form, error) ?? (isExplained ? undefined : translate(otherwise))
    } else if (vm.isEditing && status === NOT_FOUND) vm.error = translate('Member payor could not be found.')
    else {
      vm.error = failureText(error, translateMarkup(vm.isEditing
        ? 'An error occurred while updating member payor. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].'
        : 'An error occurred while adding member payor. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].'))
    }
  }

  return vm
}
export type AddEditInsuranceCtrl = ReturnType<typeof AddEditInsuranceCtrl>
