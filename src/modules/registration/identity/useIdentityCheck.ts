import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import { pagesOf, placeOf } from '../wizard/flows'
import { currentPage, steppedBack } from '../wizard/currentPage'
import { onTheWay } from '../wizard/forms'
import type { RegistrationParams } from '../wizard/forms'
import type { VerifiedIdentity } from '../wizard/useWizard'
import { isSameName } from './isSameName'

const { MASTERCARD: { TOO_MANY_REQUESTS, EXPIRED_OTP }, settings: { SERVER_ERROR } } = OV_CONSTANTS
const CONSENT = { countryCode: 'US', optedInConsentStatus: true }
const ALLOWED_ATTEMPTS = 3
/** Index of the page on which members fill in all their data. */
const PERSONAL_PAGE = placeOf(pagesOf('identityAssist').pages, 'addPersonalInfoFull')

interface IdentityAnswer {
  error?: string
  Errors?: unknown
  otpId?: string
  responseCode?: string
  responseMessage?: string
}

/** Checks by a code sent to the phone who the person is, and leads back to the registration. */
export function useIdentityCheck(params: RegistrationParams) {
  const { profileService } = Orvia.services
  const vm = reactive({
    form: useForm(),
    person: { firstName: '', lastName: '', phoneNumber: '' } satisfies VerifiedIdentity,
    otpId: undefined as string | undefined,
    oneTimePasscode: '',
    /** Refusals count as failed tries, network failures don't. */
    asking: sending(refused, { mayRepeat: true }),
    isWrong: false,
    /** Failed tries with the phone number, or with the code sent to it. */
    attempts: 0,
    needsNewCode: false,
    isPhoneProven: false,
    requestSMSConfirmPhone, confirmOneTimePasscode, giveUp, stepBack, backToRegistration,
  })

  function backToRegistration(identity?: VerifiedIdentity) {
    void leaveFor('onboarding', { ...onTheWay(params), identity }, { replace: true })
  }

  function stepBack() {
    steppedBack.set(true)
    backToRegistration()
  }

  /** Opens the page on which members fill in everything themselves. */
  function giveUp() {
    currentPage.set(PERSONAL_PAGE)
    backToRegistration()
  }

  /** A server error isn't shown as a wrong number or code, but counts as a try, so that nobody tries for ever. */
  function refused({ status }: ApiError) {
    const isWrong = status < SERVER_ERROR && !vm.isPhoneProven
    countAttempt(isWrong)
    return isWrong || vm.needsNewCode ? undefined : translate('Oops. Something went wrong.')
  }

  function countAttempt(isWrong = true) {
    vm.isWrong = isWrong
    if (++vm.attempts < ALLOWED_ATTEMPTS) return
    if (vm.otpId && !vm.isPhoneProven) askForNewCode()
    else giveUp()
  }

  /** Drops the invalid code, and asks for the phone number again, which may have been wrong. */
  function askForNewCode() {
    Object.assign(vm, { otpId: undefined, oneTimePasscode: '', attempts: 0, isWrong: false, needsNewCode: true, form: useForm() })
  }

  function requestSMSConfirmPhone() {
    const { phoneNumber } = vm.person
    Object.assign(vm, { isWrong: false, needsNewCode: false })
    return vm.asking.send(() => profileService.sendSMSRequestConfirmPhone<IdentityAnswer>(
      { phoneNumber, ...CONSENT, locale: 'en-GB' }), (answer) => {
      if (answer.error === TOO_MANY_REQUESTS) return giveUp()
      if (answer.error || answer.Errors) return countAttempt()
      Object.assign(vm, { otpId: answer.otpId, oneTimePasscode: '', attempts: 0, form: useForm() })
    })
  }

  function confirmOneTimePasscode() {
    const { oneTimePasscode: code, otpId, person: { phoneNumber } } = vm
    vm.isWrong = false
    if (vm.isPhoneProven) return findPerson()
    return vm.asking.send(() => profileService.verifySmsOtp<IdentityAnswer>(
      { otpId, code, ...CONSENT, extraPayload: { phoneNumber } }), (answer) => {
      if (answer.responseCode === 'SUCCESS') {
        Object.assign(vm, { isPhoneProven: true, attempts: 0 })
        return findPerson()
      }
      if (answer.responseMessage === EXPIRED_OTP) askForNewCode()
      else countAttempt()
    })
  }

  /** Looks up who owns the phone: the code only proves that the member has it. */
  function findPerson() {
    const { otpId, person } = vm
    return vm.asking.send(() => profileService.getUserIdentities<VerifiedIdentity[]>(
      { phoneNumber: person.phoneNumber, otpId, countryCode: CONSENT.countryCode }), (known) => {
      const identity = Array.isArray(known) && known.find((one) => isSameName(one, person))
      if (identity) backToRegistration({ phoneNumber: person.phoneNumber, ...identity })
      else giveUp()
    })
  }
  return vm
}
