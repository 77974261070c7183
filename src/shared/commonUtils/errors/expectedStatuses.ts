import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { Markup } from '@/core/texts/markup'

/** Statuses that screens leave to the overload and connection dialogs. */
export const getExpectedExceptionStatusCodes = (): number[] =>
  Orvia.rootScope.expected_exception_status_codes ?? [502, 503, 504, -1, 0]
/** Whether the platform was overloaded or out of reach, so that another try may help. */
export const isExpected = (error: unknown) => getExpectedExceptionStatusCodes().includes((error as ApiError).status)

/** `outcomes` of a `sending` whose screen has to report overload and connection failures itself. */
export const saidHere = <Text extends string | Markup>(text: (error: ApiError) => Text) =>
  Object.fromEntries(getExpectedExceptionStatusCodes().map((status) => [status, text]))
