/*
 * Confirms that a provider or facility was added, with a single button and no cross to close the
 * dialog.
 */
import { translate } from '@/core/texts/texts'
import { getDoctorTerm } from '../../member/getDoctorTerm'
import { genericInfoModal } from '../general/genericInfoModal'

/** Opens after a provider or facility was added by hand. `afterClose` runs however the dialog ends. */
export function openFacilityCreateSuccessModal(name: string, typeLabel: string, afterClose?: () => void): void {
  // The button has no handler of its own, so going to the profile is left to `afterClose`.
  // `typeLabel` goes into the sentence as it is, so callers translate it.
  genericInfoModal({
    heading: translate('What happens next?'),
    hideClose: true,
    paragraphs: [translate('We have added [[NameOffacility]] to your account under My [[doctorTerm]]. We are ensuring '
      + 'that all the information for this [[TypeOffacility]] is available under their profile.',
    { NameOffacility: name, doctorTerm: getDoctorTerm(), TypeOffacility: typeLabel })],
    buttons: [{ id: 'view-profile', class: 'orvia-btns__primary', text: translate('View Profile') }],
    finallyCallback: afterClose,
  })
}
