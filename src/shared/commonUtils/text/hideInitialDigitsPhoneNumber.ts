/**
 * Shows the last four characters alone; a missing or empty phone gives an empty text.
 */
export const hideInitialDigitsPhoneNumber = (phone?: string | null): string =>
  phone ? `(xxx) xxx-${phone.slice(-4)}` : ''
