import { reactive, watch } from 'vue'
import type { Moment } from 'moment'
import { askToLeave, leavePage } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { leadBack, leaveFor } from '@/core/openPage'
import type { Going } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { refusalOf } from '@/core/rest/refusals'
import { overNewest } from '@/core/sending/overNewest'
import { sending } from '@/core/sending/sending'
import { toDay } from '@/core/texts/days'
import { markup, translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { whenBackInFront } from '@/core/whenBackInFront'
import { whileHere } from '@/core/whileHere'
import { nationalPhone } from '@/shared/commonUtils/text/nationalPhone'
import { useForm } from '@/shared/forms/useForm'
import { profilePhoto } from '@/shared/profile_image_input/profilePhoto'
import type { ProfileFormRecord } from '../profileForm'

const { dateFormats, images } = OV_CONSTANTS
const EVENT = 'Onboarding - Say Cheese - '
type ProfileForm = ProfileFormRecord & { dateOfBirth?: Moment }
const ADDRESS = ['address_line_1', 'address_line_2', 'city', 'state', 'zipcode']

/** The picture is saved by itself, as soon as it is cropped. */
export function EditProfileCtrl(services: Services) {
  const { accountsService, appStorage, commonUtils, dynamicSettingsService, kinfoldService, mixPanelService, profileService } = services
  const mayEdit = mayChange('profileSettings')
  const memberEmail = appStorage.get<UserInfo>('user_info')?.email?.toLowerCase()
  /** Saved e-mail addresses may have capitals; those in the form don't. */
  const isOwnEmail = (email?: string) => email?.toLowerCase() === memberEmail
  const form = useForm()
  const here = whileHere()

  /** `overNewest` compares with these: the profile as loaded last, and each try to change it. */
  let before: ProfileForm[] = []

  const vm = reactive({
    form,
    formData: undefined as ProfileForm | undefined,
    page: mayEdit ? loading(load) : undefined,
    photo: profilePhoto(`${EVENT}Add Image - `),
    saving: sending(() => translateMarkup('An error occurred while editing profile. Please contact us at [[email]].'), { form }),
    validateEmail, updateProfile, goBack, handleMixPanelEvent,
  })

  function handleMixPanelEvent(name: string) { mixPanelService.trackEvent(`${EVENT}Edit Profile - ${name}`) }
  function goBack() {
    handleMixPanelEvent('Clicked Back')
    void leavePage(leave)
  }
  function leave(change?: Going) {
    const mayRead = Orvia.rootScope.kinfoldSectionPermissions?.profileSettings.read
    if (mayRead) void leadBack('profile', {}, change)
    else void leaveFor('dashboard', {}, change)
  }

  async function load() {
    const [profile, settings, states, genders, ageOfConsent = 0] = await Promise.all([
      readProfile(), dynamicSettingsService.memberDynamicSettings(),
      accountsService.getStateOptions(), accountsService.getGenderChoices(), kinfoldService.getAgeOfConsent(),
    ])
    vm.photo.image = profile.user?.profile_pic
    vm.formData = profile
    before = [{ ...profile }]
    return {
      states, genders,
      /** The platform takes no e-mail address for children. */
      isChild: (profile.age ?? Infinity) < ageOfConsent,
      // Some clients manage the profile themselves.
      isLocked: settings.client_info?.is_profile_editable === false,
    }
  }

  async function readProfile(): Promise<ProfileForm> {
    const profile = await profileService.prePopulateProfile<ProfileFormRecord>()
    // Convert values to the format of their fields. Otherwise they would count as changed.
    return {
      ...profile, email: profile.email?.toLowerCase(), phone: nationalPhone(profile.phone), dateOfBirth: toDay(profile.date_of_birth),
    }
  }

  /** Takes over what another tab has saved, except for fields edited here. */
  function takeOver(profile: ProfileForm) {
    if (!vm.formData || vm.saving.isSending) return
    const typed = Object.keys(form.fields).filter((name) => form.fields[name]!.dirty).map((name) => name === 'date_of_birth' ? 'dateOfBirth' : name)
    before = [{ ...profile }]
    Object.assign(vm.formData, Object.fromEntries(Object.entries(profile).filter(([name]) => !typed.includes(name))))
  }

  /** Refusals by e-mail address. A failed check isn't noted, so the next one asks the platform again. */
  const emailRefusals = new Map<string, Promise<string>>()
  function checkEmail(email: string) {
    if (!emailRefusals.has(email)) {
      emailRefusals.set(email, profileService.validateEmail(email).then(() => '', (error) => {
        const refusal = refusalOf(error, 'email') ?? ''
        if (!refusal) emailRefusals.delete(email)
        return refusal
      }))
    }
    return emailRefusals.get(email)!
  }
  async function validateEmail() {
    // A refusal by the last save stays until the address changes.
    if (form.fields.email?.refusal) return
    const email = vm.formData!.email ?? ''
    const isNew = email && !isOwnEmail(email) && !form.fields.email?.errors.length
    const refusal = isNew ? await here(checkEmail(email)) : ''
    if (vm.formData!.email === email) form.setError('email', refusal)
  }

  async function updateProfile() {
    vm.photo.saving.failure = undefined
    const { isChild } = vm.page!.data!
    if (!isChild) await validateEmail()
    if (!form.valid || form.fields.email?.refusal) return
    // The phone field has its own format, so turn the number back into the one that it was loaded in.
    const changed = { ...vm.formData!, phone: nationalPhone(vm.formData!.phone) }
    const hasNewEmail = !isChild && !isOwnEmail(changed.email)
    await vm.saving.send(async () => {
      const { dateOfBirth, email, phone, ...profile } = await overNewest(before, changed, readProfile, [ADDRESS])
      const saved = await profileService.updateProfile({
        ...profile, date_of_birth: dateOfBirth?.format(dateFormats[6]),
        ...phone && { phone }, ...!isChild && { email },
      }) as ProfileFormRecord
      keepInSession(saved)
      mixPanelService.trackEvent('Profile Updated')
      kinfoldService.resetKinfold()
      kinfoldService.refreshKinfoldSwitchChoices().catch(() => {})
      // The profile is saved, even if it can't be loaded again.
      await profileService.refreshProfileCache().catch(() => {})
    }, () => {
      if (hasNewEmail) openEmailVerificationModal()
      leave({ replace: true })
    }, { success: hasNewEmail ? String(emailNotice()) : translate('Changes saved') })
  }

  function keepInSession({ age, first_name, middle_name, last_name, email }: ProfileFormRecord) {
    appStorage.set('user_info', { ...appStorage.get<UserInfo>('user_info'), age, first_name, middle_name, last_name, email })
  }

  const emailNotice = () => translateMarkup(
    'You’ll receive an email at your old email address to confirm this change. If you’re not able to do this for any reason, please [[aTag]].',
    { aTag: markup`<a href="" data-action="support">${translate('Contact Support')}</a>` })

  function openEmailVerificationModal() {
    commonUtils.genericInfoModal({
      image: images.mail, paragraphs: [emailNotice()],
      onLink: () => { void leaveFor('support', { showOther: true }) },
      buttons: [{ id: 'acceptAction', text: translate('Got it'), class: 'orvia-btns__primary' }],
    })
  }

  askToLeave(() => form.dirty && !vm.saving.isSending)
  // Stored values that break today's rules show their errors at once, as they can't be saved.
  watch(() => vm.page?.data, () => {
    for (const field of Object.values(form.fields)) field!.touched ||= !field!.valid
  }, { flush: 'post' })
  if (mayEdit) whenBackInFront(readProfile, takeOver)
  return vm
}
export type EditProfileCtrl = ReturnType<typeof EditProfileCtrl>
