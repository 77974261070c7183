/*
 * Opens a modal that points the member to the phone instead of online booking. The reason picks
 * the heading and the variant picks the body text, while the presence of a phone number decides
 * the wording and whether the modal can dial. The template receives all this as resolved values,
 * along with a function that reports clicks.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { markup, translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'

interface CalledProvider { name?: string, profileImage?: string, npi?: string, speciality?: string }
export interface CallToSchedule {
  modalContent: { profileImage?: string, heading: string, subHeading: Markup }
  /** Dials the number. Missing if none is known. */
  confirm?(): void
  /**
   * The label is appended to the event's name, after the heading.
   */
  track(label: string): void
}

/**
 * The keys are the reasons a caller may pass. The English text is also part of the event names, so
 * rewording a heading renames its events.
 */
const HEADINGS = {
  autoAccident: 'Please call the office to book your auto accident appointment.',
  workerCompensation: "Please call us to schedule your Worker's Comp appointment",
  modalityPhoneCall: 'Please call the office to book your appointment',
}
/**
 * The names in double brackets must match the keys given to translateMarkup below.
 */
const TEXTS = {
  physician: 'We’re sorry, but unfortunately you can’t schedule this type of appointment online. '
    + 'Please call [[providerName]] office at [[phoneNumber]] to schedule.',
  practice: 'We’re sorry, but unfortunately you can’t book this appointment online at this time. '
    + 'Please call [[phoneNumber]] to schedule.',
}
/**
 * Used when the number is missing or empty. It needs the same keys as TEXTS, because the variant
 * indexes either table.
 */
const TEXTS_WITHOUT_NUMBER = {
  physician: 'We’re sorry, but unfortunately you can’t schedule this type of appointment online. '
    + 'Please call [[providerName]] office to schedule.',
  practice: 'We’re sorry, but unfortunately you can’t book this appointment online at this time. '
    + 'Please call the practice to schedule.',
}

/** Says that the appointment can't be booked online, and who to call. */
export function openCallToScheduleModal(
  provider: CalledProvider, reason: keyof typeof HEADINGS, variant: keyof typeof TEXTS, phoneNumber?: string,
  mixPanelPrefix = '', formatPhone: (phoneNumber: string) => string = String,
) {
  const { mixPanelService, modalService } = Orvia.services
  const { name = '', profileImage, npi, speciality } = provider
  // Without a number this reads "tel: undefined", but then neither the link nor confirm uses it.
  const address = `tel: ${phoneNumber}`
  // The name is trimmed before the possessive ending is added, so no space lands in front of the
  // apostrophe. formatPhone affects only the number shown; the link keeps it as passed.
  const subHeading = translateMarkup((phoneNumber ? TEXTS : TEXTS_WITHOUT_NUMBER)[variant], {
    providerName: translate("[[name]]'s", { name: name.trim() }),
    phoneNumber: phoneNumber && markup`<a class="telephone-link" id="update-phone-number" href="${address}">${formatPhone(phoneNumber)}</a>`,
  })
  return modalService.open({
    templateUrl: OV_CONSTANTS.templateUrls.callToScheduleAppointmentModal,
    resolve: {
      modalContent: { profileImage, heading: translate(HEADINGS[reason]), subHeading },
      confirm: phoneNumber ? () => { location.href = address } : undefined,
      // Takes the heading untranslated, so an event has the same name in every language.
      track: (label) => mixPanelService.trackEvent(`${mixPanelPrefix}${HEADINGS[reason]} - ${label}`,
        { provider_npi: npi, provider_speciality: speciality, phoneNumber }),
    },
  })
}
