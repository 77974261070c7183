/*
 * Offers the member a dialog with two answers. Each answer tracks its event, closes the dialog and
 * starts the next step: the authorization for yes, the refusal survey for no. Without the
 * `doctors.all` permission nothing opens and the caller gets `undefined`. While the dialog is
 * open, a flag on the root scope turns completed challenges into toasts.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import { translate } from '@/core/texts/texts'
import { openInfoModal } from '../general/genericInfoModal'
import { isMedicalConnectionRefusalSurvey } from './isMedicalConnectionRefusalSurvey'
import { openGetMedicalRecordAuthorization } from './openGetMedicalRecordAuthorization'

/**
 * The trailing space matters, because `leave` appends the answer: "... - Clicked No, Not Right
 * Now".
 */
const EVENT = 'Providers - Add a doctor - First, You Must Complete an Authorization Form - Clicked '

/** Invites the member to authorise a release of their records, if they have the right to. */
export function openMedicalRecordModal(
  providerId: number, isFacility = false, backState?: string, backParams?: RouteParams,
): ModalInstance | undefined {
  const { rootScope, services } = Orvia
  if (!rootScope.kinfoldSectionPermissions?.doctors.all) return

  // Builds a click handler. It may use `modal` before its declaration because it runs only on a
  // click, when `openInfoModal` has returned. Answers are passed untranslated, so event names are
  // the same in every language.
  const leave = (answer: string, goOn: () => unknown) => () => {
    services.mixPanelService.trackEvent(EVENT + answer, { providerId, isFacility })
    modal.close()
    void goOn()
  }
  const modal: ModalInstance = openInfoModal({
    title: translate('Medical Record Connection'),
    image: OV_CONSTANTS.images.authorize_release,
    heading: translate('Your medical records belong to you.'),
    paragraphs: [
      translate('Having secure access to your own health information is so important for managing your health. '
        + 'We firmly believe in your right to your data, and comply with all HIPAA regulations to keep it safe '
        + 'and protected.'),
      translate("To import your medical records into the app, you'll need to complete an authorization form."
        + 'Ready to continue?'),
    ],
    hideClose: true,
    buttons: [
      {
        id: 'accept-action', class: 'orvia-btns__primary mb-10', text: translate("Yes, Let's Continue"),
        onClick: leave("Yes, Let's Continue", () => openGetMedicalRecordAuthorization(providerId, isFacility, false)),
      },
      {
        id: 'decline-action', class: 'orvia-btns__secondary', text: translate('No, Not Right Now'),
        onClick: leave('No, Not Right Now',
          () => isMedicalConnectionRefusalSurvey(providerId, isFacility, backState, backParams)),
      },
    ],
  })

  rootScope.openToasterOnChallengeComplete = true
  const ended = () => { rootScope.openToasterOnChallengeComplete = false }
  // A dismissal rejects `result`, so `ended` is passed twice. With the first alone, a dismissal
  // would leave the flag set and the rejection unhandled.
  modal.result.then(ended, ended)
  return modal
}

declare module '@/core/orvia' {
  interface RootScope {
    /** Completed challenges show as toasts instead of a dialog. */
    openToasterOnChallengeComplete?: boolean
  }
}
