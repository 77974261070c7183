import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { leadBack, leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import type { GenderChoice, StateOption } from '@/modules/login/accountsService'
import type { LoginResponse } from '@/modules/login/loginResponse'
import { useForm } from '@/shared/forms/useForm'

/** What the platform finds missing or wrong in an account. */
interface RegistrationErrors {
  address_line_1?: unknown
  city?: unknown
  state?: unknown
  zipcode?: unknown
  non_field_errors?: string[]
  user?: { gender?: unknown, phone?: string[] }
}
const UNKNOWN_ADDRESS = 'Invalid address'
const isAddressWrong = ({ address_line_1, city, state, zipcode, non_field_errors }: RegistrationErrors) =>
  !!(address_line_1 || city || state || zipcode) || non_field_errors?.[0] === UNKNOWN_ADDRESS

const textsIn = (refusal: unknown): string[] =>
  typeof refusal === 'string' ? [refusal] : Object.values(refusal ?? {}).flatMap(textsIn)
const inWords = (text: string) => text === UNKNOWN_ADDRESS
  ? translate('Address was not found. Please update your address and resubmit.') : text

/** Asks members whose account lacks something for just that, and signs them in with it. */
export function RegistrationCompleteCtrl(services: Services, { params }: ScreenInputs) {
  const { accountsService, appStorage, commonUtils, loginFactory, profileService } = services
  const { next, rememberMe, setupTouchId } = params
  // Sign-in hands over what the wanted screen needs or, when that is nothing, the way back to itself.
  const way = readWayBack()
  const nextParams = way.back ? way.params?.params : params.params
  const wanted = { next, params: nextParams }
  const errors = commonUtils.decodeParams(params.registration_errors) as RegistrationErrors

  const vm = reactive({
    form: useForm(),
    ajaxLoading: true,
    stateOptions: [] as StateOption[],
    genderChoices: [] as GenderChoice[],
    /** Why the account has to be mended. */
    reasons: new Set(textsIn(errors).map(inWords)),
    asksForAddress: isAddressWrong(errors),
    asksForGender: !!errors.user?.gender,
    asksForPhone: !!errors.user?.phone,
    address_line_1: '', address_line_2: '', city: '', zipcode: '', phone: '',
    state: undefined as string | undefined,
    gender: undefined as GenderChoice['id'] | undefined,
    submit, goBack,
  })
  const backToLogin = () => void leaveFor('login', wanted, { replace: true })

  function goBack() {
    void leadBack('login', wanted)
  }

  async function loadChoices() {
    try {
      const [states, genders] = await Promise.all(
        [accountsService.getStateOptions(), profileService.getGenderChoices()])
      Object.assign(vm, { stateOptions: states, genderChoices: genders })
    } catch (error) {
      if (!(error instanceof ApiError)) throw error
      commonUtils.openErrorModal(error.status === 0, error.status !== 0, false, undefined, false, error.status)
    } finally {
      vm.ajaxLoading = false
    }
  }

  /** Only what was asked for. */
  const corrections = () => ({
    ...vm.asksForAddress && {
      address_line_1: vm.address_line_1, address_line_2: vm.address_line_2, city: vm.city, zipcode: vm.zipcode,
      state: vm.stateOptions.find(({ value }) => value === vm.state),
    },
    ...vm.asksForGender && { gender: vm.genderChoices.find(({ id }) => id === vm.gender) },
    ...vm.asksForPhone && { phone: vm.phone },
  })

  async function submit() {
    let answer: LoginResponse
    try {
      const sent = commonUtils.decodeParams(params.loginData)
      answer = await accountsService.login({ ...sent, register_data: corrections() })
    } catch (error) {
      return refused(error)
    }
    appStorage.remove('my_health_journey_id')
    await goOn(answer)
  }

  async function goOn(answer: LoginResponse): Promise<void> {
    if (answer.two_factor_auth_type) {
      const outcome = await loginFactory.startSecondStep(
        answer, { ...wanted, rememberMe: !!rememberMe, setupTouchId: !!setupTouchId })
      return outcome === 'again' ? submit() : undefined
    }
    try { await loginFactory.loginSuccessHandling(answer) } catch { return }
    void loginFactory.processAfterLogin(
      answer, next as string, nextParams as string, !!rememberMe, false, !!setupTouchId)
    if (answer.nps_events?.length) Orvia.rootScope.npsEvents = answer.nps_events
  }

  function refused(error: unknown) {
    if (!(error instanceof ApiError)) throw error
    // Without a connection everything stays as it was typed.
    if (commonUtils.getExpectedExceptionStatusCodes().includes(error.status)) return
    const body = error.response.data as { registration_data_error?: RegistrationErrors[] } | undefined
    const [refusal] = body?.registration_data_error ?? []
    if (error.status !== OV_CONSTANTS.settings.BAD_REQUEST || !refusal) return backToLogin()

    vm.form.setError('phone', refusal.user?.phone?.[0] ?? '')
    const [text] = refusal.non_field_errors ?? []
    if (text === UNKNOWN_ADDRESS) vm.asksForAddress = true
    if (text) commonUtils.openErrorModal(false, false, false, inWords(text))
  }

  if (params.registration_errors && params.loginData) void loadChoices()
  else backToLogin()
  return vm
}
export type RegistrationCompleteCtrl = ReturnType<typeof RegistrationCompleteCtrl>
