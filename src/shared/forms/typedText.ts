import { ref, watch } from 'vue'
import type { Ref } from 'vue'

/** The text without blanks around it. Tabs stay, as a pasted table may begin or end with an empty cell. */
export const trimmed = (text: string) => text.trim() && text.replace(/^[^\S\t]+|[^\S\t]+$/g, '')

/** The text as typed. The model has it trimmed, without the blank that phones add after a word. */
export function typedText(model: Ref<string | null | undefined>) {
  const typed = ref(model.value ?? '')
  watch(model, (text) => { if ((text ?? '').trim() !== typed.value.trim()) typed.value = text ?? '' })
  return typed
}
