/*
 * Looks a service up by name at run time and gives undefined where none is registered, so callers
 * have to handle its absence.
 */
import { Orvia } from '@/core/orvia'
import type { ModalInstance } from '@/shared/modal/modalService'

/** What the dialogs need of areas that a build may lack. */
interface AreaServices {
  checkUnsavedForms: { resetAllData(): void }
  npsService: { getEligibleEvent(params: { events: string[] }): Promise<{ eligible_event_list?: unknown }> }
  challengeFeedbackService: { submitFeedback(feedback: { response: number }, challengeId: number): Promise<unknown> }
  journeyService: {
    openChallengeExplainerModal(journeyId: number): Promise<ModalInstance<number | undefined> | null | undefined>
  }
}

/**
 * The result type follows from the name passed in. The `in` test keeps an unregistered name from
 * being read.
 */
export const areaService = <Name extends keyof AreaServices>(name: Name): AreaServices[Name] | undefined =>
  name in Orvia.services ? (Orvia.services as unknown as AreaServices)[name] : undefined
