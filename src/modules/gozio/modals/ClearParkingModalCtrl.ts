/*
 * Words its question by what the saved record holds, a place, a photo or both, and clears it
 * through `gozioLocationService`, so that the copy held there goes together with the one on the
 * server. The dialog can be used at once, while the name of the campus is looked up for the
 * message.
 */
import { reactive } from 'vue'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import type { SavedParking } from '../placeRecords'

interface Given { parkingData: SavedParking, modalInstance: ModalInstance }

/** Offers to clear the parking spot after the member has left the campus. */
export function ClearParkingModalCtrl({ gozioLocationService, placeService }: Services, { modalInstance, parkingData }: Given) {
  const { image, place_id, site_id } = parkingData
  // Without a `place_id` the record is treated as a photo alone. An empty `image` counts as none:
  // { place_id: 'p', image: '' } asks about the spot only.
  const [button, question] = place_id
    ? image
      ? ['Clear Saved Parking Spot and Photo', 'It looks like you left [[name]]. Do you want to clear your saved parking spot and photo?']
      : ['Clear Saved Parking Spot', 'It looks like you left [[name]]. Do you want to clear your saved parking spot?']
    : ['Clear Saved Parking Photo', 'It looks like you left [[name]]. Do you want to clear your saved parking photo?']

  const vm = reactive({
    button: translate(button!), message: '',
    clearing: sending(() => translate('Something went wrong. Please try again in a moment.')),
    // Closing is the success callback: if clearing fails, the dialog stays open with the failure
    // and can be tried again.
    clear: () => vm.clearing.send(() => gozioLocationService.deleteParking(), () => modalInstance.close()),
    close: () => modalInstance.close(),
  })

  // The name is a nicety: without a `site_id`, or if the look-up fails, the message speaks of 'the
  // hospital'.
  async function nameSite() {
    const site = site_id ? await placeService.getIndoorMapDetails(site_id).catch(() => undefined) : undefined
    vm.message = translate(question!, { name: site?.name ?? translate('the hospital') })
  }
  void nameSite()
  return vm
}
export type ClearParkingModalCtrl = ReturnType<typeof ClearParkingModalCtrl>
