import { onBeforeUnmount, onMounted, watch } from 'vue'
import { focusPage } from '@/core/focusPage'
import { focusedControl } from '@/core/keepFocus'

const STOPS = 'a[href], button, input, select, textarea, summary, iframe, audio[controls], video[controls], [tabindex]'
/** Messages that float above everything stay usable while a dialog is open. */
const FLOATING = '.custom-toast-container, .toast, .snackbar'

type Place = () => HTMLElement | null

/** Keeps the focus in the dialog while it is on top, and gives it back to what opened it. */
export function useFocusTrap(veil: Place, dialog: Place, isOnTop: () => boolean) {
  const opener = focusedControl()

  // Lists and widgets in the body may take the focus, as they belong to the dialog; the page below may not.
  function keepFocus(event: FocusEvent) {
    const target = event.target as Element
    if (!isOnTop() || veil()!.contains(target) || !target.closest('#app') || target.closest(FLOATING)) return
    const inside = dialog() ?? veil()!
    inside.focus()
  }

  onMounted(() => {
    document.addEventListener('focusin', keepFocus)
    // Until the dialog's files are there the veil holds the focus, so that a second press opens no second dialog.
    veil()!.focus()
  })
  watch(dialog, (shown) => { if (shown && !shown.contains(document.activeElement)) shown.focus({ preventScroll: true }) }, { flush: 'post' })
  onBeforeUnmount(() => {
    document.removeEventListener('focusin', keepFocus)
    // Focus the page if the opener is gone or disabled, or is `main` itself:
    // then the dialog opened before the page's heading had the focus.
    if (opener?.isConnected && !opener.matches('main, :disabled')) opener.focus({ preventScroll: true })
    else focusPage()
  })

  /** At either end of the dialog, Tab goes on at the other. */
  function focusEnd(end: 0 | -1) {
    const stops = [...dialog()!.querySelectorAll<HTMLElement>(STOPS)]
      .filter((one) => one.tabIndex >= 0 && !one.matches(':disabled') && one.getClientRects().length > 0)
    const target = stops.at(end) ?? dialog()!
    target.focus()
  }
  return { focusFirst: () => focusEnd(0), focusLast: () => focusEnd(-1) }
}
