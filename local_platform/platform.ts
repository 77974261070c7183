import { OV_CONSTANTS } from '@/core/constants'
import spanish from '@/core/texts/es.json'
import { calls } from './calls'
import { sampleMembers } from './members'
import type { SampleMember } from './members'
import { readOtherwise, writtenOtherwise } from './otherWays'
import { REFUSALS } from './refusals'

export interface PlatformRequest {
  method: string
  /** Without a leading "/". */
  path: string
  /** A key that came several times has the list of its values. */
  query: Record<string, string | string[]>
  headers: Record<string, string | undefined>
  /** Uploaded files are in it as the path that serves them. */
  body: Record<string, unknown>
}
export interface Reply { status: number, body: unknown, headers?: Record<string, string> }

/** What a handler gets: the request, the ids of its path in order, and who sent it. */
export interface Asked extends Omit<PlatformRequest, 'query'> {
  ids: string[]
  query: Record<string, string>
  /** Every value of a query key that may come several times. */
  every: (key: string) => string[]
  member: SampleMember
  /** Who acts for the member, if anybody does. */
  helper?: SampleMember
  platform: Platform
  /** The app's own origin, on which outside pages are played. */
  origin: string
}
/** The member whose records are looked up. */
export type Whose = Pick<Asked, 'member' | 'platform'>
export type Handler = (asked: Asked) => unknown
/** Endpoint key to one handler for each method. A handler returns the data, or throws a refusal. */
export type Handlers = Record<string, Partial<Record<'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE', Handler>>>

/** An answer without the `data` envelope. With a `Content-Type` it is a page or a file. */
export class Whole {
  constructor(readonly body: unknown, readonly status = 200, readonly headers: Record<string, string> = {}) {}
}
export class Refusal extends Error { constructor(readonly status: number, readonly body: unknown = {}) { super(String(status)) } }
/** Refuses a form, with messages by field. */
export const refuse = (refusals: Record<string, string[]>): never => { throw new Refusal(OV_CONSTANTS.settings.BAD_REQUEST, { data: refusals }) }

interface Override extends Partial<Reply> {
  key: string
  method?: string
  status: number
  delay?: number
  times?: number
  /** The request is carried out all the same; only its answer is lost. */
  isDone?: boolean
}

const { INVALID_TOKEN, NOT_FOUND } = OV_CONSTANTS.settings
const FIRST_OWN_ID = 7_000
const NOT_IMPLEMENTED = 501
/** `portal` and `app-portal` name the edition. */
const NEEDED_HEADERS = ['accept', 'portal', 'app-portal']
/** Content type of a plain HTML form, which sends none of the app's headers. */
const PLAIN_FORM = 'application/x-www-form-urlencoded'
/** Services beside the REST API need none of the app's headers, and answer without the `data` envelope. */
const SIDE_SERVICE = /^(nps|token-service|mf-connect)\//
const GRAPHQL_SERVICE = /^(\w+)\/graphql$/

const patterns = calls.map(([key, method, path, open]) => ({
  key, method, isOpen: !!open, ids: path.split('{').length, pattern: new RegExp(`^${path.replace(/\{\w+\}/g, '([^/]+)')}$`),
})).sort((a, b) => a.ids - b.ids)

/** The key of a GraphQL call is its service and operation: `pss.getProviders`. */
function callOf({ method, path, body }: PlatformRequest) {
  const service = GRAPHQL_SERVICE.exec(path)
  // `getConfig` is requested before sign-in, so it needs no session.
  if (service) return { key: `${service[1]}.${String(body.operationName)}`, isOpen: body.operationName === 'getConfig', pattern: GRAPHQL_SERVICE }
  return patterns.find((call) => call.method === method && call.pattern.test(path))
}

export const isSpanish = ({ headers }: Pick<PlatformRequest, 'headers'>) => !!headers['accept-language']?.startsWith('es')
const wordsOfApp: Record<string, string | undefined> = spanish
/** Translates with the app's own Spanish, so that both use the same words. `own` has texts that the app lacks or words differently. */
export const wordFor = (asked: Pick<PlatformRequest, 'headers'>, text: string, own: Record<string, string> = {}) =>
  isSpanish(asked) ? own[text] ?? wordsOfApp[text] ?? text : text

const inWordsFor = (asked: PlatformRequest, refusal: unknown): unknown =>
  JSON.parse(JSON.stringify(refusal), (key, text: unknown) => key && typeof text === 'string' ? wordFor(asked, text, REFUSALS) : text)

const last = (value: string | string[]) => [value].flat().at(-1)!

/** A small version of the platform's REST API, kept in memory. */
export class Platform {
  members = sampleMembers()
  tokens = new Map<string, SampleMember>()
  /** Names of helpers, by the token with which they act for a member. */
  readonly #helpers = new Map<string, string>()
  /** What areas keep in memory until the reset. */
  kept: Record<string, unknown> = {}
  /** Uploaded files, by the path that serves them. */
  readonly uploads = new Map<string, Blob>()
  readonly requests: (PlatformRequest & { key: string })[] = []
  #lastId = FIRST_OWN_ID
  readonly #overrides: Override[] = []

