import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { Markup } from '@/core/texts/markup'

/** Statuses that screens leave to the overload and connection dialogs. */
export const getExpectedExceptionStatusCodes = (): number[] =>
  Orvia.rootScope.expected_exception_status_codes ?? [502, 503, 504, -1, 0]
/** Another try is all that it takes. */
export const isExpected = (error: unknown) => getExpectedExceptionStatusCodes().includes((error as ApiError).status)

/** For `sending`, where nobody else tells of these: what was pressed is gone, or it isn't the platform that was asked. */
export const saidHere = <Text extends string | Markup>(text: (error: ApiError) => Text) =>
  Object.fromEntries(getExpectedExceptionStatusCodes().map((status) => [status, text]))
