/*
 * Asks for the medical-record status of a batch of search results and turns it into buttons for
 * each result, then runs the button that a member clicks. Loading and opening share one reactive
 * object: a result without an entry is still loading, and an entry may carry a function to try
 * again. Loading must have filled the entry of a result before one of its buttons is opened,
 * because opening reads that entry unchecked.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { whileHere } from '@/core/whileHere'
import type { RecordsButton } from '../mrcUtils'
import type { MrcStatus } from '../recordConnections'
import type { CareResult } from './careResult'

const { templateUrls, USER_INTERACTIONS } = OV_CONSTANTS

/** Buttons beside search results that get the member's records. */
export function recordsOfResults(
  { doctorsService, dynamicSettingsService, mixPanelService, mrcUtils, profileService, userInteractionService }: Services,
) {
  const here = whileHere()
  const vm = reactive({
    /** Buttons by the key of the result. Missing ones are still loading. */
    ways: {} as Record<string, { buttons: RecordsButton[], status?: MrcStatus, again?: () => unknown }>,
    /** Key of the result whose records are being requested. */
    connecting: undefined as string | undefined,
    load, open,
  })

  async function load(found: CareResult[]) {
    // The request takes physicians and practices as separate lists, so a provider 7 and a facility
    // 3 become [7] and [3]. Results need platform data here; there is no fallback to the
    // service's.
    const idsOf = (isFacility: boolean) => found.filter((one) => one.isFacility === isFacility).map(({ platform }) => platform!.result_object.id)
    try {
      const { physicians, practices } = await here(doctorsService.mrcStatus({
        physician: idsOf(false), practice: idsOf(true), provider_credential_workflow: true,
      }))
      for (const { isFacility, key, platform } of found) {
        // Looks in the map of the result's own kind, so a physician and a practice with the same
        // id aren't mixed up.
        const status = (isFacility ? practices : physicians)?.[platform!.result_object.id]
        // Without a status, or without the right to change doctors, the list is empty. The entry
        // is still written, as a missing one would mean "loading".
        vm.ways[key] = {
          status, buttons: status && mayChange('doctors')
            ? mrcUtils.getMRCButtonText(status, platform!, Orvia.rootScope.kinfoldSectionPermissions ?? {}) : [],
        }
      }
    } catch {
      for (const { key } of found) vm.ways[key] = { buttons: [] }
      // Only the first result shows the failure, with a button to try again.
      vm.ways[found[0]!.key]!.again = () => {
        // Removing the entries shows the results as loading again while the request is repeated.
        for (const { key } of found) delete vm.ways[key]
        return load(found)
      }
    }
  }

  async function open(result: CareResult, button: RecordsButton) {
    // One request at a time for the whole list, not just for this result.
    if (vm.connecting) return
    const { key, platform } = result
    const way = vm.ways[key]!
    mixPanelService.trackEvent('My Health - Medical Record Connection - Find a Provider - Clicked Get Medical Records')
    vm.connecting = key
    way.again = undefined
    try {
      const [settings, profile] = await here(Promise.all([dynamicSettingsService.memberDynamicSettings(), profileService.getProfile()]))
      // Waits until the dialog has closed. Dismissing it rejects its result, which is swallowed
      // here so that it doesn't count as a failure.
      await mrcUtils.openGetMedicalRecordsButton(
        button, platform!, way.status!, !!profile.is_data_shared_with_client,
        !!settings.display_share_data_with_client_toggle, !!settings.display_commitment_form)?.result.catch(() => {})
    } catch {
      way.again = () => open(result, button)
    }
    // Reached after success and failure alike; otherwise the check at the top would block the next
    // attempt.
    vm.connecting = undefined
  }

  void userInteractionService.openExplainerModal(USER_INTERACTIONS.SPLIT_MRC_EXPLAINER_MODAL, {
    templateUrl: templateUrls.simpleExplainerModal, controller: 'SplitMRCExplainerModalCtrl',
  })
  return vm
}
