import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { ListFilter } from '../../../filters/list/listFilter'

/** Closed with the chosen item, of check boxes with the list of those ticked, or with nothing when it was cleared. */
export const openListFilterModal = <Item extends object>(filter: ListFilter<Item>) =>
  Orvia.services.modalService.open<Item | Item[] | undefined>({
    templateUrl: OV_CONSTANTS.templateUrls.listFilterTemplate, resolve: filter as ListFilter<never>,
  })
