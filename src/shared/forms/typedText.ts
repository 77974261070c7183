import { ref, watch } from 'vue'
import type { Ref } from 'vue'

/**
 * The text without blanks around it. Of several lines, which may be a pasted table, those before the first word and all tabs stay,
 * as they stand for empty cells.
 */
export const trimmed = (text: string) => text.trim().includes('\n') ? text.replace(/^\s*\n|[^\S\t]+$/g, '') : text.trim()

/** The text as typed. The model has it trimmed, without the blank that phones add after a word. */
export function typedText(model: Ref<string | null | undefined>) {
  const typed = ref(model.value ?? '')
  watch(model, (text) => { if ((text ?? '').trim() !== typed.value.trim()) typed.value = text ?? '' })
  return typed
}
