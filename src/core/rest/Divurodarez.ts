import { Orvia } from '../orvia'
import { RestClient } from './client'

/** The platform's REST API. Start-up configures it once; services build their requests with `one`. */
export class Divurodarez extends RestClient {
  setBaseUrl(url: string) { this.baseUrl = url }
  setRequestSuffix(suffix: string) { this.suffix = suffix }
  setDefaultHeaders(headers: Record<string, string>) {
    for (const [name, value] of Object.entries(headers)) this.#setHeader(name, value)
  }
  setConfigurationAuthHeader(value: string) { this.#setHeader('authorization', value) }
  deleteAuthHeader() {
    delete this.headers.authorization
    this.emptyHttpCache()
  }

  /** Empties the cache when a header changes: cached answers belong to one member, and are in one language. */
  #setHeader(name: string, value: string) {
    if (this.headers[name] === value) return
    this.headers[name] = value
    this.emptyHttpCache()
  }
}

declare module '../orvia' {
  interface Services { Divurodarez: Divurodarez }
}
Orvia.service('Divurodarez', () => new Divurodarez())
