import { datadogRum } from '@datadog/browser-rum'
import { configConstant } from '../../environment'
import { maskWithin } from '../maskAddress'

/** Where the monitoring service keeps this app's data, and under which name. */
const ACCOUNT = { site: 'datadoghq.com', service: 'orvia-member-app' } as const

/** Removes the hash sign, so that the service distinguishes screens by their route. */
function withoutHashSign(address: string) {
  const { protocol, host, hash } = new URL(address)
  return `${protocol}//${host}${hash.slice(1)}`
}

datadogRum.init({
  ...ACCOUNT,
  applicationId: configConstant.DD_APPLICATION_ID,
  clientToken: configConstant.DD_CLIENT_TOKEN,
  env: configConstant.APP_ENV,
  version: configConstant.APP_VERSION,
  sessionSampleRate: 25,
  sessionReplaySampleRate: 0,
  trackUserInteractions: true,
  // Mask the labels of buttons, too: they may reveal health data.
  defaultPrivacyLevel: 'mask',
  enablePrivacyForActionName: true,
  allowedTracingUrls: [configConstant.BASE_API_URL.replace(/\/$/, '')],
  beforeSend(event) {
    maskWithin(event)
    event.view.url = withoutHashSign(event.view.url)
    return true
  },
})

export { datadogRum }
