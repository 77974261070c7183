import { OV_CONSTANTS } from '@/core/constants/first'
import type { ModalOptions } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Markup } from '@/core/texts/markup'
import { onOutcome } from '../queue/onOutcome'

export interface InfoModalButton {
  id?: string
  /** "orvia-btns__primary" or "orvia-btns__secondary". */
  class?: string
  text: string
  onClick?: () => unknown
  /** Analytics event of a click. `mixPanelEvent` is one, too, and may have properties. */
  mixpanel?: string
  mixPanelEvent?: string
  mixPanelEventProperties?: Record<string, unknown>
  shouldNotCloseModal?: boolean
  isBusy?: boolean
}

/** What the information dialog shows. Controllers of dialogs that use its template return these fields. */
export interface InfoModalContent {
  title?: string
  heading?: string
  headingClasses?: string
  /** Texts with links or bold parts come from `translateMarkup`. */
  paragraphs?: (string | Markup)[]
  paragraphTextAlign?: string
  list?: { classes?: string, content?: { classes?: string, text: string | Markup }[] }
  /** Address of a picture: a value of `OV_CONSTANTS.images`. */
  image?: string
  removeImgBg?: boolean
  /** Icon class, such as "icon-wait", where there is no picture. */
  icon?: string
  buttons?: InfoModalButton[]
  hideClose?: boolean
  crossMixpanelEvent?: string
  /** Runs for links with a `data-action` in the paragraphs, after `genericInfoModal` has closed. */
  onLink?: (action: string) => void
  /** Runs after a button's own `onClick`. */
  actionButton?: (index: number) => void
}

interface InfoModalOptions extends Omit<InfoModalContent, 'title' | 'actionButton'> {
  /** A click outside the dialog doesn't close it. */
  backdrop?: 'static'
  closeCallback?: (result: unknown) => void
  dismissCallback?: (reason: unknown) => void
  finallyCallback?: () => void
}

/** The information dialog with the caller's own texts and buttons. */
export function genericInfoModal(options: InfoModalOptions): void {
  const { backdrop, closeCallback, dismissCallback, finallyCallback, ...content } = options

  const actionButton = (index: number) => {
    const { mixPanelEvent, mixPanelEventProperties, shouldNotCloseModal } = content.buttons![index]!
    if (mixPanelEvent) Orvia.services.mixPanelService.trackEvent(mixPanelEvent, mixPanelEventProperties)
    if (!shouldNotCloseModal) modal.close()
  }

  const onLink = (action: string) => {
    modal.close()
    content.onLink?.(action)
  }

  const modal = openInfoModal({ ...content, actionButton, onLink }, backdrop)
  onOutcome(modal, { closed: closeCallback, dismissed: dismissCallback, ended: finallyCallback })
}

/** Opens the information dialog. Its buttons don't close it: their `onClick` has to. */
export function openInfoModal<Result = void>(
  content: InfoModalContent, backdrop: boolean | 'static' = true, size?: ModalOptions['size'],
) {
  return Orvia.services.modalService.open<Result>({
    templateUrl: OV_CONSTANTS.templateUrls.genericInfoModal, backdrop, size, resolve: { ...content },
  })
}
