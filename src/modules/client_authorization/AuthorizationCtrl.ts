/*
 * Takes the member's signature under an authorization form and stores it as a document. `openForm`
 * fills the form from the stored user and shows it, and `authorize` sends the signature. After
 * signing or skipping, the parameters decide between the data sharing screen and the way back to
 * the dashboard. Under a theme other than the one it is offered for, the screen leads away at
 * once.
 */
import { reactive } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { backBySteps } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { leadBack, leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { shownDay } from '@/core/texts/days'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'

const { COMMITMENT_FORM_DOCUMENT_TYPE, CONNECT_MYCHART_MODAL_TEXT, THEME_NAME } = OV_CONSTANTS

/** The client's authorization to release medical records, for members who did not sign it when they registered. */
export function AuthorizationCtrl(services: Services, { params }: ScreenInputs) {
  const { appStorage, commonUtils, dynamicSettingsService, myChartUtils, profileService } = services
  const vm = reactive({
    isOffered: commonUtils.getCurrentTheme() === THEME_NAME.BROOKHALE,
    isFormShown: false,
    commitmentForm: { firstName: '', lastName: '', birthDate: '', authorizedOn: '', checked: false },
    signatureData: '',
    signing: sending(() => translate(
      'An error occurred while submitting Membership Commitment Form! Please Try Again or Contact Support.'), { mayRepeat: true }),
    openForm, authorize, skip, goBack,
  })
  const leave = () => { void leadBack('dashboard') }
  const leaving = askToLeave(() => !!vm.signatureData)

  function openForm() {
    const user = appStorage.get<UserInfo>('user_info')
    // `checked` and the signature aren't touched here, so they outlast closing and reopening the
    // form.
    Object.assign(vm.commitmentForm, {
      firstName: user?.first_name, lastName: user?.last_name, authorizedOn: shownDay(moment()),
      birthDate: shownDay(user?.date_of_birth),
    })
    show(true)
  }

  function show(isFormShown: boolean) {
    vm.isFormShown = isFormShown
    window.scrollTo(0, 0)
  }

  /** Passes the way back on, so that "Back" on the next screen leads to where this one was opened. */
  function openDataSharing(isSigned = false) {
    // Only a signed form is replaced by the next screen; after skipping, this one stays in the
    // history.
    const { params: back, showMyChartConnect } = params
    void leaveFor('client_data_sharing', { showMyChartConnect, params: back }, { replace: isSigned })
  }

  function authorize() {
    // Only the part after 'base64,' is sent: 'data:image/png;base64,AAAA' gives 'AAAA'. Before
    // anything is drawn there is no second part, and the method ends without a request.
    const [, signature] = vm.signatureData.split('base64,')
    if (!signature) return
    return vm.signing.send(async () => {
      await profileService.createClientDocument(
        { document_type: COMMITMENT_FORM_DOCUMENT_TYPE, signature }, appStorage.get('auth_token', ''))
      // Not awaited, and a failure is dropped: the document is already stored, so a stale cache
      // must not make the signing look failed.
      dynamicSettingsService.refreshMemberDynamicSettingsCache().catch(() => {})
    }, async () => {
      // The dialog isn't opened on this path, as `showMyChartConnect` travels on to the next
      // screen.
      if (params.showDataSharing) return openDataSharing(true)
      await leadBack('dashboard', {}, { replace: true }).catch(() => {})
      // The portal leads back to the page behind its dialog, so open the dialog over the page that asked for the records.
      if (params.showMyChartConnect) {
        void myChartUtils.openConnectMychartModal(undefined, undefined, CONNECT_MYCHART_MODAL_TEXT.GET_MEDICAL_RECORD)
      }
    })
  }

  function skip() {
    if (params.showDataSharing) openDataSharing()
    else leave()
  }

  function goBack() {
    // Going back is blocked while the signature is being sent, because the success handler then
    // moves to another screen itself.
    if (vm.signing.isSending) return
    if (vm.isFormShown) show(false)
    else void leaving(leave)
  }
  backBySteps(() => !vm.isFormShown, goBack)

  if (!vm.isOffered) void leadBack('dashboard', {}, { replace: true })
  return vm
}
export type AuthorizationCtrl = ReturnType<typeof AuthorizationCtrl>
