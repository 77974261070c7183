/**
 * Looks the code up in lower case, so "F" works like "f"; a missing code gives undefined.
 */
export const getSexAtBirth = (code?: string | null): 'Female' | 'Male' | undefined =>
  ({ f: 'Female', m: 'Male' } as const)[code?.toLowerCase() as 'f' | 'm']
