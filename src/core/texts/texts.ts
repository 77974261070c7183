import { ref, shallowReactive } from 'vue'
import { OV_CONSTANTS } from '../constants/first'
import { forEdition, THEME_CONSTANTS } from '../edition'
import { Orvia } from '../orvia'
import { SHOWN_LANGUAGE, translationStorage } from './translationStorage'

export type TextValues = Record<string, unknown>
type Texts = Record<string, string>

const files = import.meta.glob<{ default: Texts }>(['./*.json', '!./en*.json'])
// English has few texts of its own, so they come with the app.
const english = import.meta.glob<Texts>('./en*.json', { eager: true, import: 'default' })
const loaded = shallowReactive(new Map(Object.entries(english).map(([path, texts]) => [path.slice(2, -5), texts])))
const shown = ref('en')
let proposed: string | undefined
/** Functions that change the language elsewhere, as in the date library. The app's own texts change after them. */
export const languageFollowers = new Set<(code: string) => Promise<void>>()
const follow = (code: string) => Promise.all([...languageFollowers].map((one) => one(code)))

/** The English text is the key, so a file holds only what is worded differently. */
async function load(code: string) {
  if (!loaded.has(code)) loaded.set(code, (await files[`./${code}.json`]?.())?.default ?? {})
}

export const isSupported = (code = '') => OV_CONSTANTS.LANGUAGES_SUPPORTED.includes(code.split('-')[0]!)

/** Shows the texts of "es-velmont", which falls back on those of "es". Of two choices at once the later one wins. */
export async function useLanguage(code: string) {
  // Links and outside packages may ask for any language.
  if (!isSupported(code)) throw new Error(`The app does not speak "${code}".`)
  proposed = code
  try {
    await Promise.all([load(code), load(code.split('-')[0]!)])
    if (proposed === code) await follow(code)
    // Another language was chosen meanwhile, so the followers change to that.
    if (proposed !== code) return void await follow(getCurrentOrProposedLanguage())
    translationStorage.put(SHOWN_LANGUAGE, code)
    shown.value = code
  } finally {
    if (proposed === code) proposed = undefined
  }
}

/** The language that the screen shows now. Legal documents may have one of their own. */
export const shownLanguage = () => shown.value
/** The language in use or, while its texts are on their way, the next one. */
export const getCurrentOrProposedLanguage = () => proposed ?? shown.value

export const supportAddress = () => Orvia.rootScope.supportEmail ?? forEdition(OV_CONSTANTS.CLIENT_SUPPORT_EMAIL)
/** Values for the placeholders of every text. */
const usualValues: TextValues = {
  client: THEME_CONSTANTS.CLIENT_NAME, company: THEME_CONSTANTS.COPYRIGHT_NAME, get email() { return supportAddress() },
}
const PLACEHOLDER = /\[\[\s*([^\]]+?)\s*\]\]/g

/** The text in the member's language, with its `[[name]]` placeholders filled. */
export function translate(text: string, values: TextValues = {}): string {
  const code = shown.value
  const own = loaded.get(code)?.[text] ?? loaded.get(code.split('-')[0]!)?.[text] ?? text ?? ''
  return String(own).replace(PLACEHOLDER, (_, name: string) => String(values[name] ?? usualValues[name] ?? ''))
}