  constructor(readonly handlers: Handlers) {}

  reset() {
    this.members = sampleMembers()
    this.tokens.clear()
    this.kept = {}
    this.uploads.clear()
    this.requests.length = 0
    this.#lastId = FIRST_OWN_ID
    this.#overrides.length = 0
  }

  /** Overrides the next answers of an endpoint key; without `times`, all until the reset. */
  answerWith(override: Override) { this.#overrides.unshift(override) }

  signIn(member: SampleMember, helper?: SampleMember) {
    const token = crypto.randomUUID().replaceAll('-', '')
    this.tokens.set(token, member)
    if (helper) this.#helpers.set(token, helper.name)
    return token
  }

  /**
   * Also ends biometric sign-in and the member's sessions, even those where
   * they act for somebody else. Helpers of the member stay signed in.
   */
  setPassword(member: SampleMember, passwordHash: unknown) {
    member.passwordHash = String(passwordHash)
    delete member.touchId
    for (const [token, { name }] of this.tokens) {
      if ((this.#helpers.get(token) ?? name) === member.name) this.tokens.delete(token)
    }
  }

  /** An id for a record that a member adds. No sample has it, and it isn't reused. */
  newId() { return ++this.#lastId }

  /** What an area keeps for one member, made at its first use. */
  own<T>({ name }: SampleMember, key: string, make: () => T) { return (this.kept[`${key} of ${name}`] ??= make()) as T }

  whoAsks({ authorization = '' }: PlatformRequest['headers']) {
    const token = authorization.replace(/^(Token|Bearer) /, '')
    const member = this.tokens.get(token), helper = this.members.find(({ name }) => name === this.#helpers.get(token))
    // A helper's token ends once the member is removed from the family.
    return { member: helper && helper.name !== member?.family ? undefined : member, helper }
  }

  upload(file: File) {
    const address = `/uploads/${this.uploads.size + 1}/${encodeURIComponent(file.name)}`
    this.uploads.set(address, file)
    return address
  }

  serves = (path: string) => path.startsWith('v1.1/') || SIDE_SERVICE.test(path) || GRAPHQL_SERVICE.test(path)

  async handle(request: PlatformRequest): Promise<Reply> {
    const call = callOf(request)
    const key = call?.key ?? ''
    this.requests.push({ key, ...request })

    const isFromApp = !SIDE_SERVICE.test(request.path) && !request.headers['content-type']?.startsWith(PLAIN_FORM)
    const missing = isFromApp ? NEEDED_HEADERS.filter((name) => !request.headers[name]) : []
    if (missing.length) return { status: 400, body: { detail: `Missing headers: ${missing.join(', ')}` } }

    const override = this.#take(key, request.method)
    if (override) {
      if (override.delay) await new Promise((done) => setTimeout(done, override.delay))
      const { isDone, status, body, headers } = override
      if (isDone) await this.#answer(request, call)
      if (status > 0 && body !== undefined) return { status, body, headers }
      if (status !== 200) return { status, body: {} }
    }
    return this.#answer(request, call)
  }

  async #answer(request: PlatformRequest, call: ReturnType<typeof callOf>): Promise<Reply> {
    const key = call?.key ?? ''
    const { helper, member } = this.whoAsks(request.headers)
    if (!member && !call?.isOpen) return { status: INVALID_TOKEN, body: { detail: 'Invalid token.' } }
    const handler = this.handlers[key]?.[request.method as 'GET']
    // A known call without a handler is a 501: for a 404 the app would show "page not found".
    if (!handler) {
      const status = call ? NOT_IMPLEMENTED : NOT_FOUND
      return { status, body: { detail: `Nothing answers ${request.method} ${request.path}` } }
    }

    try {
      const ids = call!.pattern.exec(request.path)!.slice(1).map(decodeURIComponent)
      const query = Object.fromEntries(Object.entries(request.query).map(([name, value]) => [name, last(value)]))
      const every = (name: string) => [request.query[name] ?? []].flat()
      const data = await handler({
        ...request, ...member?.hasOtherWays && { body: readOtherwise(request.body, key) },
        query, every, ids, member: member!, helper, platform: this, origin: `http://${request.headers.host}`,
      }) ?? {}
      const isElsewhere = SIDE_SERVICE.test(request.path)
      const reply: Reply = data instanceof Whole ? data : { status: 200, body: isElsewhere ? data : { data } }
      if (!member?.hasOtherWays || isElsewhere || reply.headers?.['Content-Type']) return reply
      const times = this.requests.filter((one) => one.key === key && one.method === request.method).length
      return { ...reply, body: writtenOtherwise(reply.body, key, ids, times % 2 > 0) }
    } catch (error) {
      if (error instanceof Refusal) return { status: error.status, body: inWordsFor(request, error.body) }
      throw error
    }
  }

  #take(key: string, method: string) {
    const index = this.#overrides.findIndex((one) => one.key === key && (!one.method || one.method === method))
    const override = this.#overrides[index]
    if (override?.times !== undefined && --override.times <= 0) this.#overrides.splice(index, 1)
    return override
  }
}
