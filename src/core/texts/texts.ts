import i18next from 'i18next'
import { ref } from 'vue'

export type TextValues = Record<string, unknown>

const texts = i18next.createInstance()
// Templates that show a text draw it again when this changes.
const shown = ref('en')

const load = import.meta.glob<{ default: Record<string, string> }>('./*.json')

/** "es-velmont" reads its own few texts first, then those of "es". An English text is its own key. */
async function loadLanguage(code: string) {
  for (const one of new Set([code, code.split('-')[0]!])) {
    if (texts.hasResourceBundle(one, 'translation')) continue
    const file = await load[`./${one}.json`]?.()
    texts.addResourceBundle(one, 'translation', file?.default ?? {})
  }
}

export async function startTexts(code: string) {
  await texts.init({
    lng: code, fallbackLng: false, resources: {}, keySeparator: false, nsSeparator: false, returnEmptyString: false,
    // Placeholders take names, nothing else; what is shown is escaped where it is put into the page.
    interpolation: { prefix: '[[', suffix: ']]', escapeValue: false, skipOnVariables: true },
  })
  await useLanguage(code)
}

export async function useLanguage(code: string) {
  await loadLanguage(code)
  await texts.changeLanguage(code)
  shown.value = code
}

/** The text in the member's language, with its `[[name]]` placeholders filled. */
export function translate(text: string, values: TextValues = {}): string {
  void shown.value
  return texts.t(text, values as Record<string, string>)
}
