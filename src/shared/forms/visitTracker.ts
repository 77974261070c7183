import { isVelmont } from '@/core/edition'
import { Orvia } from '@/core/orvia'

/**
 * Velmont only: reports when a member enters and leaves a field. `fields`
 * has, by field name, the text to report and the event for leaving.
 */
export const visitTracker = (fields: Record<string, [text: string, endEvent?: string]>) => ({ target, type }: FocusEvent) => {
  const [text, endEvent = 'Entered'] = fields[(target as HTMLInputElement).name] ?? []
  if (text && isVelmont()) Orvia.services.mixPanelService.trackEvent(`${type === 'focusin' ? 'Clicked' : endEvent} ${text}`)
}
