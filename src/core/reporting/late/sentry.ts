import {
  breadcrumbsIntegration, dedupeIntegration, eventFiltersIntegration, httpContextIntegration, init,
  linkedErrorsIntegration,
} from '@sentry/browser'
import { configConstant } from '../../environment'
import { maskWithin } from '../maskAddress'

init({
  dsn: configConstant.SENTRY_DSN,
  environment: configConstant.APP_ENV,
  debug: !configConstant.APP_ENV.includes('prod'),
  dataCollection: { cookies: false, httpBodies: [], userInfo: false },
  // No default integrations: the app reports its errors itself, and recorded clicks or logs may reveal health data.
  defaultIntegrations: false,
  integrations: [
    eventFiltersIntegration(), dedupeIntegration(), linkedErrorsIntegration(), httpContextIntegration(),
    breadcrumbsIntegration({ dom: false }),
  ],
  // Leave out the calls of other services, which would crowd out the app's own.
  beforeBreadcrumb: (crumb) =>
    crumb.category === 'navigation' || String(crumb.data?.url).startsWith(configConstant.BASE_API_URL) ? crumb : null,
  beforeSend(event) {
    for (const part of [event.request, event.breadcrumbs, event.exception, event.extra]) maskWithin(part)
    return event
  },
})

export { captureException } from '@sentry/browser'
