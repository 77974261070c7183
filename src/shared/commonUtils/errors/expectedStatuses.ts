import { Orvia } from '@/core/orvia'

/** Statuses that screens leave to the overload and connection dialogs. */
export const getExpectedExceptionStatusCodes = (): number[] =>
  Orvia.rootScope.expected_exception_status_codes ?? [502, 503, 504, -1, 0]
