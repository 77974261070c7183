import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import { RestClient } from '@/core/rest/client'
import { handleAnswersOf } from '@/core/rest/handlers'

const { endpoints } = OV_CONSTANTS.APIUrls

/**
 * Client of the token service, which leads to hubs where members let insurers and doctors share
 * their data. It gets the token of `resourcesService.getUserJWTToken`, never the session's.
 */
export class TokenServices {
  readonly #client = new RestClient()
  constructor() {
    this.#client.baseUrl = configConstant.TOKEN_SERVICE_BASE_URL
    this.#client.suffix = '/'
    handleAnswersOf(this.#client)
  }

  /** `portal_redirect_url` is the Base64 address that the hub leads back to. */
  generateOAuthUrl = (hubId: string, jwt: string, query: { portal_redirect_url: string }) =>
    this.#hub(endpoints.generate_url, hubId, jwt).get<{ url: string }>(query)
  getTokenServiceToken = (hubId: string, jwt: string) =>
    this.#hub(endpoints.get_member_token, hubId, jwt).get<{ hasValidToken: boolean }>()

  #hub = (path: string, hubId: string, jwt: string) =>
    this.#client.one(path, hubId).inBackground()
      .withHeaders({ 'Content-Type': 'application/json', authorization: `Bearer ${jwt}` })
}

declare module '@/core/orvia' {
  interface Services { tokenServices: TokenServices }
}
Orvia.service('tokenServices', () => new TokenServices())
