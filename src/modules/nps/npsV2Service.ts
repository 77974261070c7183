import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import { RestClient } from '@/core/rest/client'

/** The NPS service has an address of its own and takes its paths exactly as written. */
export class NpsV2Service {
  readonly client = Object.assign(new RestClient(), { baseUrl: configConstant.NPS_V2_BASE_API_URL })

  setNpsClientHeaders(token: string) { this.client.headers.authorization = `Token ${token}` }
}

declare module '@/core/orvia' {
  interface Services { npsV2Service: NpsV2Service }
}
Orvia.service('npsV2Service', () => new NpsV2Service())
