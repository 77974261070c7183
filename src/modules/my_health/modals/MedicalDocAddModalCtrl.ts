import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { ModalInstance } from '@/shared/modal/modalService'

const { DOC_TYPE_NAME_MAPPING, MEDICAL_DOC_SIZE_MB, settings: { BAD_REQUEST } } = OV_CONSTANTS
const MEGABYTE = 1024 * 1024

interface Inputs { extra_data: { doc_type?: string }, modalInstance: ModalInstance<void> }

/** Uploads a document of the member's. */
export function MedicalDocAddModalCtrl(
  { cameraFactory, commonUtils, medicalDocsService }: Services, { extra_data: { doc_type }, modalInstance }: Inputs,
) {
  const vm = reactive({
    name: DOC_TYPE_NAME_MAPPING[doc_type as keyof typeof DOC_TYPE_NAME_MAPPING] ?? '',
    file: undefined as File | undefined,
    fileError: undefined as string | undefined,
    apiError: undefined as string | Markup | undefined,
    isSaving: false,
    /** Android's own picker has no camera. */
    asksForSource: !!Orvia.rootScope.IS_ANDROID,
    chooseSource: () => cameraFactory.triggerCameraWithDocsSupport(takeFile),
    takeFile, clearFile, saveData,
  })

  function takeFile(file?: File) {
    vm.file = vm.fileError = undefined
    if (!file) return
    if (!commonUtils.validateMedicalDocFileExtension(file.name)) vm.fileError = translate('Unsupported file type')
    else if (file.size > MEDICAL_DOC_SIZE_MB * MEGABYTE) vm.fileError = translate('File size should be less than 20MB')
    else vm.file = file
  }
  function clearFile() { vm.file = undefined }

  async function saveData() {
    if (!vm.file || vm.isSaving) return
    vm.isSaving = true
    vm.apiError = undefined
    const form = new FormData()
    form.append('name', vm.name)
    form.append('document', vm.file)
    if (doc_type) form.append('doc_type', doc_type)
    try {
      await medicalDocsService.addMedicalDocs(form)
    } catch (error) {
      vm.apiError = Object.values(refusalsOf(error))[0] ?? ((error as ApiError).status === BAD_REQUEST
        ? translate('Please check the data you have entered')
        : translateMarkup('An error occurred while adding medical document. [[aTag]] Please Refresh [[aTagEnd]]. If problem persists, please contact us at [[email]].'))
      vm.isSaving = false
      return
    }
    commonUtils.showSuccessToast(translate('Nice! You’ve successfully added your document.'))
    modalInstance.close()
  }
  return vm
}
export type MedicalDocAddModalCtrl = ReturnType<typeof MedicalDocAddModalCtrl>
