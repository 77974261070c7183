import { onBeforeUnmount, onMounted } from 'vue'
import type { Ref } from 'vue'

const TURNS_AWAY = ['pointerdown', 'focusin'] as const

/** Closes what a field has opened, on Escape or when a click or the focus goes elsewhere. */
export function useDropDown(root: () => HTMLElement | null, isOpen: Ref<boolean | undefined>) {
  const closeOutside = ({ target }: Event) => { if (!root()?.contains(target as Node)) isOpen.value = false }
  onMounted(() => { for (const turn of TURNS_AWAY) document.addEventListener(turn, closeOutside) })
  onBeforeUnmount(() => { for (const turn of TURNS_AWAY) document.removeEventListener(turn, closeOutside) })

  return {
    /** Closes what the field has opened, but not a dialog around the field. */
    closeOnEscape(event: Event) {
      if (!isOpen.value) return
      event.stopPropagation()
      root()!.querySelector('input')!.focus()
      isOpen.value = false
    },
  }
}
