import { Orvia } from '../orvia'
import { isVisitorsPage } from '../storage/sameSession'
import { endAfter } from '../timers'
import { takeAhead } from './askedAhead'

interface RequestConfig {
  url: string
  method: string
  /** The request changes something on the server. Only the caller hears of a failure: no error page opens. */
  isChange?: boolean
  /** Query parameters; `ignore_error` among them leaves a failure to the caller alone. */
  params: Record<string, unknown>
  body?: unknown
  /** The page that was open, or opening, when a GET was sent. */
  fromState?: string
  inBackground?: boolean
  /** The app itself checks for newer data, so members hear of no failure. */
  isUnasked?: boolean
  isForEverybody?: boolean
}

export interface RestAnswer { status: number, data: unknown, headers?: globalThis.Headers, config: RequestConfig }

/** How every service method fails: the HTTP status, or -1 when no answer came. */
export class ApiError extends Error {
  /** The change wasn't sent, as a request right before it has failed: see `lookFirst`. */
  isUnsent?: boolean
  constructor(readonly status: number, readonly response: RestAnswer) {
    super(`${response.config.method} ${response.config.url} failed with ${status}`)
    this.name = 'ApiError'
  }
}

type Part = string | number
type Headers = Record<string, string>

interface RestElement {
  one(...parts: Part[]): RestElement
  /** Headers of this request alone, over the default ones. */
  withHeaders(headers: Headers): RestElement
  /** For what runs by itself or fills a part of a page: a failure ends with the caller and opens no error page. */
  inBackground(): RestElement
  /** For data of no member, like the platform's settings: sent without a token, and the answer counts even after the session has ended. */
  forEverybody(): RestElement
  get<T>(params?: object): Promise<T>
  getWithHeaders<T>(params?: object): Promise<{ data: T, headers: globalThis.Headers }>
  /** Answers from the client's own cache when the same address was asked before; `emptyHttpCache` forgets it. */
  getCached<T>(params?: object): Promise<T>
  /** A POST that only reads, for questions too long for an address. */
  ask<T>(body?: unknown, params?: object): Promise<T>
  post<T>(body?: unknown, params?: object): Promise<T>
  put<T>(body?: unknown, params?: object): Promise<T>
  patch<T>(body?: unknown, params?: object): Promise<T>
  remove<T>(params?: object, body?: unknown): Promise<T>
}

const MINUTE = 60_000
/** Larger bodies get more time, and are too large for `keepalive`. */
const LARGE = 30_000
/** Bytes per millisecond. */
const SLOWEST_LINE = 40
type Content = string | FormData | undefined
const sizeOf = (body: Content = '') => typeof body === 'string' ? body.length : new Blob([...body.values()]).size
const isLarge = (body: Content) => body instanceof FormData || sizeOf(body) > LARGE
const longestWait = (body: Content) => isLarge(body) ? Math.max(5 * MINUTE, sizeOf(body) / SLOWEST_LINE) : MINUTE

/**
 * Returns a function that says whether the sending session has ended or
 * switched to another member. Visitors have no session: for them it says no.
 */
function endOfSession() {
  const { services } = Orvia
  const tokenNow = () => 'appStorage' in services ? services.appStorage.get<string>('auth_token') : undefined
  const token = isVisitorsPage() ? undefined : tokenNow()
  // Another tab may have stored the next member's token already, while this page still belongs to the last one.
  const own = 'Divurodarez' in services ? services.Divurodarez.headers.authorization : undefined
  return () => !!token && (tokenNow() !== token || (!!own && own !== `Token ${token}`))
}

const withoutSlashes = (part: Part) => String(part).replace(/^\/+|\/+$/g, '')

/**
 * Encodes an id, or a path that ends in "/". Ids may come from forged
 * links, so "." and ".." are dropped: they would lead to another endpoint.
 */
const behindPath = (part: Part) => String(part).split('/').filter((one) => !/^\.{0,2}$/.test(one)).map(encodeURIComponent)
  .join(String(part).endsWith('/') ? '/' : '%2F')

function queryOf(params: object) {
  const query = new URLSearchParams()
  for (const [name, value] of Object.entries(params)) {
    for (const one of Array.isArray(value) ? value : [value]) {
      if (one === undefined || one === null) continue
      query.append(name, typeof one === 'object' ? JSON.stringify(one) : String(one))
    }
  }
  const text = String(query).replaceAll('+', '%20')
  return text && `?${text}`
}

const MAY_HAVE_GAPS = /[[,]\s*null\s*[,\]]/
/** Removes `null` from lists of records, where no caller expects it. Lists of plain values, like the limits [0, null], keep it. */
const withoutGaps = (_: string, value: unknown) =>
  Array.isArray(value) && value.some((one) => one && typeof one === 'object') ? value.filter((one) => one !== null) : value

/** An HTML page instead of JSON, as from a proxy or a hotel's network, is a failure whatever its status. */
async function read(received: Response) {
  const text = await received.text()
  try {
    // When a list is refused, the answer has an entry for each row that was sent, `null` for a correct one. So keep `null`.
    const reviver = received.ok && MAY_HAVE_GAPS.test(text) ? withoutGaps : undefined
    return { ok: received.ok, data: text && JSON.parse(text, reviver) as unknown }
  } catch {
    return { ok: false, data: text }
  }
}

