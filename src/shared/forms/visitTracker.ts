import { isVelmont } from '@/core/edition'
import { Orvia } from '@/core/orvia'

/**
 * Velmont hears when a member enters a field and leaves it. By the fields' names: what it calls them, and how a visit ends;
 * with an empty text it is the choice that tells.
 */
export const visitTracker = (fields: Record<string, [text: string, endEvent?: string]>) => ({ relatedTarget, target, type }: FocusEvent) => {
  const { name } = target as HTMLInputElement
  const [text, endEvent = 'Entered'] = fields[name] ?? []
  const event = type === 'focusin' ? 'Clicked' : endEvent
  // From one answer to the next it is the same question.
  const isWithin = (relatedTarget as HTMLInputElement | null)?.name === name
  if (text && event && !isWithin && isVelmont()) Orvia.services.mixPanelService.trackEvent(`${event} ${text}`)
}
