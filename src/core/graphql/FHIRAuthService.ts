import { configConstant } from '../environment'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'
import { RestClient } from '../rest/client'

const KEY = 'fhirToken'

/** Signs in to a second service, whose token the views of health data and claim explanations need. */
export class FHIRAuthService {
  constructor(private services: Services) {}
  readonly #client = Object.assign(new RestClient(), { baseUrl: configConstant.AUTH_SERVICE_URL })

  /**
   * `password` is what the sign-in has sent, if anything. If this second sign-in
   * fails, the member stays signed in, but views that need the token get none.
   */
  async login(email: string, password: string | undefined, legacyToken: string): Promise<{ id_token: string } | undefined> {
    const { $featureFlags, appStorage } = this.services
    const { useEOBMfe, useFHIRHealthData } = $featureFlags.fetchedFeatureFlags
    // Without AUTH_SERVICE_URL the password would go to the app's own host.
    if (!configConstant.AUTH_SERVICE_URL || !useEOBMfe && !useFHIRHealthData) return
    try {
      const answer = await this.#client.one('app-signin').withHeaders({ 'Content-Type': 'application/json' })
        .post<{ id_token: string }>({ email, legacy_token: legacyToken, password })
      // The member may have signed out meanwhile.
      if (appStorage.get('auth_token') === legacyToken) this.storeToken(answer.id_token)
      return answer
    } catch { /* Nothing is stored. */ }
  }

  storeToken(token: string) { this.services.appStorage.set(KEY, token) }
  removeToken() { this.services.appStorage.remove(KEY) }
}

declare module '../orvia' {
  interface Services { FHIRAuthService: FHIRAuthService }
}
Orvia.service('FHIRAuthService', (services) => new FHIRAuthService(services))
