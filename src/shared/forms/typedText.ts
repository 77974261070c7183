import { ref, watch } from 'vue'
import type { Ref } from 'vue'

/** A text as it stands in its field. The model goes without the blank that phones put behind a word. */
export function typedText(model: Ref<string | null | undefined>) {
  const typed = ref(model.value ?? '')
  watch(model, (text) => { if ((text ?? '') !== typed.value.trim()) typed.value = text ?? '' })
  return typed
}
