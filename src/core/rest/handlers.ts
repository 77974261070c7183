import type { GraphQLFailure } from '../graphql/graphQlService'
import { latestTarget } from '../guard/wantedPage'
import { Orvia } from '../orvia'
import { isAskingAgain, isAskingUnasked } from './askAgain'
import type { RestClient } from './client'
import { unwrapResponseEnvelope } from './envelope'
import { handleRestError } from './handleRestError'
import type { RestErrorResponse } from './handleRestError'
import { keepSessionAlive } from './keepSessionAlive'

const handle = (failed: RestErrorResponse, sent?: Record<string, string>) => {
  handleRestError(failed, sent?.authorization).catch(Orvia.services.commonUtils.captureException)
}

function graphQLFailed({ asked, graphQLErrors, networkError, operation }: GraphQLFailure) {
  const { apiName = 'federatedGraph' } = operation.context ?? {}
  if (!networkError) return console.error(`${graphQLErrors[0]?.message} error occurred in GraphQL API`)
  handle({
    type: 'GraphQL Error', status: networkError.statusCode,
    data: { errors: networkError.result?.errors?.[0], query: operation.query },
    config: { ...asked, url: `${apiName}:${operation.operationName}`, isChange: operation.query.trimStart().startsWith('mutation') },
  })
}

/** Handles rewards, failures and the length of the session for all requests of a REST client. */
export function handleAnswersOf(client: RestClient) {
  client.addFullRequestInterceptor((config) => {
    if (config.method === 'GET') config.fromState ??= latestTarget
    config.inBackground ||= isAskingAgain()
    config.isUnasked = isAskingUnasked()
  })
  client.addResponseInterceptor((body, { status, config }) => {
    void Orvia.services.throttle.trackEssentialApiStatus(config.url, status)
    keepSessionAlive()
    return unwrapResponseEnvelope(body)
  })
  // A refusal, too, can carry rewards that the member has earned. They are announced here.
  client.addErrorInterceptor(({ data }) => { unwrapResponseEnvelope(data) })
  client.addErrorInterceptor(handle)
}

export function installRestHandlers() {
  const { $apolloClient, cacheService, Divurodarez } = Orvia.services
  handleAnswersOf(Divurodarez)
  $apolloClient.setErrorInterceptor(graphQLFailed)
  Orvia.listen('languageChanged', () => cacheService.clearCache())
}
