import { isVelmont } from '@/core/edition'
import { Orvia } from '@/core/orvia'

/** Velmont hears when a member enters a field and leaves it. By the fields' names: what it calls them, and how a visit ends. */
export const visitTracker = (fields: Record<string, [text: string, endEvent?: string]>) => ({ target, type }: FocusEvent) => {
  const [text, endEvent = 'Entered'] = fields[(target as HTMLInputElement).name] ?? []
  if (text && isVelmont()) Orvia.services.mixPanelService.trackEvent(`${type === 'focusin' ? 'Clicked' : endEvent} ${text}`)
}
