import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'

const { COMMITMENT_FORM_DOCUMENT_TYPE, CONNECT_MYCHART_MODAL_TEXT, dateFormats, THEME_NAME } = OV_CONSTANTS
const [, , , , FORMAT] = dateFormats

/** The client's authorization to release medical records, for members who did not sign it when they registered. */
export function AuthorizationCtrl(services: Services, { params }: ScreenInputs) {
  const { appStorage, commonUtils, dynamicSettingsService, myChartUtils, profileService } = services
  const vm = reactive({
    isOffered: commonUtils.getCurrentTheme() === THEME_NAME.BROOKHALE,
    isFormShown: false,
    commitmentForm: { firstName: '', lastName: '', birthDate: '', authorizedOn: '', checked: false },
    signatureData: '',
    ajaxLoading: false,
    openForm, authorize, skip, goBack,
  })
  const leave = () => { void commonUtils.goBackToState(params.params, 'dashboard') }

  function openForm() {
    const user = appStorage.get<UserInfo>('user_info')
    Object.assign(vm.commitmentForm, {
      firstName: user?.first_name, lastName: user?.last_name, authorizedOn: moment().format(FORMAT),
      birthDate: user?.date_of_birth && moment(user.date_of_birth).format(FORMAT),
    })
    show(true)
  }

  function show(isFormShown: boolean) {
    vm.isFormShown = isFormShown
    window.scrollTo(0, 0)
  }

  /** The way back goes on as it is: the next screen leads to where this one was opened. */
  function openDataSharing() {
    const { params: back, showMyChartConnect } = params
    void commonUtils.goToState(
      'client_data_sharing', { showMyChartConnect, params: back }, 'client_authorization', params)
  }

  async function authorize() {
    const [, signature] = vm.signatureData.split('base64,')
    if (!signature || vm.ajaxLoading) return
    vm.ajaxLoading = true
    try {
      await profileService.createClientDocument(
        { document_type: COMMITMENT_FORM_DOCUMENT_TYPE, signature }, appStorage.get('auth_token', ''))
    } catch (error) {
      if (!(error instanceof ApiError)) throw error
      return commonUtils.openErrorModal([-1, 0].includes(error.status), false, false, translate(
        'An error occurred while submitting Membership Commitment Form! Please Try Again or Contact Support.'))
    } finally {
      vm.ajaxLoading = false
    }
    dynamicSettingsService.refreshMemberDynamicSettingsCache().catch(() => {})
    if (params.showDataSharing) openDataSharing()
    else if (params.showMyChartConnect) {
      void myChartUtils.openConnectMychartModal(undefined, undefined, CONNECT_MYCHART_MODAL_TEXT.GET_MEDICAL_RECORD)
    } else leave()
  }

  function skip() {
    if (params.showDataSharing) openDataSharing()
    else leave()
  }

  function goBack() {
    if (vm.isFormShown) show(false)
    else leave()
  }

  if (!vm.isOffered) leave()
  return vm
}
export type AuthorizationCtrl = ReturnType<typeof AuthorizationCtrl>
