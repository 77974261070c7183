import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import { urgencyIn } from './searchForm'
import type { SearchForm } from './searchForm'
import { isForOther } from './searchVisitor'

const { DISTANCE, RELEVANCE } = OV_CONSTANTS.SORT_OPTIONS

/**
 * Sorts urgent care by distance, and ignores the member's age in emergencies. The next search for something
 * else gets the former order and patient back. `usual` is the patient for whom the page was opened.
 */
export function urgentSearch(usual: () => SearchForm) {
  const { getSortingChoice } = Orvia.services.commonFilterUtils
  let order: SearchForm['sort_by']
  let patient: SearchForm | undefined

  function orderOf(isUrgent: boolean, wasUrgent: boolean, { sort_by }: SearchForm): SearchForm {
    if (isUrgent) return { sort_by: getSortingChoice(DISTANCE) }
    // Keep an order that the member chose meanwhile.
    return wasUrgent && sort_by?.value === DISTANCE ? { sort_by: order ?? getSortingChoice(RELEVANCE) } : {}
  }
  /** Returns `changes`, completed with the order and the patient for the new search. */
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
