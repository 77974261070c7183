/*
 * Gathers the choices for a location search into one dialog, and works out from the edition and
 * the caller which event its cross reports.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import type { LocationSelection, StateChoice } from '../../../filters/location/locationSelection'
import type { Choice } from '../../../records/choice'

export interface LocationFilter {
  radiusChoices: Choice[]
  locationChoices: Choice[]
  stateChoices: StateChoice[]
  /**
   * A null from the caller arrives here as undefined, so the dialog has one empty value to deal
   * with.
   */
  currentLocationSelection?: LocationSelection
  modalTitle: string
  mixPanelParentEvent: string
  isMyDoctorsPage?: boolean
  isUrgentCare?: boolean
  isEmergencyCare?: boolean
  /**
   * Empty for the platform, which is checked first and so wins over the edition. Otherwise Velmont
   * has a fixed text, and the rest join prefix and title: 'Labs - ' and 'Location' give 'Labs -
   * Location Clicked x'. The prefix has to bring its own separator.
   */
  crossMixpanelEvent: string
  isForPlatform?: boolean
}

/** Closed with the place and the distance to search in. */
export const openLocationFilterModal = (
  radiusChoices: Choice[], locationChoices: Choice[], stateChoices: StateChoice[] = [],
  currentLocationSelection?: LocationSelection | null, modalTitle = '', mixPanelParentEvent = '', isMyDoctorsPage?: boolean,
  isUrgentCare?: boolean, isEmergencyCare?: boolean, isForPlatform?: boolean,
) => Orvia.services.modalService.open<LocationSelection>({
  templateUrl: OV_CONSTANTS.templateUrls.locationFilterModal,
  resolve: {
    radiusChoices, locationChoices, stateChoices, currentLocationSelection: currentLocationSelection ?? undefined, modalTitle, mixPanelParentEvent,
    isMyDoctorsPage, isUrgentCare, isEmergencyCare, isForPlatform,
    crossMixpanelEvent: isForPlatform ? '' : isVelmont() ? 'Distance - Clicked x' : `${mixPanelParentEvent}${modalTitle} Clicked x`,
  },
})
