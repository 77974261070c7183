import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { getProviderPracticePhoneNumber } from '../commonUtils/text/getProviderPracticePhoneNumber'
import { updatePhoneNumberFormat } from '../commonUtils/text/updatePhoneNumberFormat'
import type { Booking, BookingPlace } from './bookAppointmentCtrl'

const phoneOf = ({ phone, practicePhone }: BookingPlace = {}) => phone || practicePhone

/** The number to call instead of booking here. Only Velmont has one for all its practices. */
export const practicePhone = (place?: BookingPlace, places: BookingPlace[] = [], providerPhone?: string): string | undefined =>
  getProviderPracticePhoneNumber({
    providerPhone: phoneOf(place) || providerPhone, practiceLocations: places.map((one) => ({ practicePhone: phoneOf(one) })),
    fallbackPhoneNumber: isVelmont() ? OV_CONSTANTS.GENERAL_VELMONT_PHONE : undefined,
  }) ?? undefined

/** The number as it shows. One that only another office has comes with that office's name and address. */
export function shownPracticePhone(phone: string, { place, places = [], provider }: Pick<Booking, 'place' | 'places' | 'provider'>): string {
  const isOwn = [place?.phone, place?.practicePhone, provider.phone].includes(phone)
  const [office, ...others] = isOwn ? [] : places.filter((one) => phoneOf(one) === phone)
  const whose = others.length ? '' : [office?.name, ...office?.lines ?? []].filter(Boolean).join(', ')
  return `${updatePhoneNumberFormat(phone)}${whose && ` (${whose})`}`
}
