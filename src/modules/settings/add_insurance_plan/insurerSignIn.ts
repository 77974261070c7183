import { OV_CONSTANTS } from '@/core/constants'
import { configConstant, webPortal } from '@/core/environment'
import { isSafeAddress } from '@/core/native/isSafeAddress'
import { leaveForSite } from '@/core/native/leaveForSite'
import { leaveFor, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { answerBehindHash, decoded } from '@/shared/commonUtils/navigation/queryString'
import type { PayorOption } from '../insurance/payorService'

const { APIUrls: { endpoints }, QUENBY_PAYOR_SLUG, REDIRECT_DOMAINS, templateUrls } = OV_CONSTANTS

/** The page that handles the insurer's answer; null after a refusal. */
type Outcome = { state: string, params: RouteParams } | null
interface Site {
  address: string
  /** Reads each address that the outside page opens, until there is an outcome. */
  outcomeOf(address: string): Outcome | undefined
}

const isQuenby = ({ payor_slug }: PayorOption) => payor_slug === QUENBY_PAYOR_SLUG
const hasHub = ({ connection_hub_enabled, connection_hub_id }: PayorOption) => !!connection_hub_id && !!connection_hub_enabled
const queryOf = (address: string) => Object.fromEntries(new URL(address.replace('#/', '')).searchParams)

/**
 * Some insurers have their own sign-in page. A browser leaves the app for it and is redirected
 * back. A phone opens it in an in-app browser, which closes once the outcome is known.
 */
export function insurerSignIn(services: Services, resetForm: () => void) {
  const { appStorage, deviceService, inAppBrowserService, insurancePayorsService, modalService, resourcesService, tokenServices } = services
  const leaving = sending(() => translate('Something went wrong.'), { mayRepeat: true })

  const toClaims = (params: RouteParams): Outcome => ({ state: 'records_transfer', params })

  function quenby(): Site {
    const address = new URL(configConstant.QUENBY_SIGN_IN_URL)
    address.searchParams.set('state', insurancePayorsService.beginSignIn())
    return {
      address: address.href,
      outcomeOf(url) {
        const answer = answerBehindHash(url)
        const params = insurancePayorsService.takeQuenbyToken(answer)
        if (params) return toClaims(params)
        return answer.error || new URL(url).pathname === '/oauth/error' ? null : undefined
      },
    }
  }

  function insurer(address: string): Site {
    const ownState = decoded(insurancePayorsService.beginSignIn(queryOf(address).state ?? ''))
    return {
      address,
      outcomeOf(url) {
        const { code, error, state } = queryOf(url)
        if (code && state && decoded(state) === ownState) return toClaims({ code, state })
        return error ? null : undefined
      },
    }
  }

  async function hub({ connection_hub_id, id }: PayorOption): Promise<Site> {
    const { isMobileApp } = deviceService
    const own = { domain: REDIRECT_DOMAINS.CONNECTION_HUB_INSURANCE, app_type: isMobileApp ? 'mobile' : 'web', payor: String(id) }
    const { jwt_token } = await resourcesService.getUserJWTToken()
    const { url } = await tokenServices.generateOAuthUrl(connection_hub_id!, jwt_token, {
      portal_redirect_url: btoa(`${webPortal}${endpoints.third_party_request_redirect}${new URLSearchParams(own)}`),
    })
    insurancePayorsService.beginSignIn(own.payor)
    return {
      address: url,
      outcomeOf(address) {
        const { status_code } = answerBehindHash(address)
        return status_code ? { state: 'third_party_request_process', params: { ...own, status_code } } : undefined
      },
    }
  }

  /** Opens the insurer's page over the app, then the page for its answer. If the session has ended meanwhile, sign-in comes first. */
  function openOverApp({ address, outcomeOf }: Site) {
    let outcome: Outcome | undefined
    inAppBrowserService.openUntil(address, (url) => (outcome = outcomeOf(url)) !== undefined, () => {
      if (!outcome) leaving.failure = translate('Please check the data you have entered')
      else void (appStorage.get('auth_token') ? openPage : leaveFor)(outcome.state, outcome.params)
    })
  }

  /** Does nothing for insurers that are connected by the form itself. */
  async function begin(payor: PayorOption) {
    const isByHub = !payor.oauth_url && !isQuenby(payor)
    if (isByHub && !hasHub(payor)) return
    const agrees = await modalService.open({
      templateUrl: templateUrls.medicarePayorRedirectModal, resolve: { payorName: payor.name },
    }).result.then(() => true, () => false)
    let isOverApp = false
    if (agrees) {
      await leaving.send(async () => {
        const site = await (isQuenby(payor) ? quenby() : isByHub ? hub(payor) : insurer(payor.oauth_url!))
        if (!isSafeAddress(site.address)) throw new Error('The sign-in has no safe address.')
        return site
      }, (site) => {
        if (!deviceService.isMobileApp) return leaving.send(() => leaveForSite(site.address))
        isOverApp = true
        openOverApp(site)
      })
    }
    // Members who close a connection hub's page by hand may enter their plan in the form, so keep what is in it.
    if (!isByHub || !isOverApp) resetForm()
  }
  return { leaving, begin }
}
