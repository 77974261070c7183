/*
 * Asks the member which known product they take by letting them pick one or supply their own
 * picture. It hands the answer back by closing the dialog with a `dosage`, an `image` or nothing.
 */
import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import type { Markup } from '@/core/texts/markup'
import type { Pharmaceutical } from '../medicineRecords'
import { cropOwnPicture } from '../ownPicture'

/** The product that the member takes, or their own picture. */
export interface ChosenPicture { dosage?: Pharmaceutical, image?: string }
export interface OfferedPictures { medicine: string, images: Pharmaceutical[] }

/** Asks which of the known products the member takes. */
export function AddMedicationMissingImageCtrl(
  _services: Services, { data, modalInstance }: { data: OfferedPictures, modalInstance: ModalInstance<ChosenPicture | undefined> },
) {
  const vm = reactive({
    ...data,
    selected: data.images.length === 1 ? data.images[0] : undefined,
    error: undefined as string | Markup | undefined,
    isNoPicture: false as boolean | undefined,
    // With nothing selected this closes with an undefined `dosage`, which the add form treats like
    // no match: it sets `isNotAmongProducts`.
    submit: () => modalInstance.close({ dosage: vm.selected }),
    matchNone: () => modalInstance.close(undefined),
    onImageChange,
  })

  async function onImageChange(file: File) {
    const { error, picture } = await cropOwnPicture(file)
    vm.error = error
    // Only a usable picture closes the dialog. After an error it stays open, so the member can try
    // again.
    if (picture) modalInstance.close({ image: picture })
  }
  return vm
}
export type AddMedicationMissingImageCtrl = ReturnType<typeof AddMedicationMissingImageCtrl>
