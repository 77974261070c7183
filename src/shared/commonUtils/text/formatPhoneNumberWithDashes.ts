import { formatPhoneNumber } from './formatPhoneNumber'

/** Ten digits as "213-373-4253"; anything else as it is. */
export const formatPhoneNumberWithDashes = (phone: string): string => formatPhoneNumber(phone, false) ?? phone
