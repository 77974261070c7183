/*
 * Prepares the dialog that lists a provider's practices with a phone number for booking. Calling
 * and showing the way are both tracked with the properties that came with the dialog's inputs.
 */
import type { Services } from '@/core/orvia'
import type { CallToBook } from '@/shared/doctor_card/callToBook'
import type { CardLocation } from '@/shared/doctor_card/providerCardDetails'

/**
 * A number meant for scheduling wins over the general ones. Empty text is passed over like a
 * missing number.
 */
const numberOf = ({ phone, practice_phone, scheduling_phone_numbers }: CardLocation) =>
  scheduling_phone_numbers?.[0] || phone || practice_phone

export function callToBookModalCtrl(
  { commonUtils, mixPanelService }: Services,
  { practiceLocations, providerName, providerImage, locationText, mixpanelData: { properties } }: CallToBook,
) {
  // An empty list adds nothing in flatMap, so practices without a number drop out and each one
  // left can be called.
  const practices = practiceLocations.flatMap((practice) => {
    const phoneNumber = numberOf(practice)
    return phoneNumber ? { ...practice, phoneNumber } : []
  })
  return {
    practices, providerName, providerImage, locationText,
    call(phoneNumber: string) {
      mixPanelService.trackEvent('Call to book an appointment - Clicked Call to book', { ...properties, phoneNumber })
      // The tel: address hands the number to the device's calling app. The event is tracked before
      // that.
      location.href = `tel:${phoneNumber}`
    },
    showWay({ latitude, longitude }: CardLocation) {
      mixPanelService.trackEvent('Call to book an appointment - Clicked Address', properties)
      void commonUtils.openMapsModal(latitude!, longitude!)
    },
  }
}
export type callToBookModalCtrl = ReturnType<typeof callToBookModalCtrl>
