import { THEME_CONSTANTS } from '../edition'
import { configConstant } from '../environment'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'
import { afterFirstScreen, arriving } from './arriving'

interface ReportContext {
  extras?: Record<string, unknown>
  level?: 'fatal' | 'error' | 'warning' | 'info'
  tags?: Record<string, string>
}

const USER_FIELDS = [
  'email', 'uuid', 'is_original_user', 'teladoc_page_redirect', 'is_plan_active', 'accepted_terms', 'primary_care_call',
] as const

/** Sends unexpected errors to the error-reporting service, with details of the app and the member. */
export class ErrorReporting {
  constructor(private services: Services) {}
  readonly #sentry = arriving(() => import('./late/sentry'))
  readonly #tags: Record<string, string> = {
    'mobile': String(!!configConstant.IS_MOBILE),
    'app.version': configConstant.APP_VERSION,
    'app.portal': THEME_CONSTANTS.APP_PORTAL,
  }
  #user?: Record<string, unknown>
  #isLoggedIn = false

  watchMember() {
    this.setErrorReportingUser(!!this.services.appStorage.get('user_info'))
    Orvia.listen('isLoggedIn', (signedIn) => this.setErrorReportingUser(signedIn))
    // Load the service early: after a new release, an open page can't fetch old files any more, and couldn't report that failure.
    if (configConstant.SENTRY_DSN) afterFirstScreen(() => this.#sentry(() => {}))
  }

  setErrorReportingUser(loggedIn: boolean) {
    const info = this.services.appStorage.get<UserInfo>('user_info')
    this.#user = loggedIn && info ? Object.fromEntries(USER_FIELDS.map((field) => [field, info[field]])) : undefined
    this.#isLoggedIn = loggedIn
    this.setTags({ 'page.locale': Orvia.rootScope.CURRENT_LANGUAGE?.split('-')[0] ?? 'en' })
  }

  setTags(tags: Record<string, string>) { Object.assign(this.#tags, tags) }

  report(error: unknown, { extras, level = 'error', tags }: ReportContext = {}) {
    if (!configConstant.SENTRY_DSN) return
    // Create the error here, so that its stack leads to the caller.
    const exception = typeof error === 'string' ? new Error(error) : error
    const featureFlags = this.services.$featureFlags.fetchedFeatureFlags
    const context = {
      level,
      user: this.#user,
      tags: { ...this.#tags, ...tags },
      extra: { is_logged_in: this.#isLoggedIn, featureFlags, ...extras },
    }
    this.#sentry(({ captureException }) => captureException(exception, context))
  }
}

declare module '../orvia' {
  interface Services { errorReporting: ErrorReporting }
}
Orvia.service('errorReporting', (services) => new ErrorReporting(services))