/** The HTTP client. The platform's API and each further service have an instance of their own. */
export class RestClient {
  baseUrl = ''
  suffix = ''
  readonly headers: Headers = {}
  readonly #requestHandlers: ((config: RequestConfig) => void)[] = []
  readonly #responseHandlers: ((data: unknown, answer: RestAnswer) => unknown)[] = []
  readonly #errorHandlers: ((failed: RestAnswer, sent: Headers) => void)[] = []
  readonly #answers = new Map<string, Promise<unknown>>()
  readonly #changes = new Set<Promise<unknown>>()

  addFullRequestInterceptor(handler: (config: RequestConfig) => void) { this.#requestHandlers.push(handler) }
  /** Each handler gets what the one before it returned; the last result goes to the caller. */
  addResponseInterceptor(handler: (data: unknown, answer: RestAnswer) => unknown) {
    this.#responseHandlers.push(handler)
  }
  /** The request's headers hold the session's token, so they are passed separately: `failed` may go into an error report. */
  addErrorInterceptor(handler: (failed: RestAnswer, sent: Headers) => void) { this.#errorHandlers.push(handler) }

  emptyHttpCache() { this.#answers.clear() }
  /** Resolves once all changes are answered, even those of an ended session, whose own promises never settle. */
  async changesArrived() { await Promise.allSettled(this.#changes) }

  /** Starts a request. The parts, such as a base, an id and a suffix, make up its path. */
  one = (...parts: Part[]): RestElement => this.#element(parts, {})

  #element(parts: Part[], headers: Headers, kind: Pick<RequestConfig, 'inBackground' | 'isForEverybody'> = {}): RestElement {
    const [path = '', ...more] = parts
    const url = () => this.baseUrl + [withoutSlashes(path), ...more.map(behindPath).filter(Boolean)].join('/') + this.suffix
    const ask = (method: string, params: object = {}, body?: unknown, isChange = method !== 'GET') =>
      this.#send({ url: url(), method, isChange, params: params as Record<string, unknown>, body, ...kind }, headers)
    const send = async <T>(...request: Parameters<typeof ask>) => (await ask(...request)).data as T
    return {
      one: (...more) => this.#element([...parts, ...more], headers, kind),
      withHeaders: (own) => this.#element(parts, { ...headers, ...own }, kind),
      inBackground: () => this.#element(parts, headers, { ...kind, inBackground: true }),
      forEverybody: () => this.#element(parts, headers, { ...kind, isForEverybody: true }),
      get: (params) => send('GET', params),
      getWithHeaders: <T>(params?: object) => ask('GET', params) as Promise<{ data: T, headers: globalThis.Headers }>,
      getCached: <T>(params: object = {}) => this.#cached<T>(url() + queryOf(params), () => send('GET', params)),
      ask: (body, params) => send('POST', params, body, false),
      post: (body, params) => send('POST', params, body),
      put: (body, params) => send('PUT', params, body),
      patch: (body, params) => send('PATCH', params, body),
      remove: (params, body) => send('DELETE', params, body),
    }
  }

  /** Every caller gets a copy, as some change their answer. */
  async #cached<T>(address: string, ask: () => Promise<unknown>): Promise<T> {
    const kept = this.#answers.get(address)
    if (kept) return structuredClone(await kept) as T

    const asked = ask()
    this.#answers.set(address, asked)
    try {
      return structuredClone(await asked) as T
    } catch (error) {
      if (this.#answers.get(address) === asked) this.#answers.delete(address)
      throw error
    }
  }

  /** If the session ends before the answer comes, the promise never settles, so nothing after it runs. */
  async #send(config: RequestConfig, own: Headers) {
    for (const handle of this.#requestHandlers) handle(config)

    const { url, method, params } = config
    const headers = { ...this.headers, ...own }
    const isForm = config.body instanceof FormData
    const body = isForm ? config.body as FormData : config.body === undefined ? undefined : JSON.stringify(config.body)
    if (config.isForEverybody) delete headers.authorization
    // For forms the browser sets this header itself, as it names the boundary between their parts.
    if (isForm) delete headers['Content-Type']
    const isOver = endOfSession()
    const answer: RestAnswer = { status: -1, data: undefined, config }
    let ok = false
    const end = endAfter(longestWait(body))
    try {
      const address = url + queryOf(params)
      const sent = takeAhead(address) ?? fetch(address, {
        method, headers, body, signal: end.signal,
        // `keepalive` lets a change finish although the member closes the page.
        keepalive: config.isChange && document.hidden && !isLarge(body),
      })
      if (config.isChange) this.#changes.add(sent)
      const received = await sent.finally(() => this.#changes.delete(sent))
      const content = await read(received)
      answer.status = received.status
      answer.headers = received.headers
      answer.data = content.data
      ok = content.ok
    } catch { /* No answer, or half of one: the status stays -1. */ }
    end.stop()
    if (!config.isForEverybody && isOver()) return new Promise<never>(() => {})

    if (ok) {
      const data = this.#responseHandlers.reduce((content, handle) => handle(content, answer), answer.data)
      return { data, headers: answer.headers }
    }
    for (const handle of this.#errorHandlers) handle(answer, headers)
    throw new ApiError(answer.status, answer)
  }
}
