/*
 * Brings errors from Vue, the window and unhandled promises to one handler. On a local server or
 * without a DSN it prints them; otherwise it drops them while offline and passes the rest to
 * `errorReporting`.
 */
import { Rejection } from '@uirouter/core'
import type { App } from 'vue'
import { configConstant } from '../environment'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'
import { handleError } from './viewPackageErrors'

/** Handles uncaught exceptions. */
function exceptionHandler({ appStorage, commonUtils, errorReporting }: Services) {
  return (exception: unknown, cause?: string) => {
    const { isOnline, kinfoldSectionPermissions } = Orvia.rootScope
    if (commonUtils.isLocalServer() || !configConstant.SENTRY_DSN) return console.error(exception)
    if (!isOnline) return
    // `report` spreads these extras last, so this `is_logged_in`, read from the stored token at
    // this moment, replaces the one it keeps itself.
    errorReporting.report(exception, {
      extras: { cause, is_logged_in: !!appStorage.get('auth_token'), permission_set: kinfoldSectionPermissions },
    })
  }
}

export function installExceptionHandler(app: App) {
  const { $exceptionHandler, commonUtils } = Orvia.services
  app.config.errorHandler = (error, _component, where) => $exceptionHandler(error, where)
  // Browsers give no `error` object for some failures, such as those in scripts of another origin.
  // The message is then passed on, and `report` wraps that text in an `Error`.
  window.addEventListener('error', ({ error, message }) => $exceptionHandler(error ?? message, 'window'))
  window.addEventListener('unhandledrejection', ({ reason }) => {
    // The router also rejects when a member leaves before a page has opened: that is no error.
    if (!(reason instanceof Rejection)) $exceptionHandler(reason, 'promise')
  })
  commonUtils.subscribe('invokeError', handleError)
}

declare module '../orvia' {
  interface Services { $exceptionHandler: ReturnType<typeof exceptionHandler> }
}
Orvia.service('$exceptionHandler', exceptionHandler)
