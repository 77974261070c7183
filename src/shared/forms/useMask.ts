import { onMounted, onScopeDispose } from 'vue'
import type { InputMask } from 'imask'

/** "5/14/1950", "5-14-1950" and "5.14.1950" all mean "05/14/1950". */
const withZeros = (text: string) => text.replace(/[-.]/g, '/').replace(/\b\d(?=\/)/g, '0$&')

/** Guides typing by a mask such as "99/99/9999", where 9 stands for a digit. `typed` gets every accepted text. */
export function useMask(mask: string, element: () => HTMLInputElement | null, typed: (text: string) => void) {
  let control: InputMask | undefined
  let gone = false

  onMounted(async () => {
    let isTyped = false
    element()?.addEventListener('input', () => { isTyped = true }, { once: true })
    const { default: IMask } = await import('imask')
    const input = element()
    if (!input || gone) return
    const isDate = mask.includes('/')
    if (isTyped && isDate) input.value = withZeros(input.value)
    control = IMask(input, { mask, definitions: { 9: /\d/ } })
    control.on('accept', () => typed(control!.value))
    // The mask notes the selection only on key presses. After cutting by menu, for example, it would delete all text that follows.
    input.addEventListener('beforeinput', () => { if (input.value === control!.displayValue) control!._saveSelection() })
    if (isDate) input.addEventListener('beforeinput', putZeros)
    // On a slow connection, members may have typed before the mask was there.
    if (isTyped) typed(control.value)
  })
  /** Turns a typed "5/" into "05/". Otherwise the mask would wait for a second digit. */
  function putZeros(event: InputEvent) {
    const input = event.target as HTMLInputElement
    if (!event.data || !/[-./]/.test(event.data)) return
    const text = input.value.slice(0, input.selectionStart!) + event.data + input.value.slice(input.selectionEnd!)
    if (withZeros(text).length === text.length) return
    event.preventDefault()
    control!.value = withZeros(text)
    control!.updateControl()
  }
  onScopeDispose(() => {
    gone = true
    control?.destroy()
  })

  return {
    isActive: () => !!control,
    /** To be called when the text of the element was set from outside. */
    update: () => control?.updateValue(),
  }
}
