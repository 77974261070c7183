import { configConstant } from '../environment'
import { latestTarget } from '../guard/wantedPage'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'
import { isAskingAgain, isAskingUnasked } from '../rest/askAgain'
import { ApiError, RestClient } from '../rest/client'

const endpoints = {
  config: configConstant.CONFIG_GRAPHQL_URL,
  fhir: configConstant.FHIR_GRAPHQL_URL,
  pss: configConstant.PSS_GRAPHQL_URL,
  rest: configConstant.BASE_API_URL.replace(/\/?$/, '/'),
  /** A host that can't exist, to simulate a lost connection. */
  networkError: 'https://network-error.invalid/',
}

interface GraphQLOperation {
  query: string
  operationName: string
  variables?: Record<string, unknown>
  /** Without `apiName` the operation goes to the federated graph. `inBackground`: a failure opens no error page. */
  context?: { apiName?: keyof typeof endpoints, inBackground?: boolean }
}
interface GraphQLAnswer { data?: unknown, errors?: { message: string }[] }

export class GraphQLFailure extends Error {
  readonly networkError?: { statusCode: number, result?: GraphQLAnswer }
  /** HTTP status, as in `ApiError`. Absent when the service answered with errors. */
  readonly status?: number
  constructor(
    readonly operation: GraphQLOperation, readonly graphQLErrors: { message: string }[] = [], failed?: ApiError,
    readonly asked?: { fromState?: string, inBackground?: boolean, isUnasked?: boolean },
  ) {
    super(graphQLErrors[0]?.message ?? failed?.message)
    this.name = 'GraphQLFailure'
    if (!failed) return
    this.status = failed.status
    this.networkError = { statusCode: failed.status, result: failed.response.data as GraphQLAnswer }
  }
}
type ErrorInterceptor = (failure: GraphQLFailure) => void

export class GraphQLService {
  constructor(private services: Services) {}
  readonly #interceptors: ErrorInterceptor[] = []

  setErrorInterceptor(interceptor: ErrorInterceptor) { this.#interceptors.push(interceptor) }
  removeErrorInterceptor(interceptor: ErrorInterceptor) {
    const index = this.#interceptors.indexOf(interceptor)
    if (index >= 0) this.#interceptors.splice(index, 1)
  }

  /** Sends a query or a mutation. Rejects with a `GraphQLFailure`, which the interceptors get first. */
  async query<T>(operation: GraphQLOperation): Promise<{ data: T }> {
    const { context, ...body } = operation
    // Read these now: they may have changed by the time the request fails.
    const asked = { fromState: latestTarget, inBackground: context?.inBackground || isAskingAgain(), isUnasked: isAskingUnasked() }
    const baseUrl = context?.apiName ? endpoints[context.apiName] : configConstant.GRAPHQL_URL
    const request = Object.assign(new RestClient(), { baseUrl }).one().withHeaders(this.services.Divurodarez.headers)
    try {
      const { data, errors } = await request.post<GraphQLAnswer>(body)
      if (errors?.length) throw new GraphQLFailure(operation, errors)
      return { data: data as T }
    } catch (error) {
      const failure = error instanceof ApiError
        ? new GraphQLFailure(operation, undefined, error, asked) : error as GraphQLFailure
      for (const tell of [...this.#interceptors]) tell(failure)
      throw failure
    }
  }
}

declare module '../orvia' {
  interface Services { $apolloClient: GraphQLService }
}
Orvia.service('$apolloClient', (services) => new GraphQLService(services))
