import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { getProviderPracticePhoneNumber } from '../commonUtils/text/getProviderPracticePhoneNumber'
import type { BookingPlace } from './bookAppointmentCtrl'

const phoneOf = ({ phone, practicePhone }: BookingPlace = {}) => phone || practicePhone

/** The number to call instead of booking here. Only Velmont has one for all its practices. */
export const practicePhone = (place?: BookingPlace, places: BookingPlace[] = [], providerPhone?: string): string | undefined =>
  getProviderPracticePhoneNumber({
    providerPhone: phoneOf(place) || providerPhone, practiceLocations: places.map((one) => ({ practicePhone: phoneOf(one) })),
    fallbackPhoneNumber: isVelmont() ? OV_CONSTANTS.GENERAL_VELMONT_PHONE : undefined,
  }) ?? undefined
