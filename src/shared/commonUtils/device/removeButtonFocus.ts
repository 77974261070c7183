/**
 * Takes the focus from a button but leaves a focused text field alone.
 */
export function removeButtonFocus() {
  if (document.activeElement instanceof HTMLButtonElement) document.activeElement.blur()
}
