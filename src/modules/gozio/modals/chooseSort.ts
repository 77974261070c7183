import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

/** Resolves with the chosen order, and never if the dialog is dismissed. */
export const chooseSort = (sortBy: string | undefined, sortOptions: string[]) => new Promise<string | undefined>((resolve) => {
  Orvia.services.modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.placesFilterModal, controller: 'SortFilterCtrl',
    resolve: { filterPayload: { sortBy }, sortOptions },
  }).result.then((choice) => resolve(choice.sortBy ?? undefined), () => {})
})
