import { computed, reactive, watch } from 'vue'
import { askToLeave, leavePage } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import { isSameId } from '@/core/isSameId'
import { loading } from '@/core/loading/loading'
import { leadBack, leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import type { ScreenInputs } from '@/core/screens'
import { lookFirst, OUTDATED, outdated, overNewest } from '@/core/sending/overNewest'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import { whenBackInFront } from '@/core/whenBackInFront'
import { whileHere } from '@/core/whileHere'
import { useForm } from '@/shared/forms/useForm'
import type { MemberInsurance } from '../insurance/insurancePayorsService'
import type { MemberPayor, MemberPayorEntry, SavedMemberPayor } from '../insurance/payorService'
import { OTHER } from '../modals/insurance/InsurancePlanPayorModalCtrl'
import type { PickerInputs } from '../modals/insurance/InsurancePlanPayorModalCtrl'
import { askForTier } from './askForTier'
import { changedEntry, changedPlan, currentPlansOf, dataOf, emptyData, isHistoric, newEntry } from './insuranceForm'
import type { CurrentPlans, InsuranceData, PayorState } from './insuranceForm'
import { insurerSignIn } from './insurerSignIn'
import { openMemberIdModal } from './openMemberIdModal'

const { ADD_INSURANCE_MXPANEL_TEXT, INSURANCE_TIER, settings: { BAD_REQUEST, NOT_FOUND }, STATUS_LIST, templateUrls, TOASTS_TYPES } = OV_CONSTANTS
const PREFIX = 'Insurance - Add Health Insurance Plan - '
const WRONG_CREDENTIALS = 'The given credentials are invalid. Please check the data you have entered.'

const plansOf = (insurances: MemberInsurance[]) => ({
  known: insurances.map(({ member_payor_id }) => member_payor_id), current: currentPlansOf(insurances),
})

/** Compares ids only: other fields, such as the number of claims, change by themselves. */
const idsOf = ({ primary, secondary }: CurrentPlans) => String([primary?.member_plan_id, secondary?.member_plan_id])

/** Adds an insurance plan, or changes the one that the address names. */
export function AddEditInsuranceCtrl(services: Services, { params }: ScreenInputs) {
  const {
    commonUtils, consentService, imageCache, insurancePayorsService, mixPanelService, modalService, payorService, profileService,
  } = services
  imageCache.precache(THEME_CONSTANTS.THEME_URLS.logo_theme)
  const memberPayorId = Number(params.memberPayorId) || undefined
  const memberPlanId = Number(params.memberPlanId) || undefined
  const { params: openerParams } = readWayBack()
  const isExpired = !!memberPayorId && openerParams?.status === STATUS_LIST.EXPIRED
  const here = whileHere()
  const track = (action: string) => mixPanelService.trackEvent(PREFIX + action)

  const form = useForm()
  const signIn = insurerSignIn(services, reset)
  const vm = reactive({
    form,
    data: emptyData(),
    payorState: 'MAIN' as PayorState,
    isEditing: !!memberPayorId,
    start: loading(async () => {
      const list = insurancePayorsService.getInsurancePayors()
      const [insurances, record] = await Promise.all([list, memberPayorId ? readRecord(() => list) : undefined])
      return { ...plansOf(insurances), record }
    }),
    /** Opens the insurer's own sign-in page. */
    leaving: signIn.leaving,
    consenting: sending(() => translateMarkup(
      'An error occurred while sending information approval. [[linkStart]]Please Refresh[[linkEnd]]. If problem persists, please contact us at [[email]].'),
    { mayRepeat: true }),
    saving: sending(failure, {
      form, outcomes: {
        ...!memberPayorId && { [BAD_REQUEST]: refusalOfNew },
        // Plans have changed elsewhere. If the form now requires more fields, the error shows; if not, `submit` tries again.
        [OUTDATED](error): ReturnType<typeof failure> | undefined {
          isOutdated = true
          return vm.isComplete ? undefined : failure(error)
        },
      },
    }),
    /** The list of insurers or plans was closed without a choice. */
    lacksPayor: false,
    lacksPlan: false,
    /** Only one of user name and password is filled in. */
    lacksCredential: false,
    /** Id of a new plan that was saved though the insurer's portal refused its login. */
    refusedPayorId: undefined as number | undefined,
    asksForStatus: computed((): boolean => vm.payorState === 'MAIN' && !!vm.data.healthInsurancePlan && !isExpired),
    asksForTier: computed((): boolean => {
      const { count = 0, secondary } = vm.start.data?.current ?? {}
      // A plan that has ended needs no tier: it would take the tier away from a current plan.
      if (vm.payorState !== 'MAIN' || (vm.isEditing && !vm.asksForStatus)) return false
      return vm.asksForStatus && vm.data.insuranceStatus ? !!secondary && !isHistoric(vm.data) : count > 1
    }),
    /** Some insurers' portals can be read with the member's login. */
    asksForLogin: computed((): boolean => vm.payorState === 'SIGNUP_FOR_BETA'
      || (vm.payorState === 'MAIN' && !!(vm.data.payor?.scraper_integrated || vm.start.data?.record?.is_payor_scraper_integrated))),
    isComplete: computed((): boolean => {
      const { healthInsurancePlan, insuranceStatus, insuranceTier, payor } = vm.data
      // Server refusals don't count: the fix may be in another field.
      const isFilledIn = Object.values(vm.form.fields).every((field) => !field?.errors.length)
      return isFilledIn && (vm.payorState !== 'MAIN' || (!!payor && (vm.isEditing || !!healthInsurancePlan)))
        && (!vm.asksForStatus || !!insuranceStatus) && (!vm.asksForTier || !!insuranceTier)
    }),
    buttonText: computed((): string => vm.isEditing ? 'Edit Insurance'
      : ({ MAIN: 'Add Insurance', SIGNUP_FOR_BETA: 'Done', INFORMATION_ONLY: 'Next' })[vm.payorState]),
    explainMemberId() {
      track('Clicked i icon')
      openMemberIdModal(PREFIX)
    },
    track, choosePayor, choosePlan, submit, goBack,
  })
  /** Loads the record of the plan. If that lacks the tier, the list of plans may have it. */
  async function readRecord(list = insurancePayorsService.getInsurancePayors): Promise<MemberPayor> {
    const record = await payorService.getMemberPayor(memberPayorId!, memberPlanId)
    if (!record.plan || record.plan.tier != null) return record
    const own = (await list()).find(({ member_payor_id, member_plan_id, plan_tier_raw }) => plan_tier_raw != null
      && isSameId(member_payor_id, memberPayorId) && (!memberPlanId || isSameId(member_plan_id, memberPlanId)))
    return { ...record, plan: { ...record.plan, tier: own?.plan_tier_raw } }
  }
  /** The plan is saved, but the form is still open behind the dialog for the insurer's code. */
  let isSaved = false
  /** The form data that was saved though the insurer refused the login. */
  let savedData: string | undefined
  askToLeave(() => !isSaved && (form.dirty || (!vm.isEditing && !!vm.data.payor)) && savedData !== JSON.stringify(vm.data))

  function failure({ message, response, status }: ApiError) {
    if (status === OUTDATED) return message
    if (status === BAD_REQUEST && response.config.method !== 'GET') return translate(memberPayorId ? 'Member payor is expired and cannot be edited' : WRONG_CREDENTIALS)
    if (memberPayorId && status === NOT_FOUND) return translate('Member payor could not be found.')
    return translateMarkup(memberPayorId
      ? 'An error occurred while updating member payor. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].'
      : 'An error occurred while adding member payor. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
  }
  /** Member ID and password show their refusals themselves; all others show above the form. */
  function refusalOfNew(error: ApiError) {
    const { member_insurance_id: _id, password: _password, ...others } = refusalsOf(error)
    return Object.values(others).join(' ') || failure(error)
  }

  /** "Back" must not lead to the saved form again. */
  const leave = () => leadBack('insurance_payors', {}, { replace: true })
  function goBack() {
    track('Clicked Back')
    void leavePage(() => leadBack('insurance_payors'))
  }
  function reset() {
    vm.data = emptyData()
    vm.form.reset()
  }

  // What members choose

  const pick = (options: PickerInputs) => modalService.open({
    templateUrl: templateUrls.insurancePlanPayorModal, controller: 'InsurancePlanPayorModalCtrl', resolve: options,
  }).result.catch(() => undefined)

  async function choosePayor() {
    const { payor: before } = vm.data
    const payor = await pick({ modalFor: 'PAYOR', insurancePlanPayorInput: before })
    vm.lacksPayor = !payor && !before
    if (!payor) return
    vm.saving.failure = vm.leaving.failure = vm.consenting.failure = undefined
    vm.lacksPlan = false
    track('Selected Insurance Provider')
    if (payor.id === OTHER.id) return offerBeta()
    if (before && before.id !== payor.id) vm.data = { ...emptyData(), member_insurance_id: vm.data.member_insurance_id }
    vm.data.payor = payor
    return signIn.begin(payor)
  }

  async function choosePlan() {
    const { healthInsurancePlan: before, payor } = vm.data
    const plan = await pick({ modalFor: 'PLAN', insurancePlanPayorInput: before, extraData: { payor: payor!.id } })
    vm.lacksPlan = !plan && !before
    if (!plan) return
    vm.saving.failure = undefined
    vm.data.healthInsurancePlan = plan
    track('Selected Health Insurance Plan')
  }

  /** The insurer isn't in the list. Members may help to connect it, or just leave its name. */
  async function offerBeta() {
    reset()
    const accepts = await modalService.open({ templateUrl: templateUrls.unknownProviderBetaModal }).result.then(() => true, () => false)
    if (!accepts) vm.payorState = 'INFORMATION_ONLY'
    else {
      await vm.consenting.send(
        () => consentService.getConsentForMember(consentService.APPROVAL_TYPES.BETA_INSURANCE_INFORMATION_APPROVAL),
        () => { vm.payorState = 'SIGNUP_FOR_BETA' })
    }
  }

  const toldOf = (data: InsuranceData, tier?: number): Pick<MemberPayorEntry, 'member_insurance_id' | 'plan'> =>
    ({ member_insurance_id: data.member_insurance_id, plan: changedPlan(data, isExpired, tier) })
  /** `overNewest` compares with these: the plan as loaded or saved last, and each try to change it. */
  let tries: ReturnType<typeof toldOf>[] = []
  /** The user names of the insurer's login: the one loaded or saved last, and each that was tried. */
  let usernames: InsuranceData['username'][] = []
  watch(() => vm.start.data?.record, (record) => {
    if (!record) return
    vm.data = dataOf(record)
    tries = [toldOf(vm.data)]
    usernames = [vm.data.username]
  })
  watch(() => [vm.data.username, vm.data.password], () => { vm.lacksCredential = false })
  /** Whether the form has been sent. Until then, new plans in the list come from other tabs; later, one may be the plan sent here. */
  let hasSent = false
  let isOutdated = false
  whenBackInFront(insurancePayorsService.getInsurancePayors, (newer) => {
    if (vm.start.data && !hasSent) Object.assign(vm.start.data, plansOf(newer))
  })

  // Saving

  async function submit() {
    const { current, record } = vm.start.data!
    // The saved user name without a password is no new login, so the saved login stays.
    const keepsLogin = !!record && !!vm.data.username && !vm.data.password && usernames.every((name) => name === vm.data.username)
    const data: InsuranceData = { ...vm.data, ...keepsLogin && { username: undefined, password: undefined } }
    track(`Clicked ${translate(vm.buttonText)}`)
    vm.saving.failure = undefined
    vm.lacksCredential = !data.username !== !data.password
    if (vm.lacksCredential) return

    const isActive = !!data.healthInsurancePlan && !isExpired && !isHistoric(data)
    const keepsTier = !!data.insuranceTier && data.insuranceTier.id === INSURANCE_TIER[record?.plan?.tier ?? -1]?.id
    const takesTier = isActive && !keepsTier
    const replaces = !!current.primary && takesTier
    const tier = replaces ? await askForTier(current, data, PREFIX) : undefined
    if (replaces && tier === undefined) return
    isOutdated = false
    await (record ? saveChange(record, data, takesTier, tier) : saveNew(data, takesTier, tier))
    if (isOutdated && vm.isComplete) await submit()
  }

  /**
   * Before the first try, checks for plans added elsewhere, which saving would replace
   * without asking. Later tries don't check: a new plan in the list may be the one sent here.
   */
  async function unlessOutdated<Answer>(takesTier: boolean, save: () => Promise<Answer>) {
    if (takesTier && !hasSent) {
      const { current } = vm.start.data!
      Object.assign(vm.start.data!, plansOf(await lookFirst(insurancePayorsService.getInsurancePayors)))
      if (idsOf(vm.start.data!.current) !== idsOf(current)) {
        throw outdated(translate('Your insurance plans have changed since you opened this page. Please look at them and try again.'))
      }
    }
    hasSent = true
    return save()
  }

  async function credentialsOf({ password, username }: InsuranceData) {
    const none = vm.isEditing && username !== undefined ? '' : undefined
    return {
      username: username || none, password: password ? await commonUtils.encryptDataInRSA(password) : none,
      is_rsa_encrypted: !!(username && password),
    }
  }

  function saveNew(data: InsuranceData, takesTier: boolean, tier?: number) {
    const { payorState, refusedPayorId, start } = vm
    const isListed = payorState === 'MAIN'
    const added = translate(isListed
      ? 'Success! Your new insurance  connection has been added.' : 'We’re working to connect your health insurance plan.')

    async function save(id = refusedPayorId): Promise<SavedMemberPayor | undefined> {
      const body = newEntry(data, await credentialsOf(data), tier)
      if (isListed && !id && (await payorService.getEmptyPayor(data.payor!.id))?.payor_id) return
      return learnOf(await (id ? payorService.updateMemberPayor(id, body)
        : isListed ? payorService.addMemberPayor(body) : payorService.addUnknownMemberPayor(body)))
    }
    async function find() {
      const entry = (await insurancePayorsService.getInsurancePayors()).find(({ member_payor_id }) => !start.data!.known.includes(member_payor_id))
      if (!entry) return
      // The lost answer may have asked for the insurer's code. Loading the profile has a new one sent.
      await profileService.refreshProfileCache().catch(() => {})
      return { id: entry.member_payor_id, payor: data.payor?.id }
    }
    return vm.saving.send(() => unlessOutdated(takesTier, save), async (saved) => {
      if (!saved) {
        await leave()
        return tellOfPayor(data)
      }
      trackNew(data, isListed)
      const portal = isListed && data.username ? saved.insurance_portal_data : undefined
      if (portal?.login_status === false) {
        vm.refusedPayorId = saved.id
        return loginRefused(data)
      }
      if (portal) await askForCode(portal)
      else commonUtils.showSuccessToast(added, translate('Insurance added'))
      void leave()
    }, {
      found: refusedPayorId ? undefined : find, entry: [data, tier],
      // A saved plan can't move to another insurer.
      correct: ({ id, payor }) => isListed && payor === data.payor!.id ? save(id) : undefined,
      success(saved) {
        if (!saved) return void tellOfPayor(data)
        trackNew(data, isListed)
        return tellOfLogin(data, isListed ? saved.insurance_portal_data : undefined, added)
      },
    })
  }

  function loginRefused(data: InsuranceData) {
    savedData = JSON.stringify(data)
    vm.saving.failure = translate(WRONG_CREDENTIALS)
  }

  /** After a save, even if the form is closed by then: reloads the profile without another sign-in at the insurer. */
  async function learnOf(saved: SavedMemberPayor) {
    profileService.setScraperFlag()
    await profileService.refreshProfileCache().catch(() => {})
    return saved
  }

  function trackNew({ password, username }: InsuranceData, isListed: boolean) {
    const tell = (properties: Record<string, string>) => mixPanelService.trackEvent(ADD_INSURANCE_MXPANEL_TEXT, properties)
    if (!isListed) tell({ type: 'added', name: 'other' })
    tell({ type: 'success', other: username && password ? 'With Username/Password' : 'No Username/Password' })
    if (!vm.refusedPayorId) tell({ type: 'success' })
  }

  function tellOfPayor({ payor }: InsuranceData) {
    modalService.open({
      templateUrl: templateUrls.openPayorUpdateModalTemplate, windowClass: '', backdrop: 'static',
      resolve: { payorName: payor!.display_text ?? payor!.name },
    })
  }

  function saveChange(record: MemberPayor, data: InsuranceData, takesTier: boolean, tier?: number) {
    const told = toldOf(data, tier)
    async function save() {
      let newest = record
      const look = async () => toldOf(dataOf(newest = await readRecord()))
      const { plan, ...others } = await overNewest(tries, told, look, [['tier', 'insurance_status']])
      if (data.username !== undefined) usernames.push(data.username)
      const saved = await payorService.updateMemberPayor(
        memberPayorId!, changedEntry({ ...data, ...others }, newest, await credentialsOf(data), plan), memberPlanId)
      tries = [told]
      usernames = usernames.slice(-1)
      return learnOf(saved)
    }
    return vm.saving.send(() => unlessOutdated(takesTier, save), async ({ insurance_portal_data: portal }) => {
      if (data.username && portal?.login_status === false) return loginRefused(data)
      const hasAsked = await askForCode(portal)
      if (hasAsked || !memberPlanId) return void leave()
      void leaveFor('insurance_status', {
        member_id: memberPlanId, status: isExpired ? STATUS_LIST.EXPIRED : data.insuranceStatus?.display_text, params: openerParams?.params,
      }, { replace: true })
    }, { success: ({ insurance_portal_data: portal }) => tellOfLogin(data, portal) })
  }

  /** For members who have left the form: asks for the insurer's code, or reports a refused login. Returns the text for a success. */
  function tellOfLogin({ username }: InsuranceData, portal: SavedMemberPayor['insurance_portal_data'], success?: string) {
    if (!username || portal?.login_status !== false) {
      void askForCode(portal)
      return success
    }
    Orvia.rootScope.notification.next({
      type: TOASTS_TYPES.alert, heading: translate('Something went wrong'), body: translate(WRONG_CREDENTIALS), icon: 'icon-caution',
    })
  }

  /** Asks for the code that the insurer may have sent. Without it no claims are collected. */
  async function askForCode(portal: SavedMemberPayor['insurance_portal_data']) {
    isSaved = true
    await here(insurancePayorsService.askForCode(portal, 'static'))
    return !!portal?.tfa_status
  }

  return vm
}
export type AddEditInsuranceCtrl = ReturnType<typeof AddEditInsuranceCtrl>
