import { onScopeDispose, reactive } from 'vue'
import type { Moment } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { latest } from '@/core/latest'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import type { ScreenInputs } from '@/core/screens'
import { sameSession } from '@/core/storage/sameSession'
import { toDay } from '@/core/texts/days'
import { markup, translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { GenderChoice, StateOption } from '@/modules/login/accountsService'
import { nationalPhone } from '@/shared/commonUtils/text/nationalPhone'
import { showRefusals } from '@/shared/forms/showRefusals'
import { useForm } from '@/shared/forms/useForm'
import { saveProfilePhoto } from '@/shared/profile_image_input/saveProfilePhoto'
import type { ProfileFormRecord } from '../profileForm'

const { dateFormats, images, settings: { BAD_REQUEST } } = OV_CONSTANTS
const EVENT = 'Onboarding - Say Cheese - '
const FAILED = 'An error occurred while editing profile. Please contact us at [[email]].'

/** The form in which members change their profile. Their picture is saved by itself, as soon as it is cropped. */
export function EditProfileCtrl(services: Services, { params }: ScreenInputs) {
  const { accountsService, appStorage, commonUtils, dynamicSettingsService, kinfoldService, mixPanelService, profileService } = services
  const mayEdit = mayChange('profileSettings')
  const memberEmail = appStorage.get<UserInfo>('user_info')?.email
  const newest = latest()
  const newestEmail = latest()
  const newestPhoto = latest()
  let ageOfConsent: number | undefined
  let isGone = false
  onScopeDispose(() => { isGone = true })

  const vm = reactive({
    mayEdit,
    form: useForm(),
    formData: undefined as ProfileFormRecord & { dateOfBirth?: Moment } | undefined,
    stateOptions: [] as StateOption[],
    genderChoices: [] as GenderChoice[],
    /** The client keeps the profile itself. */
    disableProfileEdit: false,
    photo: undefined as string | undefined,
    imageError: undefined as string | Markup | undefined,
    nonFieldErrorMessage: undefined as string | undefined,
    apiError: undefined as Markup | undefined,
    isValidating: false,
    isLoading: mayEdit,
    validateEmail, updateProfile, onImageChange, goBack, handleMixPanelEvent,
  })

  function handleMixPanelEvent(name: string) { mixPanelService.trackEvent(`${EVENT}Edit Profile - ${name}`) }
  function goBack() {
    handleMixPanelEvent('Clicked Back')
    leave()
  }
  function leave() {
    const mayRead = Orvia.rootScope.kinfoldSectionPermissions?.profileSettings.read
    if (mayRead) void commonUtils.goBackToState(params.params, 'profile')
    else void commonUtils.goToState('dashboard')
  }
  const isExpected = (error: unknown) =>
    commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status)

  async function load() {
    try {
      const [profile, settings, stateOptions, genderChoices, age] = await newest(Promise.all([
        profileService.prePopulateProfile<ProfileFormRecord>(), dynamicSettingsService.memberDynamicSettings(),
        accountsService.getStateOptions(), accountsService.getGenderChoices(), kinfoldService.getAgeOfConsent(),
      ]))
      ageOfConsent = age
      Object.assign(vm, { stateOptions, genderChoices, disableProfileEdit: settings.client_info?.is_profile_editable === false })
      vm.photo = profile.user?.profile_pic
      vm.formData = { ...profile, phone: nationalPhone(profile.phone), dateOfBirth: toDay(profile.date_of_birth) }
    } catch (error) {
      if (!isExpected(error)) {
        vm.apiError = translateMarkup('An error occurred while loading profile. Please contact us at [[email]].')
      }
    }
    vm.isLoading = false
  }

  async function validateEmail() {
    const email = vm.formData?.email
    vm.isValidating = false
    vm.form.setError('email', '')
    if (!email || email === memberEmail || vm.form.fields.email?.errors.length) return
    vm.isValidating = true
    try {
      await newestEmail(profileService.validateEmail(email))
    } catch (error) {
      if (vm.formData?.email === email) vm.form.setError('email', refusalsOf(error).email ?? '')
    }
    vm.isValidating = false
  }

  async function updateProfile() {
    const { dateOfBirth, email, phone, ...profile } = vm.formData!
    const isOfAge = (profile.age ?? 0) >= (ageOfConsent ?? 0)
    const isHere = sameSession()
    vm.nonFieldErrorMessage = vm.imageError = vm.apiError = undefined
    try {
      const saved = await profileService.updateProfile({
        ...profile, date_of_birth: dateOfBirth?.format(dateFormats[6]),
        ...phone && { phone: nationalPhone(phone) }, ...isOfAge && { email },
      }) as ProfileFormRecord
      if (!isHere()) return
      keepInSession(saved)
    } catch (error) {
      if ((error as ApiError).status === BAD_REQUEST) vm.nonFieldErrorMessage = showRefusals(vm.form, error)
      else if (!isExpected(error)) vm.apiError = translateMarkup(FAILED)
      return
    }
    kinfoldService.resetKinfold()
    kinfoldService.refreshKinfoldSwitchChoices().catch(() => {})
    // The profile is saved, whether it can be read again or not.
    await profileService.refreshProfileCache().catch(() => {})
    if (!isHere() || isGone) return
    if (isOfAge && email !== memberEmail) openEmailVerificationModal()
    mixPanelService.trackEvent('Profile Updated')
    leave()
  }

  function keepInSession({ age, first_name, middle_name, last_name, email }: ProfileFormRecord) {
    appStorage.set('user_info', { ...appStorage.get<UserInfo>('user_info'), age, first_name, middle_name, last_name, email })
  }

  function openEmailVerificationModal() {
    commonUtils.genericInfoModal({
      image: images.mail,
      paragraphs: [translateMarkup(
        'You’ll receive an email at your old email address to confirm this change. If you’re not able to do this for any reason, please [[aTag]].',
        { aTag: markup`<a href="" data-action="support">${translate('Contact Support')}</a>` })],
      onLink: () => { void commonUtils.goToState('support', { showOther: true }) },
      buttons: [{ id: 'acceptAction', text: translate('Got it'), class: 'orvia-btns__primary' }],
    })
  }

  async function onImageChange(picked?: File) {
    const { photo, problem } = await newestPhoto(saveProfilePhoto(picked, `${EVENT}Add Image - `))
    vm.imageError = problem
    vm.photo = photo ?? vm.photo
  }

  if (mayEdit) void load()
  return vm
}
export type EditProfileCtrl = ReturnType<typeof EditProfileCtrl>
