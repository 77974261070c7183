import { Orvia } from '../orvia'

/** Whether what is looked at counts as seen by the member: a helper's look takes no warning away, unless they look after everything. */
export const countsAsSeen = (): boolean => Orvia.services.kinfoldService.isOriginalUser() || !!Orvia.rootScope.hasKFCompleteAccess
