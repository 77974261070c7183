/*
 * Removes a doctor or facility after a confirmation, then goes back and shows a bar with which the
 * removal can be undone. Undoing restores the entry on the platform and reloads the list if the
 * member is on one.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import type { Services } from '@/core/orvia'
import { plainParams, router } from '@/core/router'
import { sameSession } from '@/core/storage/sameSession'
import { translate } from '@/core/texts/texts'
import { showSnackBar } from '@/shared/snack_bar/showSnackBar'

const { MODAL_SIZE, templateUrls, UNDO_DELETE_TIMEOUT } = OV_CONSTANTS
const LISTS = ['doctors_list', 'find_a_doctor']

/** Asks first, leaves the profile, and offers for a while to take the step back. */
export function removeProvider({ commonUtils, doctorsService, modalService }: Services, id: number, isFacility: boolean, backRecord: unknown) {
  const removed = translate(isFacility ? 'Facility Removed' : isVelmont() ? 'Provider Removed' : 'Doctor Removed')
  // Taken before anything opens, because the undo bar can outlast the session in which the entry
  // was removed.
  const isStillHere = sameSession()

  async function restore() {
    if (!isStillHere()) return
    try {
      await (isFacility ? doctorsService.undeleteFacility(id) : doctorsService.undeleteDoctor(id))
    } catch {
      // A failed restore brings the bar back, so the member can try again.
      return offerUndo()
    }
    const { current, params } = router.globals
    // The route and the session are read after the request, as both may have changed meanwhile.
    // Without `reload` the router would treat the same state and params as nothing to do.
    if (isStillHere() && LISTS.includes(current.name!)) void router.stateService.go(current.name!, plainParams(params), { reload: true })
  }
  const offerUndo = () => showSnackBar(removed, {
    actionText: translate('UNDO'), timeout: UNDO_DELETE_TIMEOUT, onUndo: () => { void restore() },
  })

  // Undo and leaving wait for the modal's result; a dismissed modal rejects and changes nothing
  // here.
  modalService.open<void>({
    templateUrl: templateUrls.deleteDoctorModal, size: MODAL_SIZE.SIZE_414, windowClass: 'animate-bottom',
    resolve: { isFacility, remove: () => isFacility ? doctorsService.deleteFacility(id) : doctorsService.deleteDoctor(id) },
  }).result.then(() => {
    offerUndo()
    void commonUtils.goBackToState(backRecord, 'doctors_list')
  }, () => {})
}
