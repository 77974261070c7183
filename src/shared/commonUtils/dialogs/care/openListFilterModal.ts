import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { ListFilter } from '../../../filters/list/listFilter'

/** Closed with the chosen item, with a list of the ticked ones for check boxes, or with nothing when cleared. */
export const openListFilterModal = <Item extends object>(filter: ListFilter<Item>) =>
  Orvia.services.modalService.open<Item | Item[] | undefined>({
    templateUrl: OV_CONSTANTS.templateUrls.listFilterTemplate, resolve: filter as ListFilter<never>,
  })
