import { Orvia } from '../../orvia'
import type { NativeShell } from '../bridge'

const { classList } = document.body
const markOpen = () => classList.add('keyboard-open')

/** Keeps the focused field visible while the keyboard is open. */
export function watchKeyboard(shell: NativeShell) {
  const { keyboard } = shell
  const fullHeight = window.innerHeight

  window.addEventListener('resize', () => {
    if (document.activeElement?.matches('input, select')) markOpen()
  })
  shell.on('keyboardWillShow', markOpen)
  shell.on('keyboardDidHide', () => {
    // Wait, as moving to the next field hides the keyboard only for a moment.
    setTimeout(() => { if (!keyboard.isVisible) classList.remove('keyboard-open') }, 300)
  })

  if (!Orvia.rootScope.isApplePlatform) return
  keyboard.disableScroll(false)
  keyboard.hideFormAccessoryBar(false)
  shell.on('keyboardDidShow', (keyboardHeight) => {
    const field = document.activeElement
    if (!field) return
    const { top, bottom } = field.getBoundingClientRect()
    if (top < 0 || bottom + keyboardHeight > fullHeight) field.scrollIntoView({ block: 'center' })
  })
}
