import moment from 'moment-timezone/builds/moment-timezone-with-data-10-year-range'
import { getCurrentOrProposedLanguage, languageFollowers } from './texts'

// Members travel while the app stays open.
const { guess } = moment.tz
moment.tz.guess = () => guess(true)

/** Dates, times and time zones. Its texts and first weekday follow the member's language. */
export default moment

const LOCALES: Record<string, () => Promise<unknown>> = { es: () => import('moment/dist/locale/es') }

/** For a language code such as "es-velmont". */
export async function setDateLocale(code: string) {
  const language = code.split('-')[0]!
  await LOCALES[language]?.()
  // Where there is no date, nothing stands.
  moment.updateLocale(language, { invalidDate: '' })
}

languageFollowers.add(setDateLocale)
/** The library arrives after the language was chosen. */
export const datesAreReady = setDateLocale(getCurrentOrProposedLanguage())
