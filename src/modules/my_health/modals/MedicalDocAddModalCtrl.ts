import { reactive } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { additions } from '@/core/sending/additions'
import { isAlike } from '@/core/sending/isAlike'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { copyOf } from '@/shared/commonUtils/files/copyOf'
import { DrawingRefused } from '@/shared/commonUtils/files/drawingRefusal'
import { isInvalidFileType } from '@/shared/commonUtils/files/isValidFileType'
import { useForm } from '@/shared/forms/useForm'
import { withoutPlace } from '@/shared/image_source_modal/withoutPlace'

const { DOC_TYPE_NAME_MAPPING, IMAGE_INPUT_ERROR_MESSAGE, MEDICAL_DOC_SIZE_MB, settings: { BAD_REQUEST } } = OV_CONSTANTS
const MEGABYTE = 1024 * 1024
/** Minutes for which a document counts as just added: uploads may be slow. */
const JUST_NOW = 10

interface Inputs {
  extra_data: { doc_type?: string }
  modalInstance: ModalInstance
}

export function MedicalDocAddModalCtrl(
  { cameraFactory, commonUtils, medicalDocsService }: Services, { extra_data: { doc_type }, modalInstance }: Inputs,
) {
  const form = useForm()
  /** After a lost answer, finds the new document, even among others of its name. */
  const added = additions(() => medicalDocsService.getMedicalDocsOverview())
  const vm = reactive({
    form,
    name: DOC_TYPE_NAME_MAPPING[doc_type as keyof typeof DOC_TYPE_NAME_MAPPING] ?? '',
    file: undefined as File | undefined,
    fileError: undefined as string | undefined,
    isTaking: false,
    adding: sending(({ status }) => status === BAD_REQUEST ? translate('Please check the data you have entered') : translateMarkup(
      'An error occurred while adding medical document. [[aTag]] Please Refresh [[aTagEnd]]. If problem persists, please contact us at [[email]].'), { form }),
    /** Android's own picker has no camera, so the app asks where to take the document from. */
    asksForSource: !!Orvia.rootScope.IS_ANDROID,
    chooseSource: () => cameraFactory.triggerCameraWithDocsSupport(takeFile),
    takeFile, clearFile, saveData,
  })
  // Only checks for a chosen file, as the form itself asks about an unsaved name.
  askToLeave(() => !!vm.file, modalInstance)

  function faultOf({ name, size }: File) {
    if (!commonUtils.validateMedicalDocFileExtension(name)) return translate('Unsupported file type')
    if (size > MEDICAL_DOC_SIZE_MB * MEGABYTE) return translate('File size should be less than 20MB')
    // Interrupted scans are empty, and so are files that are still in the cloud.
    if (!size) return translate('This file is empty. Please choose another one.')
  }
  const newest = latest()
  async function takeFile(file?: File) {
    vm.file = undefined
    vm.fileError = file && faultOf(file)
    vm.isTaking = true
    try {
      // Preparing a large photo takes a while. Only the one chosen last counts.
      vm.file = await newest(file && !vm.fileError ? withoutPlace(file).then(copyOf) : Promise.resolve(undefined))
    } catch (error) {
      vm.fileError = error instanceof DrawingRefused ? error.message
        : translate(isInvalidFileType(file, 'image') ? 'This file could not be read. Please choose it again.' : IMAGE_INPUT_ERROR_MESSAGE)
    }
    vm.isTaking = false
  }
  function clearFile() { vm.file = undefined }

  function saveData() {
    const { file, name } = vm
    if (!file) return
    const body = new FormData()
    body.append('name', name)
    body.append('document', file)
    if (doc_type) body.append('doc_type', doc_type)
    const success = translate('Nice! You’ve successfully added your document.')
    return vm.adding.send(() => medicalDocsService.addMedicalDocs(body), () => {
      commonUtils.showSuccessToast(success)
      modalInstance.close()
    }, {
      success, entry: [name, file.name, file.size, file.lastModified], found: () => added.find((documents) => documents.filter((one) =>
        isAlike(one.name, name) && moment().diff(moment.utc(one.created_at), 'minutes') < JUST_NOW)),
    })
  }
  return vm
}
export type MedicalDocAddModalCtrl = ReturnType<typeof MedicalDocAddModalCtrl>
