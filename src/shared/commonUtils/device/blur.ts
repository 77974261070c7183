/** Leaves the field; disabling it for a moment also closes the keyboard of a phone. */
export function blur({ target }: Event) {
  const field = target as HTMLInputElement
  field.blur()
  field.disabled = true
  field.disabled = false
}
