import { computed, reactive } from 'vue'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { openAddress } from '@/core/native/openAddress'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { MedicalDocument } from '../medical_documents/medicalDocsService'

interface Inputs { document: MedicalDocument, modalInstance: ModalInstance }

/** One document: to open, print and share, and with whom it was shared. */
export function MedicalDocDetailCtrl(
  { medicalDocsService, mixPanelService, printerService }: Services, { document, modalInstance }: Inputs,
) {
  const vm = reactive({
    /** The newest record; until it has loaded, the one from the list. */
    document: computed((): MedicalDocument => vm.detail.data ?? document),
    mayShare: mayChange('clinicalSummaryAll'),
    detail: loading(() => medicalDocsService.getMedicalDocsDetail(document.id)),
    isPrinting: false,
    /** Opens the phone's own viewer, outside the app. */
    open: () => openAddress(vm.detail.data!.document, '_system'),
    async print() {
      mixPanelService.trackEvent('Medical Documents', { type: 'print' })
      await printerService.printDocument(
        { document: vm.detail.data!.document }, 'medicalDoc', () => { vm.isPrinting = false }, () => { vm.isPrinting = true },
        translate('Invalid file extension'))
    },
    share() {
      modalInstance.close()
      void openPage('medical_doc_share', { medicalDocId: document.id })
    },
  })
  return vm
}
export type MedicalDocDetailCtrl = ReturnType<typeof MedicalDocDetailCtrl>
