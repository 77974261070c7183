import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { sameSession } from '@/core/storage/sameSession'
import { translate } from '@/core/texts/texts'
import { useBiometricMethod } from '@/views/modals/biometricMethod'
import { ChangePassowrdModalCtrl } from '../modals/ChangePassowrdModalCtrl'
import { TouchIdPasswordModalCtrl } from '../modals/TouchIdPasswordModalCtrl'

const { NOTIFY_MODAL_TEXT_TYPES: { DISABLE, ENABLE }, templateUrls } = OV_CONSTANTS

/** Quick sign-in on this device: Touch ID, Face ID and the saved e-mail address. Also changes the password. */
export function quickLogin(services: Services) {
  const {
    accountsService, appStorage, commonUtils, emailStoreService, kinfoldService, loginFactory, mixPanelService, modalService,
    secureStorageService,
  } = services
  const email = appStorage.get<UserInfo>('user_info')?.email ?? ''
  /** E-mail address of the signed-in member, also while they act for somebody else. */
  const ownersEmail = kinfoldService.isOriginalUser() ? email : emailStoreService.getOriginalUserEmail()
  const method = useBiometricMethod()

  const vm = reactive({
    /**
     * Whether Touch ID or Face ID is offered: only on phones, and not while
     * acting for a relative, whose account would replace the member's own.
     */
    hasBiometrics: false,
    /** Whether Touch ID or Face ID is on for this member, on this phone. */
    isBiometric: false,
    isChangingBiometric: false,
    biometricLabel: computed(() => translate('Enable [[method]]', { method: translate(method.value.name) })),
    saveEmail: false,
    toggleFingerprintLogin, toggleSaveEmail, openUpdatePasswordModal,
  })

  async function readCredentials() {
    const stored = await secureStorageService.getCredentials().catch(() => undefined)
    vm.isBiometric = !!stored?.token && stored.username === email
  }

  /** Whatever the outcome, the switch then shows what the phone has stored. */
  async function toggleFingerprintLogin() {
    const isHere = sameSession()
    const turnsOn = !vm.isBiometric
    try { await commonUtils.openToggleTouchIdModal(turnsOn, secureStorageService.authenticationType()) } catch { return }
    if (turnsOn && !await isProven()) return
    if (!isHere()) return
    vm.isChangingBiometric = true
    try {
      await (turnsOn ? secureStorageService.setTouchSignUpCredentials(email) : secureStorageService.removeCredentials())
      void commonUtils.openNotificationTouchIDModal(turnsOn ? ENABLE : DISABLE).catch(() => {})
    } catch (failure) {
      loginFactory.handleFailureResponse(failure)
    }
    await readCredentials()
    vm.isChangingBiometric = false
  }

  /** Asks for the password, and whether the member accepts that everybody registered on the phone can sign in. */
  async function isProven() {
    try {
      await modalService.open({
        templateUrl: templateUrls.touchIdPasswordModal, controller: TouchIdPasswordModalCtrl,
        resolve: { touchId: true },
      }).result
      await commonUtils.openTouchIdTermAndConditionModal()
      return true
    } catch { return false }
  }

  function toggleSaveEmail(isSaved: boolean) {
    mixPanelService.trackEvent('Clicked Save Email Toggle')
    vm.saveEmail = isSaved
    void (isSaved && ownersEmail ? emailStoreService.saveEmail(ownersEmail) : emailStoreService.removeEmail())
  }

  /** A new password ends every session, this one too. */
  function openUpdatePasswordModal() {
    const isHere = sameSession()
    modalService.open({
      templateUrl: templateUrls.updatePasswordModal, controller: ChangePassowrdModalCtrl,
      backdrop: 'static', keyboard: false, resolve: { hasCredentials: () => vm.isBiometric },
    }).result.then(() => { if (isHere()) accountsService.logout(true) }, () => {})
  }

  secureStorageService.touchIdAvailable.then(async () => {
    await readCredentials()
    vm.hasBiometrics = kinfoldService.isOriginalUser()
  }, () => {})
  void emailStoreService.getEmail().then((saved) => { vm.saveEmail = saved === ownersEmail })
  return vm
}
