import { OV_CONSTANTS } from '@/core/constants'
import { calls } from './calls'
import { sampleMembers } from './members'
import type { SampleMember } from './members'

export interface PlatformRequest {
  method: string
  /** Without a leading "/". */
  path: string
  query: Record<string, string>
  headers: Record<string, string | undefined>
  body: Record<string, unknown>
}
export interface Reply { status: number, body: unknown }

/** What a handler gets: the request, the ids of its path in order, and who asks. */
export interface Asked extends PlatformRequest { ids: string[], member: SampleMember, platform: Platform }
export type Handler = (asked: Asked) => unknown
/** Endpoint key to one handler for each method. A handler returns the data, or throws a refusal. */
export type Handlers = Record<string, Partial<Record<'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE', Handler>>>

/** An answer that goes out as it stands, without the envelope. */
export class Whole { constructor(readonly body: unknown, readonly status = 200) {} }
export class Refusal extends Error { constructor(readonly status: number, readonly body: unknown = {}) { super(String(status)) } }

interface Override { key: string, method?: string, status: number, body?: unknown, delay?: number, times?: number }

const { INVALID_TOKEN, NOT_FOUND } = OV_CONSTANTS.settings
const NOT_IMPLEMENTED = 501
/** Calls that need no session. */
const OPEN = new Set([
  'anonymous_settings', 'login', 'two_factor_auth', 'jwtLogin', 'guest_login', 'recaptcha_verification', 'forgot_password',
  'reset_confirm_user', 'reset_password', 'validate_common_password', 'member_account_verify', 'member_account_token_verify',
  'member_account_delete', 'send_verification_email', 'state_options', 'gender_choices', 'reg_code_check',
  'verify_signup_allowed', 'client_code_check', 'validate_address', 'onboarding_first_page_validate', 'verify_ssn',
  'two_factor_generation_registration', 'two_factor_authentication_registration', 'register', 'verify_minor_token',
  'minor_set_password', 'sendSMSRequest', 'verifySMSOtp', 'saveUserData', 'email_update.verify', 'validate_email', 'valdate_phonenumber', 'check_app_status', 'logout',
])
/** Every request of the app names its edition. */
const NEEDED_HEADERS = ['accept', 'portal', 'app-portal']

const patterns = calls.map(([key, method, path]) => ({
  key, method, fixed: !path.includes('{'), pattern: new RegExp(`^${path.replace(/\{\w+\}/g, '([^/]+)')}$`),
})).sort((a, b) => Number(b.fixed) - Number(a.fixed))

/** The platform's REST API in small, with sample members, kept in memory. */
export class Platform {
  members = sampleMembers()
  tokens = new Map<string, SampleMember>()
  /** Whatever an area keeps for the session of this process. */
  kept: Record<string, unknown> = {}
  readonly requests: (PlatformRequest & { key: string })[] = []
  readonly #overrides: Override[] = []

  constructor(readonly handlers: Handlers) {}

  reset() {
    this.members = sampleMembers()
    this.tokens.clear()
    this.kept = {}
    this.requests.length = 0
    this.#overrides.length = 0
  }

  /** The next answers of an endpoint key; without `times`, all until the reset. */
  answerWith(override: Override) { this.#overrides.unshift(override) }

  signIn(member: SampleMember) {
    const token = crypto.randomUUID().replaceAll('-', '')
    this.tokens.set(token, member)
    return token
  }

  async handle(request: PlatformRequest): Promise<Reply> {
    const call = patterns.find(({ method, pattern }) => method === request.method && pattern.test(request.path))
    const key = call?.key ?? ''
    this.requests.push({ key, ...request })

    const missing = NEEDED_HEADERS.filter((name) => !request.headers[name])
    if (missing.length) return { status: 400, body: { detail: `Missing headers: ${missing.join(', ')}` } }

    const override = this.#take(key, request.method)
    if (override) {
      if (override.delay) await new Promise((done) => setTimeout(done, override.delay))
      if (override.status > 0 && override.body !== undefined) return { status: override.status, body: override.body }
      if (override.status !== 200) return { status: override.status, body: {} }
    }

    const member = this.tokens.get(request.headers.authorization?.replace(/^Token /, '') ?? '')
    if (!member && !OPEN.has(key)) return { status: INVALID_TOKEN, body: { detail: 'Invalid token.' } }
    const handler = this.handlers[key]?.[request.method as 'GET']
    // A call that the app makes but nobody here answers yet is no missing page.
    if (!handler) {
      const status = call ? NOT_IMPLEMENTED : NOT_FOUND
      return { status, body: { detail: `Nothing answers ${request.method} ${request.path}` } }
    }

    try {
      const ids = call!.pattern.exec(request.path)!.slice(1).map(decodeURIComponent)
      const data = await handler({ ...request, ids, member: member!, platform: this })
      return data instanceof Whole ? { status: data.status, body: data.body } : { status: 200, body: { data: data ?? {} } }
    } catch (error) {
      if (error instanceof Refusal) return { status: error.status, body: error.body }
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
