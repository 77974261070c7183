import { ref, watch } from 'vue'
import type { Ref } from 'vue'

/**
 * The text without empty lines above it and blanks behind it. A pasted table may begin or end with an empty cell, so blanks
 * before its first word and all tabs stay.
 */
export const trimmed = (text: string) => text.trim() && text.replace(/^\s*\n|[^\S\t]+$/g, '')

/** The text as typed. The model has it trimmed, without the blank that phones add after a word. */
export function typedText(model: Ref<string | null | undefined>) {
  const typed = ref(model.value ?? '')
  watch(model, (text) => { if ((text ?? '').trim() !== typed.value.trim()) typed.value = text ?? '' })
  return typed
}
