import { ref, watch } from 'vue'
import type { Ref } from 'vue'

/** What a search goes by. Phones write ’ where the platform has ' in names and titles. */
export const searchedText = (typed: string) => typed.trim().replaceAll('’', '\'')

/** A text as it stands in its field. The model goes without the blank that phones put behind a word. */
export function typedText(model: Ref<string | null | undefined>) {
  const typed = ref(model.value ?? '')
  watch(model, (text) => { if (searchedText(text ?? '') !== searchedText(typed.value)) typed.value = text ?? '' })
  return typed
}
