import { OV_CONSTANTS } from '@/core/constants'
import type { OnboardingTodo } from '@/modules/onboarding/onboardingService'

/** Leads straight to the form, not to a dialog over the list of medicines. */
const SHORTER_WAYS: Record<string, string | undefined> = {
  '/medications-pharmacies/prescriptions/?isAddNewMedicationModal': '/add-medication/',
}

/** The screen on which a to-do is done; a few have none. */
export function todoPath({ internal_action_url: url = '', points, title }: OnboardingTodo): string {
  const path = SHORTER_WAYS[url] ?? url
  return path && title === OV_CONSTANTS.ONBOARDING_TODOS.CONFIRM_YOUR_PROVIDER.id ? `${path}?points=${points}` : path
}
