import { ref, watch } from 'vue'
import type { Ref } from 'vue'

/** The text as typed. The model has it trimmed, without the blank that phones add after a word. */
export function typedText(model: Ref<string | null | undefined>) {
  const typed = ref(model.value ?? '')
  watch(model, (text) => { if ((text ?? '') !== typed.value.trim()) typed.value = text ?? '' })
  return typed
}
