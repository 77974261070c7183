import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { GraphQLFailure } from '@/core/graphql/graphQlService'
import { ApiError } from '@/core/rest/client'
import type { AllergiesReply, AllergyBody, AllergyFilterPayload } from '../settings/allergies/allergiesService'
import type { ClinicalSummarySections } from './clinical_summary/clinicalSummary'
import type { NewVitals } from './clinicalSummaryService'
import type { MemberDiagnosisBody } from './myHealthService'

const { BAD_REQUEST } = OV_CONSTANTS.settings

/** Health records from the service that newer clients use in place of the platform's own. */
export class HealthDataService {
  constructor(private services: Services) {}

  /** Failures become an `ApiError`, as in the platform's own calls. Errors in an answer count as status 400. */
  #ask<T>(operationName: string, query: string, variables?: Record<string, unknown>, inBackground = false): Promise<{ data: T }> {
    return this.services.$apolloClient.query<T>({ operationName, query, variables, context: { apiName: 'fhir', inBackground } })
      .catch(({ graphQLErrors, networkError }: GraphQLFailure) => {
        const { result, statusCode: status } = networkError
          ?? { statusCode: BAD_REQUEST, result: { data: graphQLErrors.map(({ message }) => message) } }
        throw new ApiError(status, { status, data: result, config: { url: operationName, method: 'POST', params: {} } })
      })
  }

  getHealthSummary = (inBackground = false) => this.#ask<{ summary: Partial<ClinicalSummarySections> }>(
    'HealthSummary', 'query HealthSummary { summary }', undefined, inBackground)
  getAllergyIntolerances = (filter: AllergyFilterPayload) => this.#ask<{ allergyIntolerances: AllergiesReply }>(
    'AllergyIntolerances', 'query AllergyIntolerances($filter: JSON) { allergyIntolerances(filter: $filter) }', { filter }, true,
  ).then(({ data }) => data.allergyIntolerances)
  /** Takes texts where the platform's own call takes ids. */
  addAllergyIntolerance = (allergy: AllergyBody) => this.#add('AddAllergyIntolerance', 'addAllergyIntolerance', allergy)
  addVitals = (results: NewVitals['results']) => this.#add('AddVitals', 'addVitals', results)
  addDiagnosis = (diagnosis: Omit<MemberDiagnosisBody, 'diagnose'> & { diagnose: string }) =>
    this.#add('AddDiagnosis', 'addDiagnosis', diagnosis)
  #add = (name: string, field: string, input: unknown) =>
    this.#ask(name, `mutation ${name}($input: JSON!) { ${field}(input: $input) }`, { input })
}

declare module '@/core/orvia' {
  interface Services { 'HealthData/HealthDataService': HealthDataService }
}
Orvia.service('HealthData/HealthDataService', (services) => new HealthDataService(services))
