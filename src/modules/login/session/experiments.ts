/*
 * Sends the events of a trial experiment and, if the GraphQL service is registered, provokes an
 * error there to see that it gets reported. The feature flags choose the variant and the error to
 * simulate.
 */
import { Orvia } from '@/core/orvia'

/** Registered by the views from outside packages, if the build has them. */
const GRAPHQL_SERVICE = 'UIToolKit/GraphQLService'
interface GraphQLRehearsal { simulateError(name: string | null): Promise<{ data: { simulateError: string } }> }

/** Runs experiments that change nothing for members: they only check whether reporting works. */
export async function reportExperiments() {
  const { $featureFlags, mixPanelService } = Orvia.services
  const flags = $featureFlags.fetchedFeatureFlags
  mixPanelService.trackEvent('NoOp Experiment')
  mixPanelService.trackEvent('$experiment_started', {
    'Experiment name': 'NOOP Experiment', 'Variant name': flags.noopExperiment ? 'variant' : 'control',
  })
  // `rehearseGraphQLError` relies on this check, as it uses the service without testing for it.
  if (GRAPHQL_SERVICE in Orvia.services) await rehearseGraphQLError(flags.simulateGqlError)
}

async function rehearseGraphQLError(name?: string | null) {
  const { commonUtils, mixPanelService } = Orvia.services
  const service = (Orvia.services as unknown as Record<string, GraphQLRehearsal>)[GRAPHQL_SERVICE]!
  try {
    // A missing flag, an empty one and 'NONE' all become null, for which the answer 'OK' is
    // expected.
    const { data } = await service.simulateError(!name || name === 'NONE' ? null : name)
    if (data.simulateError !== 'OK') mixPanelService.trackEvent('GraphQL Experiment - Data Mismatch')
  } catch (error) {
    // The error stops here, so a simulated failure doesn't reject `reportExperiments`.
    commonUtils.captureException(error)
    mixPanelService.trackEvent('GraphQL Experiment - Simulated Error', { message: (error as Error).message })
  }
}
