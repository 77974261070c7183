import { onMounted, onScopeDispose } from 'vue'
import type { InputMask } from 'imask'

/** Guides typing by a mask such as "99/99/9999", where 9 stands for a digit. `typed` gets every accepted text. */
export function useMask(mask: string, element: () => HTMLInputElement | null, typed: (text: string) => void) {
  let control: InputMask | undefined
  let gone = false

  onMounted(async () => {
    const { default: IMask } = await import('imask')
    const input = element()
    if (!input || gone) return
    control = IMask(input, { mask, definitions: { 9: /\d/ } })
    control.on('accept', (event) => { if (event) typed(control!.value) })
  })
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
