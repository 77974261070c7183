/*
 * Removes a doctor or a facility from a dialog and then shows a snack bar that can bring the
 * provider back. The snack bar outlives the dialog, so undoing depends on the session and on the
 * page that is open by then, not on the dialog.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import type { ModalInstance } from '@/core/modal/modalService'
import { leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import { sending } from '@/core/sending/sending'
import { sameSession } from '@/core/storage/sameSession'
import { translate } from '@/core/texts/texts'
import { showSnackBar } from '@/shared/snack_bar/showSnackBar'

/**
 * Pages that are reloaded after an undo, so that they show the restored provider again.
 */
const LISTS = ['doctors_list', 'find_a_doctor']
interface Inputs { providerId: number, isFacility: boolean, modalInstance: ModalInstance }

/** Offers to undo the removal for a while. */
export function deleteDoctorModalCtrl({ doctorsService }: Services, { isFacility, modalInstance, providerId: id }: Inputs) {
  // Created with the dialog but asked when undo is pressed: if the session is another one by then,
  // nothing is restored.
  const isSameSession = sameSession()
  const removing = sending(() => translate(isFacility ? 'Unable to delete facility' : 'Unable to delete doctor'))

  const remove = () => removing.send(async () => {
    // Any error but a 404 is thrown on, which skips both the offer to undo and the closing of the
    // dialog.
    await (isFacility ? doctorsService.deleteFacility(id) : doctorsService.deleteDoctor(id)).catch((error: ApiError) => {
      // A 404 means that an earlier try, whose answer was lost, has removed the provider. That can be undone, too.
      if (error.status !== OV_CONSTANTS.settings.NOT_FOUND) throw error
    })
    offerUndo()
  }, () => modalInstance.close())

  function offerUndo() {
    showSnackBar(translate(isFacility ? 'Facility Removed' : isVelmont() ? 'Provider Removed' : 'Doctor Removed'), {
      actionText: translate('UNDO'), timeout: OV_CONSTANTS.UNDO_DELETE_TIMEOUT, onUndo: () => { if (isSameSession()) restore() },
    })
  }
  function restore() {
    // After a failure, offer to undo once more.
    (isFacility ? doctorsService.undeleteFacility(id) : doctorsService.undeleteDoctor(id)).then(() => {
      // Read after the answer has come, because the member may have moved on. On any other page
      // nothing is reloaded.
      const { current, params } = router.globals
      if (LISTS.includes(current.name!)) void leaveFor(current.name!, params, { reload: true })
    }, offerUndo)
  }

  return { isFacility, removing, remove, cancel: () => modalInstance.dismiss() }
}
export type deleteDoctorModalCtrl = ReturnType<typeof deleteDoctorModalCtrl>
