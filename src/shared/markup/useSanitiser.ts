import { shallowRef } from 'vue'
import type { Markup } from '@/core/texts/markup'

const sanitise = shallowRef<(html: string | Markup) => string>()
let loading: Promise<void> | undefined

/** The sanitiser, once it has arrived. */
export function useSanitiser() {
  loading ??= import('./sanitise').then(
    (module) => { sanitise.value = module.sanitise },
    () => { loading = undefined },
  )
  return sanitise
}
