/*
 * Turns the platform's list of missing or wrong account data into a short form, then signs in
 * again with the corrections attached. The errors come from `params.registration_errors` and set
 * the flags in `asksFor`, which decide what choices are fetched and what `corrections` sends.
 * `submit` repeats the sign-in with the stored `loginData`. An accepted answer goes to `goOn`,
 * which finishes the sign-in or starts a second step, while a bad request goes to `refused`, which
 * can feed new errors into the same form. Without errors or login data, the member is sent back to
 * sign-in.
 */
import { nextTick, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { leadBack, leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalOf, refusalsOf } from '@/core/rest/refusals'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import type { GenderChoice } from '@/modules/login/accountsService'
import { somethingWentWrong } from '@/modules/login/loginResponse'
import type { LoginResponse } from '@/modules/login/loginResponse'
import { stateAfterRefusal } from '@/modules/login/sign_in/refusal'
import type { SignInRefusal } from '@/modules/login/sign_in/refusal'
import { useForm } from '@/shared/forms/useForm'

/** What the platform finds missing or wrong in an account. */
interface RegistrationErrors {
  address_line_1?: unknown
  city?: unknown
  state?: unknown
  zipcode?: unknown
  non_field_errors?: string[] | null
  user?: { gender?: unknown, phone?: string[] }
}
const UNKNOWN_ADDRESS = 'Invalid address'
/**
 * The general error counts as well as the four fields, but only in first place: `['Invalid
 * address']` asks for the address, while a list with that text in second place doesn't.
 */
const isAddressWrong = ({ address_line_1, city, state, zipcode, non_field_errors }: RegistrationErrors) =>
  !!(address_line_1 || city || state || zipcode) || non_field_errors?.[0] === UNKNOWN_ADDRESS

/**
 * Flattens errors of any depth, so `{ city: ['A'], user: { phone: ['B'] } }` gives `['A', 'B']`.
 * Null and undefined give an empty list.
 */
const textsIn = (refusal: unknown): string[] =>
  typeof refusal === 'string' ? [refusal] : Object.values(refusal ?? {}).flatMap(textsIn)
const missingIn = (errors: RegistrationErrors) => ({
  address: isAddressWrong(errors), gender: !!errors.user?.gender, phone: !!errors.user?.phone,
})
const inWords = (text: string) => text === UNKNOWN_ADDRESS
  ? translate('Address was not found. Please update your address and resubmit.') : text

/** Asks members for what their account lacks, and signs them in. */
export function RegistrationCompleteCtrl(services: Services, { params }: ScreenInputs) {
  const { accountsService, appStorage, commonUtils, loginFactory, profileService } = services
  const { next, rememberMe, setupTouchId } = params
  // `params` holds either the parameters of the wanted page or the way back to sign-in.
  const way = readWayBack()
  // A way back carries `wanted` as its `params`, as the call in `explain` shows, so the parameters
  // of the wanted page sit one level deeper there.
  const nextParams = way.back ? way.params?.params : params.params
  const wanted = { next, params: nextParams }
  const context = { ...wanted, rememberMe: !!rememberMe, setupTouchId: !!setupTouchId }
  const errors = commonUtils.decodeParams(params.registration_errors) as RegistrationErrors

  const form = useForm()
  const backToLogin = () => void leaveFor('login', wanted, { replace: true })
  const asksFor = reactive(missingIn(errors))
  const vm = reactive({
    form, asksFor,
    /** States and genders load only if they are asked for. */
    choices: loading(async () => {
      // The part that isn't asked for resolves to an empty list without a request. If either
      // request fails, the whole load fails.
      const [states, genders] = await Promise.all([
        asksFor.address ? accountsService.getStateOptions() : [], asksFor.gender ? profileService.getGenderChoices() : [],
      ])
      return { states, genders }
    }),
    reasons: new Set(textsIn(errors).map(inWords)),
    address_line_1: '', address_line_2: '', city: '', zipcode: '', phone: '',
    state: undefined as string | undefined,
    gender: undefined as GenderChoice['id'] | undefined,
    /** Signed in, and the next screen is on its way. */
    isLeaving: false,
    signingIn: sending((error) => refusalOf(error) ?? somethingWentWrong(), {
      mayRepeat: true, outcomes: { [OV_CONSTANTS.settings.BAD_REQUEST]: refused },
    }),
    submit, goBack: () => { void leadBack('login', wanted) },
  })

  /** What is sent: only the data that the member was asked for. */
  const corrections = () => ({
    ...asksFor.address && {
      address_line_1: vm.address_line_1, address_line_2: vm.address_line_2, city: vm.city, zipcode: vm.zipcode,
      state: vm.choices.data?.states.find(({ value }) => value === vm.state),
    },
    ...asksFor.gender && { gender: vm.choices.data?.genders.find(({ id }) => id === vm.gender) },
    ...asksFor.phone && { phone: vm.phone },
  })

  async function submit() {
    // Once the next screen is on its way, another press must not sign in a second time.
    if (vm.isLeaving) return
    const sent = { ...commonUtils.decodeParams(params.loginData), register_data: corrections() }
    await vm.signingIn.send(() => accountsService.login(sent), async (answer) => {
      // An answer with neither a session nor a second step gives `goOn` nothing to work with, so
      // it counts as a failure although the request succeeded.
      if (!answer?.auth_token && !answer?.two_factor_auth_type) return void (vm.signingIn.failure = somethingWentWrong())
      // Comes before `goOn`, so that the steps after sign-in don't find a journey id stored
      // earlier.
      appStorage.remove('my_health_journey_id')
      await goOn(answer)
    })
  }

  async function goOn(answer: LoginResponse): Promise<void> {
    if (answer.two_factor_auth_type) {
      // `left` blocks further submits, and `again` repeats the sign-in with what the form holds
      // now. After another outcome the form stays usable.
      const outcome = await loginFactory.startSecondStep(answer, context)
      vm.isLeaving = outcome === 'left'
      return outcome === 'again' ? submit() : undefined
    }
    // If this rejects, `isLeaving` stays false and `processAfterLogin` doesn't run, so the form
    // can be submitted again.
    try { await loginFactory.loginSuccessHandling(answer) } catch { return }
    vm.isLeaving = true
    void loginFactory.processAfterLogin(
      answer, next as string, nextParams as string, context.rememberMe, false, context.setupTouchId)
    if (answer.nps_events?.length) Orvia.rootScope.npsEvents = answer.nps_events
  }

  // The content of the refusal decides: an entry in `registration_data_error` extends the form,
  // and anything else goes to `explain`. Only the first entry is read.
  function refused(error: ApiError) {
    // The new refusal replaces the first reasons.
    vm.reasons.clear()
    const refusal = (error.response.data ?? {}) as SignInRefusal
    const [errors] = (refusal.registration_data_error ?? []) as RegistrationErrors[]
    return errors ? showErrors(errors) : explain(error, refusal)
  }

  /** Handles refusals that aren't about missing data: opens the page for them, or returns the error text. */
  function explain(error: ApiError, refusal: SignInRefusal) {
    const target = stateAfterRefusal(refusal, commonUtils.decodeParams(params.loginData), context)
    if (!target) return Object.values(refusalsOf(error))[0] ?? somethingWentWrong()
    void openPage(target.state, target.params, { replace: true, wayBack: { back: 'login', params: wanted } })
  }

  function showErrors(refusal: RegistrationErrors) {
    // `address` takes all remaining keys, even ones the form doesn't know. For `{ city: ['Wrong'],
    // plan: ['Ended'] }` in a form with a city field, the first text goes to that field and the
    // second into the message beside the form.
    const { non_field_errors, user, ...address } = refusal
    const missing = missingIn(refusal)
    // `||=` keeps a part that was asked for before, even if the new refusal doesn't mention it, so
    // `corrections` goes on sending it.
    for (const part of ['address', 'gender', 'phone'] as const) asksFor[part] ||= missing[part]
    // Fields that are newly asked for have to be rendered first.
    void nextTick(() => {
      const [reason] = non_field_errors ?? []
      const besideForm = reason ? [inWords(reason)] : []
      for (const [field, said] of Object.entries({ ...address, ...user })) {
        const [text] = textsIn(said)
        if (text && field in form.fields) form.setError(field, text)
        else if (text) besideForm.push(text)
      }
      // If every text found its field, the joined string is empty, and `undefined` clears the
      // message.
      vm.signingIn.failure = besideForm.join(' ') || undefined
    })
  }
  // A later refusal can ask for a part whose choices were skipped, so a change of either flag
  // loads them again. The watcher doesn't fire for the flags set at the start.
  watch([() => asksFor.address, () => asksFor.gender], () => { void vm.choices.load() })

  // `backToLogin` only starts the navigation. The code above therefore also runs when these
  // parameters are missing, and `vm` is still returned.
  if (!params.registration_errors || !params.loginData) backToLogin()
  return vm
}
export type RegistrationCompleteCtrl = ReturnType<typeof RegistrationCompleteCtrl>
