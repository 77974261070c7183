import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { AppointmentRecord } from '@/shared/records/appointmentRecords'

const { images, templateUrls } = OV_CONSTANTS

/** The visit as the practice has booked it. */
export type BookedVisit = Pick<AppointmentRecord, 'id'> & Partial<Pick<AppointmentRecord, 'slot' | 'visit_reason_text'>>

export const openSuccess = (appointment: AppointmentRecord, mixPanelParentEvent = '') => Orvia.services.modalService.open({
  templateUrl: templateUrls.appointmentSuccessModal, controller: 'AppointmentSuccessModalCtrl',
  resolve: { appointment, mixPanelParentEvent },
})

const SPEED_UP = 'Speed up your check-in'
const ADD_INSURANCE = 'Speed up your check-in by providing insurance information'

/** Confirms a visit to urgent care, and asks for missing details that speed up the check-in. */
export async function openReserved(appointment: AppointmentRecord) {
  const { appointmentsService, appStorage, commonUtils } = Orvia.services
  const known = appStorage.get('is_guest_session', false) ? undefined
    // For somebody else's visit the platform may send the member's own answers, so don't request them.
    : appointment.appointment_for_self === false ? {}
    : await appointmentsService.getRegistrationData(appointment.id).then(({ registration_data }) => registration_data ?? {}, () => undefined)
  const isUnknown = !!known && !Object.keys(known).length
  // Members without the right to the wallet can't add photos of insurance cards, so don't ask them.
  if (!isUnknown && (!known || known.documents?.length || !mayChange('digitalWallet'))) return openSuccess(appointment)

  if (isUnknown) {
    commonUtils.updateMixpanelText('Appointments', 'Appointments - Appointment booked!')
    return commonUtils.genericInfoModal({
      image: images.thumbsUp, removeImgBg: true, heading: translate('Appointment booked! Speed up your check-in'),
      paragraphs: [translate('Speed up check-in by completing your pre-visit information. You’ll only have to do this once and it just takes a few minutes.')],
      crossMixpanelEvent: `${SPEED_UP} - Clicked X`, buttons: [{
        id: 'complete-info-button', text: translate('Complete info'), mixPanelEvent: `${SPEED_UP} - Clicked Complete info`,
        onClick: () => appointmentsService.openPreVisitForm({
          appointment, isUpdate: false, mixPanelParentEvent: 'Complete Registration for your appointment - ',
        }),
      }],
    })
  }
  commonUtils.updateMixpanelText('Appointments', 'Appointments')
  commonUtils.genericInfoModal({
    image: images.digitalWalletExplainer, removeImgBg: true,
    heading: translate('Speed up your check-in by providing insurance information'),
    paragraphs: [translate('Add a photo of your health insurance card to your pre-visit form to speed up check-in for your appointment.')],
    crossMixpanelEvent: `${ADD_INSURANCE} - Clicked X`, buttons: [{
      id: 'add-insurance-info', text: translate('Add insurance information'),
      mixPanelEvent: `${ADD_INSURANCE} - Clicked Add insurance information`, onClick: () => leaveFor('id_cards'),
    }],
  })
}
