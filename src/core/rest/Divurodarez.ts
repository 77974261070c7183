import { Orvia } from '../orvia'
import { RestClient } from './client'

/** The platform's REST API. Start-up configures it once; services build their requests with `one`. */
export class Divurodarez extends RestClient {
  setBaseUrl(url: string) { this.baseUrl = url }
  setRequestSuffix(suffix: string) { this.suffix = suffix }
  setDefaultHeaders(headers: Record<string, string>) { Object.assign(this.headers, headers) }
  setConfigurationAuthHeader(value: string) { this.headers.authorization = value }
  deleteAuthHeader() { delete this.headers.authorization }
}

declare module '../orvia' {
  interface Services { Divurodarez: Divurodarez }
}
Orvia.service('Divurodarez', () => new Divurodarez())
