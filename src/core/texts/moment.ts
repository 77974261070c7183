import moment from 'moment-timezone/builds/moment-timezone-with-data-10-year-range'
import { getCurrentOrProposedLanguage, languageFollowers } from './texts'

// Don't cache the time zone: members travel while the app stays open.
const { guess } = moment.tz
moment.tz.guess = () => guess(true)

/** Dates, times and time zones. Its texts and first weekday follow the member's language. */
export default moment

const LOCALES: Record<string, () => Promise<unknown>> = { es: () => import('moment/dist/locale/es') }

/** `code` is one like "es-velmont". */
export async function setDateLocale(code: string) {
  const language = code.split('-')[0]!
  await LOCALES[language]?.()
  moment.updateLocale(language, { invalidDate: '' })
}

languageFollowers.add(setDateLocale)
/** The language was chosen before this library has loaded, so set it now. */
export const datesAreReady = setDateLocale(getCurrentOrProposedLanguage())
