import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { Markup } from '@/core/texts/markup'

/** Nothing for a lost connection and the like, of which the whole app tells. */
export const failureText = (error: unknown, text: Markup): Markup | undefined =>
  Orvia.services.commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status) ? undefined : text
