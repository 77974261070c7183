/** Ten digits as "213-373-4253". */
export const formatPhoneNumberWithDashes = (digits: string): string =>
  `${digits.slice(0, 3)}-${digits.slice(3, 6)}-${digits.slice(6)}`
