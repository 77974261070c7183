/*
 * Shows the info dialogs for trouble with the portal: a link to renew, a missing link, a refused
 * identity and an unexpected failure. Each opener first waits for the names or settings its words
 * and buttons depend on, then hands everything to `openInfoModal`. The buttons that connect share
 * one helper, which starts the trip and turns a failed start into the unexpected-error dialog. The
 * refused-identity dialog is also kept in a module variable, so that the next return from the
 * portal can close it.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { openInfoModal } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import type { InfoModalButton } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import { startConnection } from './connect'
import { createMyChartMixPanelEvent } from './myChartEvent'
import { portalNames } from './portalNames'

const { images, MYCHART_MIXPANEL_TEXT, MYCHART_SUB_MIXPANEL } = OV_CONSTANTS
const PRIMARY = 'orvia-btns__primary'
const SECONDARY = 'orvia-btns__secondary'

/**
 * Isn't awaited by the buttons, so it has to deal with a rejection itself, such as the one
 * `startConnection` throws for a missing or unsafe address. It passes no way back: a member who
 * closes the portal on the phone stays on the current page.
 */
function connect(request?: string) {
  startConnection(request).catch((error: unknown) => {
    Orvia.services.commonUtils.captureException(error)
    void openMyChartUnexpectedErrorModal()
  })
}

/** The button "Get Support", if there is a chat. After the return from the portal that setting may still be loading, so wait for it. */
async function support(onClick = () => Orvia.services.loginFactory.liveChat()): Promise<InfoModalButton[]> {
  // A failed request is ignored, so the dialog still opens.
  await Orvia.services.dynamicSettingsService.clientConfigurations().catch(() => {})
  // Read this flag only after the wait above. An unset flag counts as "chat available", so reading
  // it too early could offer a chat that the client has turned off.
  return Orvia.rootScope.liveChatDisabled ? [] : [{ text: translate('Get Support'), class: SECONDARY, onClick }]
}

export async function openMyChartDisconnectModal(request?: string) {
  const [names] = await Promise.all([portalNames(), Orvia.services.dynamicSettingsService.memberDynamicSettings()])
  const later = translate('Not Right Now')
  const modal = openInfoModal({
    image: images.alerts,
    heading: translate('Re-authentication required'),
    paragraphs: [translate(
      'We’ve added new features to the application, and this will require you to re-authenticate your [[myChartOrgNameLong]] account. Please log into [[myChartOrgNameShort]] using the link below.',
      names)],
    buttons: [
      {
        text: translate('Connect to [[myChartOrgNameShort]]', names), class: PRIMARY, onClick: () => {
          // Reported before the trip starts, because the event's name depends on the screen that
          // is current at this moment.
          void createMyChartMixPanelEvent('Connect to MyChart')
          connect(request)
          // Closes at once, without waiting for the trip. If that fails, `connect` opens a dialog
          // of its own.
          modal.close()
        },
      },
      { text: later, class: SECONDARY, onClick: () => { void createMyChartMixPanelEvent(`Clicked ${later}`); modal.dismiss() } },
    ],
  }, true, 'SIZE_400')
  // The "Not Right Now" button dismisses without a reason and has reported itself already, so it
  // isn't counted here a second time. The handler also keeps a dismissal from becoming an
  // unhandled rejection.
  modal.result.catch((reason) => { if (reason === 'cancel') void createMyChartMixPanelEvent('Clicked x') })
}

export async function openMyChartNotConnectedErrorModal(request?: string) {
  const chat = await support()
  const modal: ModalInstance = openInfoModal({
    image: images.alerts,
    heading: translate('Not connected to MyChart'),
    paragraphs: [translate('You have not connected to MyChart yet. To pull your records into your app, please try again.')],
    buttons: [
      { text: translate('Connect to MyChart'), class: PRIMARY, onClick: () => { connect(request); modal.close() } },
      ...chat,
    ],
  }, true, 'SIZE_400')
}

/**
 * The refused-identity dialog opened last. Until there has been one, closing it does nothing.
 */
let refusal: ModalInstance | undefined
/** Closes the dialog, which on the phone stays open behind the portal's page until the member returns. */
export const closeDemographicErrorModal = () => refusal?.dismiss()

/**
 * Reports its events under a fixed prefix, so they are sent from whichever screen the member lands
 * on, unlike those of `createMyChartMixPanelEvent`.
 */
export async function openMyChartDemographicErrorModal(request?: string) {
  const track = (action: string) => Orvia.services.mixPanelService.trackEvent(
    `${MYCHART_MIXPANEL_TEXT} - ${MYCHART_SUB_MIXPANEL.DEMOGRAPHIC_ERROR} - ${action}`)
  const [names, chat] = await Promise.all([
    portalNames(), support(() => { track('Clicked Get Support'); Orvia.services.loginFactory.liveChat() }),
  ])
  // Kept for `closeDemographicErrorModal`: after two refusals in a row one dialog is open, not
  // two.
  refusal = openInfoModal({
    image: images.alerts,
    heading: translate('Your account couldn’t be verified'),
    paragraphs: [
      translate('We’re sorry, but some information from your [[myChartOrgNameShort]] account (name, gender, or date of birth) didn’t match our records and we couldn’t verify your account.', names),
      translate('You can try logging in again, and look for anything that might not match (like if you used a nickname for one but not the other).'),
      translate('Our support team is also here to help look into the issue with you. Simply start a chat, send an email, or schedule a call.'),
    ],
    crossMixpanelEvent: `${MYCHART_MIXPANEL_TEXT} - ${MYCHART_SUB_MIXPANEL.DEMOGRAPHIC_ERROR} - Clicked x`,
    buttons: [
      {
        text: translate('Connect to [[myChartOrgNameShort]]', names), class: PRIMARY,
        onClick: () => { track('Clicked Connect to MyChart'); connect(request) },
      },
      ...chat,
    ],
  })
}

/**
 * `withSupport` chooses text and button together: with it the member is led to the support page,
 * without it the text names the portal and the button just closes the dialog.
 */
export async function openMyChartUnexpectedErrorModal(withSupport = false) {
  const names = await portalNames()
  // May mention `modal` ahead of its declaration, since it runs on a click, when the dialog
  // exists.
  const toSupport = () => {
    void openPage('support')
    modal.dismiss()
  }
  const modal: ModalInstance = openInfoModal({
    image: images.alerts,
    heading: translate('An unexpected error occurred'),
    paragraphs: [withSupport
      ? translate('Oops! It looks like something went wrong. Please try again and contact support if the problem continues.')
      : translate('An unexpected error occurred while trying to connect to [[myChartOrgNameShort]]. We\'re currently looking into it. Please try again later.', names)],
    buttons: [withSupport
      ? { text: translate('Contact Support'), class: PRIMARY, onClick: toSupport }
      : { text: translate('Okay'), class: PRIMARY, onClick: () => modal.dismiss() }],
  }, true, 'SIZE_400')
}
