/**
 * The dash is required before the last four digits, so "123456789" is refused.
 */
export const validateZipcode = (text: string): boolean => /^\d{5}(-\d{4})?$/.test(text)
