import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { Divurodarez } from '@/core/rest/Divurodarez'

const { services } = Orvia
let isVerbose: boolean | undefined

Object.assign(Divurodarez.prototype, {
  setErrorInterceptor(...[handler]: Parameters<Divurodarez['addErrorInterceptor']>) { services.Divurodarez.addErrorInterceptor(handler) },

  /** Logs each request's method and address, but not its contents. */
  setVerbose(isOn: boolean) {
    if (isVerbose === undefined) {
      services.Divurodarez.addFullRequestInterceptor(({ method, url }) => { if (isVerbose) console.log(method, url) })
    }
    isVerbose = isOn
  },
})

/** Some views read the body of a refusal as `error.data`. */
Object.defineProperty(ApiError.prototype, 'data', { configurable: true, get(this: ApiError) { return this.response.data } })
