import { onScopeDispose } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'
import { latest } from '@/core/latest'
import { isSafeAddress } from '@/core/native/isSafeAddress'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { PayorOption } from '@/modules/insurance/payorService'
import { answerBehindHash, decoded } from '@/shared/commonUtils/navigation/queryString'

const { APIUrls: { endpoints }, QUENBY_PAYOR_SLUG, REDIRECT_DOMAINS, templateUrls } = OV_CONSTANTS

/** The form in which the insurer was chosen. */
interface Form {
  isLeaving: boolean
  error?: string | Markup
  reset(): void
}
/** Where the member goes on with what the outside page has answered; null after a refusal. */
type Outcome = { state: string, params: RouteParams } | null

const isQuenby = ({ payor_slug }: PayorOption) => payor_slug === QUENBY_PAYOR_SLUG
const hasHub = ({ connection_hub_enabled, connection_hub_id }: PayorOption) => !!connection_hub_id && !!connection_hub_enabled
const queryOf = (address: string) => Object.fromEntries(new URL(address.replace('#/', '')).searchParams)

/**
 * Some insurers let members in at a page of their own. The browser leaves the app for it, and comes back by an address;
 * on the phone a browser over the app closes as soon as the outcome is known.
 */
export function insurerSignIn(services: Services, form: Form) {
  const { deviceService, inAppBrowserService, insurancePayorsService, modalService, resourcesService, tokenServices } = services
  const newest = latest()

  // A browser that shows the page again after "Back" shows it as it was left.
  const stopWaiting = () => { form.isLeaving = false }
  addEventListener('pageshow', stopWaiting)
  onScopeDispose(() => removeEventListener('pageshow', stopWaiting))

  /** `outcomeOf` reads each address that the outside page opens, until there is an outcome. */
  async function leaveFor(address: string, outcomeOf: (address: string) => Outcome | undefined) {
    if (!isSafeAddress(address)) throw new Error('The sign-in has no safe address.')
    if (!deviceService.isMobileApp) {
      location.assign(address)
      return
    }
    form.isLeaving = false
    const outcome = await newest(new Promise<Outcome>((end) => {
      let found: Outcome | undefined
      inAppBrowserService.openUntil(address, (url) => (found = outcomeOf(url)) !== undefined, () => end(found!))
    }))
    if (outcome) void openPage(outcome.state, outcome.params)
    else form.error = translate('Please check the data you have entered')
  }
  const toClaims = (params: RouteParams): Outcome => ({ state: 'records_transfer', params })

  function signInAtQuenby() {
    const address = new URL(configConstant.QUENBY_SIGN_IN_URL)
    address.searchParams.set('state', insurancePayorsService.beginSignIn())
    return leaveFor(address.href, (url) => {
      const answer = answerBehindHash(url)
      const params = insurancePayorsService.takeQuenbyToken(answer)
      if (params) return toClaims(params)
      return answer.error || new URL(url).pathname === '/oauth/error' ? null : undefined
    })
  }

  function signInAtInsurer(address: string) {
    const ownState = decoded(insurancePayorsService.beginSignIn(queryOf(address).state ?? ''))
    return leaveFor(address, (url) => {
      const { code, error, state } = queryOf(url)
      if (code && state && decoded(state) === ownState) return toClaims({ code, state })
      return error ? null : undefined
    })
  }

  async function signInAtHub({ connection_hub_id, id }: PayorOption) {
    const { isMobileApp } = deviceService
    const { WEB_APP_DOMAIN } = configConstant
    const app = WEB_APP_DOMAIN === location.host ? location.origin : `https://${WEB_APP_DOMAIN}`
    const own = { domain: REDIRECT_DOMAINS.CONNECTION_HUB_INSURANCE, app_type: isMobileApp ? 'mobile' : 'web', payor: String(id) }
    const { jwt_token } = await newest(resourcesService.getUserJWTToken())
    const { url } = await newest(tokenServices.generateOAuthUrl(connection_hub_id!, jwt_token, {
      portal_redirect_url: btoa(`${app}${endpoints.third_party_request_redirect}${new URLSearchParams(own)}`),
    }))
    insurancePayorsService.beginSignIn(own.payor)
    return leaveFor(url, (address) => {
      const { status_code } = answerBehindHash(address)
      return status_code ? { state: 'third_party_request_process', params: { ...own, status_code } } : undefined
    })
  }

  /** Does nothing for insurers that are connected by the form itself. */
  return async function signIn(payor: PayorOption) {
    const isByHub = !payor.oauth_url && !isQuenby(payor)
    if (isByHub && !hasHub(payor)) return
    const agrees = await newest(modalService.open({
      templateUrl: templateUrls.medicarePayorRedirectModal, resolve: { payorName: payor.name },
    }).result.then(() => true, () => false))
    if (!agrees) return form.reset()

    form.isLeaving = true
    try {
      const ending = isQuenby(payor) ? signInAtQuenby() : isByHub ? signInAtHub(payor) : signInAtInsurer(payor.oauth_url!)
      if (!isByHub) form.reset()
      await ending
    } catch {
      form.error = translate('Something went wrong.')
      form.isLeaving = false
      form.reset()
    }
  }
}
