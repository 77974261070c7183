import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import { urgencyIn } from './searchForm'
import type { SearchForm } from './searchForm'
import { isForOther } from './searchVisitor'

const { DISTANCE, RELEVANCE } = OV_CONSTANTS.SORT_OPTIONS

/**
 * Of care that can't wait the nearest comes first, and the member's own age leaves no place for emergencies out. The next
 * search for something else has its usual order again, and is for whom it was before: for whom a page is opened, `usual` says.
 */
export function urgentSearch(usual: () => SearchForm) {
  const { getSortingChoice } = Orvia.services.commonFilterUtils
  let order: SearchForm['sort_by']
  let patient: SearchForm | undefined

  function orderOf(isUrgent: boolean, wasUrgent: boolean, { sort_by }: SearchForm): SearchForm {
    if (isUrgent) return { sort_by: getSortingChoice(DISTANCE) }
    // Members may have chosen another one meanwhile.
    return wasUrgent && sort_by?.value === DISTANCE ? { sort_by: order ?? getSortingChoice(RELEVANCE) } : {}
  }
  /** The search with these changes, as it differs from the last one. */
  return (last: SearchForm, changes: SearchForm): SearchForm => {
    const { patientAge, visit_for } = last
    const [before, now] = [urgencyIn(last), urgencyIn({ ...last, ...changes })]
    const isForNobody = !visit_for && patientAge == null
    if (!before.isUrgent) order = last.sort_by
    if (!before.isEmergency || !isForNobody) patient = { patientAge, visit_for }
    return {
      ...changes, ...isVelmont() && orderOf(now.isUrgent, before.isUrgent, last),
      ...now.isEmergency ? !isForOther(last) && { patientAge: undefined, visit_for: undefined }
        : before.isEmergency && isForNobody && (patient ?? usual()),
    }
  }
}
