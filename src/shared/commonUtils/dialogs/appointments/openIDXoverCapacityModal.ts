/*
 * Fills the shared info modal with a fixed notice and a single button; the caller gets nothing
 * back to wait for or close.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { translate } from '@/core/texts/texts'
import { genericInfoModal } from '../general/genericInfoModal'

/**
 * Start of both event names, completed with "X" or "Got it". It isn't translated and differs from
 * the heading on the screen.
 */
const EVENT = "We can't process your request right now - Clicked "

/** Says that the scheduling system is overloaded. */
export function openIDXoverCapacityModal(): void {
  genericInfoModal({
    heading: translate('Oh no!'),
    paragraphs: [translate('We are experiencing an unusually high volume of requests. Please try again later.')],
    image: OV_CONSTANTS.images.smallAlertIcon,
    removeImgBg: true,
    hideClose: true,
    crossMixpanelEvent: `${EVENT}X`,
    buttons: [{
      id: 'acceptAction', class: 'orvia-btns__primary mb-10', text: translate('Got it'),
      mixPanelEvent: `${EVENT}Got it`,
    }],
  })
}
