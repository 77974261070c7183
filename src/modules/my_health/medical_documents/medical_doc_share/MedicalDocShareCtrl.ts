import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { showRefusals } from '@/shared/forms/showRefusals'
import { useForm } from '@/shared/forms/useForm'

const { settings: { BAD_REQUEST }, templateUrls } = OV_CONSTANTS

/** Mails somebody a link and a password for one document. */
export function MedicalDocShareCtrl({ commonUtils, medicalDocsService, modalService }: Services, { params }: ScreenInputs) {
  const vm = reactive({
    form: useForm(),
    name: String(params.medicalDocName ?? ''),
    person: { first_name: '', last_name: '', relationship: '', email: '' },
    apiError: undefined as string | Markup | undefined,
    send,
    goBack: () => void commonUtils.goBackToState(params.params, 'medical_documents'),
  })

  /** The form takes no second press before this has ended. */
  async function send() {
    vm.apiError = undefined
    const isConfirmed = await modalService.open<void>({ templateUrl: templateUrls.shareMedicalDocModal, size: 504 })
      .result.then(() => true, () => false)
    if (!isConfirmed) return
    try {
      await medicalDocsService.medicalDocShare({ ...vm.person, member_medical_doc: Number(params.medicalDocId) })
    } catch (error) {
      const { status } = error as ApiError
      const rest = showRefusals(vm.form, error)
      if (rest || !vm.form.valid) vm.apiError = rest
      else if (status === BAD_REQUEST) vm.apiError = translate('Please check the data you have entered')
      else if (!commonUtils.getExpectedExceptionStatusCodes().includes(status)) {
        vm.apiError = translateMarkup('An error occurred while sharing medical docs. [[aTag]] Please Refresh [[aTagEnd]]. If problem persists, please contact us at [[email]].')
      }
      return
    }
    vm.goBack()
  }
  return vm
}
export type MedicalDocShareCtrl = ReturnType<typeof MedicalDocShareCtrl>
