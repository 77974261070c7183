import { latestTarget } from '../guard'
import type { GraphQLFailure } from '../graphql/graphQlService'
import { Orvia } from '../orvia'
import { unwrapResponseEnvelope } from './envelope'
import { handleRestError } from './handleRestError'
import type { RestErrorResponse } from './handleRestError'
import { keepSessionAlive } from './keepSessionAlive'

const handle = (failed: RestErrorResponse) => {
  handleRestError(failed).catch(Orvia.services.commonUtils.captureException)
}

function graphQLFailed({ graphQLErrors, networkError, operation }: GraphQLFailure) {
  if (!networkError) return console.error(`${graphQLErrors[0]?.message} error occurred in GraphQL API`)
  handle({
    type: 'GraphQL Error', status: networkError.statusCode,
    data: { errors: networkError.result?.errors?.[0], query: operation.query },
    config: {
      url: `${operation.context?.apiName ?? 'federatedGraph'}:${operation.operationName}`,
      inBackground: operation.context?.inBackground,
    },
  })
}

/** What happens to every request and answer of the platform's API. */
export function installRestHandlers() {
  const { $apolloClient, cacheService, Divurodarez, throttle } = Orvia.services

  Divurodarez.addFullRequestInterceptor((config) => { if (config.method === 'GET') config.fromState ??= latestTarget })
  Divurodarez.addResponseInterceptor((body, { status, config }) => {
    void throttle.trackEssentialApiStatus(config.url, status)
    keepSessionAlive()
    return unwrapResponseEnvelope(body)
  })
  // A refusal, too, can carry what the member has earned.
  Divurodarez.addErrorInterceptor(({ data }) => { unwrapResponseEnvelope(data) })
  Divurodarez.addErrorInterceptor(handle)
  $apolloClient.setErrorInterceptor(graphQLFailed)
  Orvia.listen('languageChanged', () => cacheService.clearCache())
}
