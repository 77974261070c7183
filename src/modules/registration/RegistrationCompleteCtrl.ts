import { reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { leadBack, leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import type { GenderChoice } from '@/modules/login/accountsService'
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
const missingIn = (errors: RegistrationErrors) => ({
  address: isAddressWrong(errors), gender: !!errors.user?.gender, phone: !!errors.user?.phone,
})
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

  const form = useForm()
  const backToLogin = () => void leaveFor('login', wanted, { replace: true })
  const asksFor = reactive(missingIn(errors))
  const vm = reactive({
    form, asksFor,
    /** Of what isn't asked for nobody needs any. */
    choices: loading(async () => {
      const [states, genders] = await Promise.all([
        asksFor.address ? accountsService.getStateOptions() : [], asksFor.gender ? profileService.getGenderChoices() : [],
      ])
      return { states, genders }
    }),
    /** Why the account has to be mended. */
    reasons: new Set(textsIn(errors).map(inWords)),
    address_line_1: '', address_line_2: '', city: '', zipcode: '', phone: '',
    state: undefined as string | undefined,
    gender: undefined as GenderChoice['id'] | undefined,
    signingIn: sending(() => translate('Oops. Something went wrong. Please try again, or contact support if it happens again.'), {
      mayRepeat: true, outcomes: { [OV_CONSTANTS.settings.BAD_REQUEST]: refused },
    }),
    submit, goBack: () => { void leadBack('login', wanted) },
  })

  /** Only what was asked for. */
  const corrections = () => ({
    ...asksFor.address && {
      address_line_1: vm.address_line_1, address_line_2: vm.address_line_2, city: vm.city, zipcode: vm.zipcode,
      state: vm.choices.data?.states.find(({ value }) => value === vm.state),
    },
    ...asksFor.gender && { gender: vm.choices.data?.genders.find(({ id }) => id === vm.gender) },
    ...asksFor.phone && { phone: vm.phone },
  })

  async function submit() {
    const sent = { ...commonUtils.decodeParams(params.loginData), register_data: corrections() }
    await vm.signingIn.send(() => accountsService.login(sent), async (answer) => {
      appStorage.remove('my_health_journey_id')
      await goOn(answer)
    })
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

  function refused({ response }: ApiError): string | void {
    const [refusal] = (response.data as { registration_data_error?: RegistrationErrors[] } | undefined)?.registration_data_error ?? []
    if (!refusal) return backToLogin()
    const { non_field_errors: [reason] = [], user, ...address } = refusal
    const besideForm = reason ? [inWords(reason)] : []
    for (const [field, said] of Object.entries({ ...address, ...user })) {
      const [text] = textsIn(said)
      if (text && field in form.fields) form.setError(field, text)
      else if (text) besideForm.push(text)
    }
    const missing = missingIn(refusal)
    for (const part of ['address', 'gender', 'phone'] as const) asksFor[part] ||= missing[part]
    return besideForm.join(' ')
  }
  watch([() => asksFor.address, () => asksFor.gender], () => { void vm.choices.load() })

  if (!params.registration_errors || !params.loginData) backToLogin()
  return vm
}
export type RegistrationCompleteCtrl = ReturnType<typeof RegistrationCompleteCtrl>
