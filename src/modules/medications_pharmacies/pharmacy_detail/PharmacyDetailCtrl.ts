/*
 * Shows one pharmacy and lets the member make it their current one. The member's own list is
 * loaded beside it, only to decide whether `changeCurrentPharmacy` asks before switching. `toggle`
 * then sends the change and either returns to a consultation that led here or updates the shown
 * pharmacy in place. After something was sent, both the pharmacy and the list load again.
 */
import { reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { isSameId } from '@/core/isSameId'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { leadBack } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sending, whenSent } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { levelBefore, readWayBack } from '@/core/wayBack'
import { openInfoModal } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import { showOnMap } from '@/shared/commonUtils/navigation/showOnMap'

const { images } = OV_CONSTANTS
const CONSULTATION = 'talk_to_doctor'

export function PharmacyDetailCtrl({ mixPanelService, pharmaciesService }: Services, { params }: ScreenInputs) {
  const id = Number(params.pharmacyId)
  const vm = reactive({
    pharmacy: loading(() => pharmaciesService.getPharmacyDetail(id)),
    mayChange: mayChange('pharmacies'),
    hasWayBack: !!readWayBack().back,
    changing: sending(() => translate('Your current pharmacy could not be changed. Please try again.')),
    changeCurrentPharmacy, getDirections: () => showOnMap(vm.pharmacy.data!), goBack,
  })
  const own = loading(() => pharmaciesService.getPharmacies())
  whenSent(() => {
    void vm.pharmacy.load()
    void own.load()
  })
  const track = (event: string) => mixPanelService.trackEvent(`Medicines - Pharmacy Detail - ${event}`)

  // The name is known only once the pharmacy has loaded, so the title follows it and stays as it
  // is until then.
  watch(() => vm.pharmacy.data?.name, (pharmacyName) => {
    if (pharmacyName) Orvia.rootScope.pageTitle = translate('Pharmacy - [[pharmacyName]]', { pharmacyName })
  })

  function changeCurrentPharmacy() {
    // With no pharmacies yet there is nothing to switch from, so no question is asked. While the
    // list is loading or has failed, its length is undefined and the question shows.
    if (own.data?.length === 0) return void toggle()
    track('Clicked Make My Current Pharmacy')
    const sure: ModalInstance = openInfoModal({
      image: images.alertIcon, heading: translate('Switch Current Pharmacy?'),
      paragraphs: [translate('By making this your current pharmacy, we\'ll go ahead and remove the current label from any other pharmacies. Don\'t worry, though, it\'ll stay in your My Pharmacies as a past pharmacy.')],
      buttons: [
        { id: 'switch-pharmacy', text: translate('I Understand'), class: 'orvia-btns__primary', onClick: () => sure.close() },
        {
          id: 'keep-pharmacy', text: translate('Nevermind'), class: 'orvia-btns__secondary', onClick: () => {
            track('Clicked nevermind from Switch Current Pharmacy? modal')
            sure.dismiss()
          },
        },
      ],
    })
    // Only `close` leads on to the change; `dismiss` rejects the result and ends here.
    sure.result.then(() => {
      track('Clicked I understand from Switch Current Pharmacy? modal')
      void toggle()
    }, () => {})
  }

  // Needs a loaded pharmacy, as its name is read for the success text before the request starts.
  const toggle = () => vm.changing.send(() => pharmaciesService.currentToggle(id), () => {
    mixPanelService.trackEvent('Current Pharmacy Changed')
    // Comes first, as the rest only matters if the member stays on this page.
    if (returnToConsultation()) return
    scrollTo({ top: 0 })
    // Marks the shown pharmacy as current without waiting for it to load again.
    vm.pharmacy.data!.member_pharmacy = { favorite: true, current: true }
  }, {
    // Asks the uncached list whether the change took hold. Being listed isn't enough, as past
    // pharmacies stay there too.
    found: async () => (await pharmaciesService.getPharmacies({}, false)).some((one) => isSameId(one.id, id) && one.member_pharmacy?.current) || undefined,
    success: translate('[[name]] is now your current pharmacy.', { name: vm.pharmacy.data!.name }),
  })
  /** Goes back to the consultation for which a pharmacy is chosen, over any number of screens. Returns false if there is none. */
  function returnToConsultation() {
    let level = readWayBack()
    // Climbs until the level whose `back` is the consultation. If the list led here and the
    // consultation led to the list, the second level matches. If the levels run out, `back` is
    // empty and nothing is opened.
    while (level.back && level.back !== CONSULTATION) level = levelBefore(level)
    if (level.back) void leadBack(CONSULTATION, {}, { to: level })
    return !!level.back
  }

  function goBack() { void leadBack('pharmacies_list') }
  return vm
}
export type PharmacyDetailCtrl = ReturnType<typeof PharmacyDetailCtrl>
