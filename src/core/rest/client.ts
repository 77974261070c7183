export interface RequestConfig {
  url: string
  method: string
  /** Query parameters; `ignore_error` among them leaves a failure to the caller alone. */
  params: Record<string, unknown>
  body?: unknown
  /** The state whose change had started when a GET was made. */
  fromState?: string
}

export interface RestAnswer { status: number, data: unknown, config: RequestConfig }

/** How every service method fails: the HTTP status, or -1 when no answer came. */
export class ApiError extends Error {
  constructor(readonly status: number, readonly response: RestAnswer) {
    super(`${response.config.method} ${response.config.url} failed with ${status}`)
    this.name = 'ApiError'
  }
}

type Part = string | number
export interface RestElement {
  one(...parts: Part[]): RestElement
  get<T>(params?: object): Promise<T>
  post<T>(body?: unknown, params?: object): Promise<T>
  put<T>(body?: unknown, params?: object): Promise<T>
  patch<T>(body?: unknown, params?: object): Promise<T>
  remove<T>(params?: object, body?: unknown): Promise<T>
}

const withoutSlashes = (part: Part) => String(part).replace(/^\/+|\/+$/g, '')

function queryOf(params: Record<string, unknown>) {
  const query = new URLSearchParams()
  for (const [name, value] of Object.entries(params)) {
    for (const one of Array.isArray(value) ? value : [value]) {
      if (one !== undefined && one !== null) query.append(name, typeof one === 'object' ? JSON.stringify(one) : String(one))
    }
  }
  return query.size ? `?${query}` : ''
}

/** A body that is no JSON counts as text, so that a proxy's error page fails like any other answer. */
async function bodyOf(answer: Response): Promise<unknown> {
  const text = await answer.text()
  try { return text && JSON.parse(text) } catch { return text }
}

/** The one HTTP client. Whatever asks another service makes its own instance of it. */
export class RestClient {
  baseUrl = ''
  suffix = ''
  readonly headers: Record<string, string> = {}
  readonly requestHandlers: ((config: RequestConfig) => void)[] = []
  /** Each gets what the one before it returned; the last result goes to the caller. */
  readonly responseHandlers: ((data: unknown, answer: RestAnswer) => unknown)[] = []
  readonly errorHandlers: ((failed: RestAnswer) => void)[] = []

  /** A request for the path made of the parts: a base, an id, a suffix. */
  one = (...parts: Part[]): RestElement => {
    const send = <T>(method: string, params: object = {}, body?: unknown) =>
      this.#send(method, parts, params as Record<string, unknown>, body) as Promise<T>
    return {
      one: (...more) => this.one(...parts, ...more),
      get: (params) => send('GET', params),
      post: (body, params) => send('POST', params, body),
      put: (body, params) => send('PUT', params, body),
      patch: (body, params) => send('PATCH', params, body),
      remove: (params, body) => send('DELETE', params, body),
    }
  }

  async #send(method: string, parts: Part[], params: Record<string, unknown>, body: unknown) {
    const path = parts.map(withoutSlashes).filter(Boolean).join('/')
    const config: RequestConfig = { url: `${this.baseUrl}${path}${this.suffix}`, method, params, body }
    for (const handle of this.requestHandlers) handle(config)

    const answer: RestAnswer = { status: -1, data: undefined, config }
    const headers = { ...this.headers }
    // The browser names the boundary of a form's parts itself.
    if (body instanceof FormData) delete headers['Content-Type']
    let ok = false
    try {
      const received = await fetch(config.url + queryOf(params), {
        method, headers, body: body instanceof FormData ? body : body === undefined ? undefined : JSON.stringify(body),
      })
      answer.status = received.status
      answer.data = await bodyOf(received)
      ok = received.ok
    } catch { /* No answer: the status stays -1. */ }

    if (ok) return this.responseHandlers.reduce((data, handle) => handle(data, answer), answer.data)
    for (const handle of this.errorHandlers) handle(answer)
    throw new ApiError(answer.status, answer)
  }
}
