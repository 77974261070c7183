import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { useForm } from '@/shared/forms/useForm'
import { pagesOf, placeOf } from '../wizard/flows'
import { currentPage, steppedBack } from '../wizard/currentPage'
import type { RegistrationParams } from '../wizard/forms'
import type { VerifiedIdentity } from '../wizard/useWizard'
import { isSameName } from './isSameName'

const { TOO_MANY_REQUESTS, EXPIRED_OTP } = OV_CONSTANTS.MASTERCARD
const CONSENT = { countryCode: 'US', optedInConsentStatus: true }
const ALLOWED_ATTEMPTS = 3
/** Place of the page that asks for everything. */
const PERSONAL_PAGE = placeOf(pagesOf('identityAssist').pages, 'addPersonalInfoFull')

interface IdentityAnswer {
  error?: string
  Errors?: unknown
  otpId?: string
  responseCode?: string
  responseMessage?: string
}

/** Proves by a code to their phone that the person is who they say, and takes them back to the registration. */
export function useIdentityCheck(params: RegistrationParams) {
  const { commonUtils, profileService } = Orvia.services
  const vm = reactive({
    form: useForm(),
    person: { firstName: '', lastName: '', phoneNumber: '' } satisfies VerifiedIdentity,
    otpId: undefined as string | undefined,
    oneTimePasscode: '',
    isWrong: false,
    attempts: 0,
    isPhoneProven: false,
    requestSMSConfirmPhone, confirmOneTimePasscode, giveUp, stepBack, backToRegistration,
  })

  function backToRegistration(identity?: VerifiedIdentity) {
    const { next, next_param, params: back } = params
    void leaveFor('onboarding', { next, next_param, params: back, identity })
  }

  function stepBack() {
    steppedBack.set(true)
    backToRegistration()
  }

  /** Whoever can't be identified fills in everything. */
  function giveUp() {
    currentPage.set(PERSONAL_PAGE)
    backToRegistration()
  }

  /** Network failures say nothing about the person. */
  async function ask<T>(send: () => Promise<T>): Promise<T | { error: string } | undefined> {
    try {
      return await send()
    } catch (error) {
      if (!(error instanceof ApiError)) throw error
      return commonUtils.getExpectedExceptionStatusCodes().includes(error.status) ? undefined : { error: 'refused' }
    }
  }

  function countAttempt() {
    vm.isWrong = true
    if (++vm.attempts >= ALLOWED_ATTEMPTS) giveUp()
  }

  async function requestSMSConfirmPhone() {
    vm.isWrong = false
    const answer: IdentityAnswer | undefined = await ask(() => profileService.sendSMSRequestConfirmPhone<IdentityAnswer>(
      { phoneNumber: vm.person.phoneNumber, ...CONSENT, locale: 'en-GB' }))
    if (!answer) return
    if (answer.error === TOO_MANY_REQUESTS) return giveUp()
    if (answer.error || answer.Errors) return countAttempt()
    Object.assign(vm, { otpId: answer.otpId, oneTimePasscode: '', form: useForm() })
  }

  async function confirmOneTimePasscode() {
    vm.isWrong = false
    if (vm.isPhoneProven) return findPerson()
    const answer: IdentityAnswer | undefined = await ask(() => profileService.verifySmsOtp<IdentityAnswer>({
      otpId: vm.otpId, code: vm.oneTimePasscode, ...CONSENT, extraPayload: { phoneNumber: vm.person.phoneNumber },
    }))
    if (!answer) return
    if (answer.responseCode === 'SUCCESS') {
      vm.isPhoneProven = true
      return findPerson()
    }
    // A new code is needed.
    if (answer.responseMessage === EXPIRED_OTP) vm.otpId = undefined
    countAttempt()
  }

  /** The code proves the phone alone; who it belongs to is known to the identity service. */
  async function findPerson() {
    const { otpId, person } = vm
    const known = await ask(() => profileService.getUserIdentities<VerifiedIdentity[]>(
      { phoneNumber: person.phoneNumber, otpId, countryCode: CONSENT.countryCode }))
    if (!known) return
    const identity = Array.isArray(known) && known.find((one) => isSameName(one, person))
    if (identity) backToRegistration({ phoneNumber: person.phoneNumber, ...identity })
    else giveUp()
  }
  return vm
}
