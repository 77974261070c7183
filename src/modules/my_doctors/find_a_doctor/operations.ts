/*
 * Holds the GraphQL texts for the provider search service and sends them through one shared
 * function, `ask`. The searches return the answer inside `data`, while the two detail queries go
 * through `detail`, which unwraps the record. Apart from `interacted`, which hands its request to
 * `sendQuietly`, failures are left to the caller.
 */
import { Orvia } from '@/core/orvia'
import { sendQuietly } from '@/core/sending/sending'
import { asListed } from '@/core/texts/contains'
import type { FacilityRecord, HybridDetail, ProviderRecord } from '@/shared/records/providerRecords'
import type {
  ProviderSearchResponse, PssDetailQuery, PssProviderResult, PssQuery, PssTypeaheadResponse,
} from '@/shared/records/providerSearch'

/** Failures open no error page: the caller handles them. An answer without data counts as no results. */
async function ask<Data>(operationName: string, query: string, variables: Record<string, unknown>) {
  // The client is looked up at each call, not on import. The mutation of `interacted` passes
  // through here as well, so changes to the context affect it, too.
  const { data } = await Orvia.services.$apolloClient.query<Data | null>({
    query, operationName, variables, context: { apiName: 'pss', inBackground: true },
  })
  // The empty object lets callers take `providers` out of `data` and get undefined; with null,
  // that would throw.
  return { data: data ?? {} as Data }
}

/**
 * `ProviderSearchService.getConfig` doesn't wait for this answer and uses just its failure, for
 * reporting.
 */
export const getConfig = (appPortal: string) =>
  ask('getConfig', 'query getConfig($appPortal: String!) { config(appPortal: $appPortal) { id } }', { appPortal })

/**
 * A field that isn't selected here is missing from the results, even if its type declares it.
 * `askService` needs `total_count` and `filter_values` for paging and filters, and the urgent care
 * merge needs `id` and `content`.
 */
export const getProviders = (search: PssQuery): Promise<ProviderSearchResponse> => ask('getProviders', `
  query getProviders($search: ProviderSearch!) {
    providers(search: $search) {
      total_count
      filter_values { field values { value } }
      results {
        id npi type is_practice content facility_id phone patients_favorite pcp
        name { given family }
        qualification { display }
        specialty { display system }
        location {
          address { name line city state postalCode }
          position { lat lon }
          telecom { system value }
          distanceInMiles
        }
        photo { url }
        next_available_slot { start }
        bookable { online }
        insurance_plan { plan { identifier { value } network { display } } }
      }
    }
  }`, { search: { ...search, search: asListed(search.search) } })

/**
 * Selects suggestions instead of results; the empty `search_as_you_type` is added here, so callers
 * pass just the client and the text.
 */
export const getTypeahead = (search: Pick<PssQuery, 'client' | 'search'>): Promise<PssTypeaheadResponse> =>
  ask('getTypeahead', `
  query getTypeahead($search: ProviderSearch!) {
    providers(search: $search) { search_as_you_type { id text type field } }
  }`, { search: { ...search, search: asListed(search.search), search_as_you_type: {} } })

// These queries select no fields, so the service leaves out unknown values instead of returning null.
const detail = async <Detail>(kind: 'provider' | 'facility', operationName: string, search: PssDetailQuery) => {
  // `kind` is both the field in the query and the key in the answer, so the two must stay the same
  // word.
  const { data } = await ask<Record<typeof kind, Detail | null>>(
    operationName, `query ${operationName}($search: ProviderDetail!) { ${kind}(search: $search) }`, { search })
  // May be null or, after an answer without data, undefined, whatever `Detail` promises.
  return data[kind]
}
export const getProviderDetails = (search: PssDetailQuery) =>
  detail<HybridDetail<ProviderRecord>>('provider', 'getProviderDetails', search)
export const getFacilityDetails = (search: PssDetailQuery) =>
  detail<HybridDetail<FacilityRecord>>('facility', 'getFacilityDetails', search)

/** Reports an opened result, which the service then ranks higher. */
export const interacted = ({ id, type }: PssProviderResult) => sendQuietly(ask(
  'interacted', 'mutation interacted($id: ID!, $type: String) { interacted(id: $id, type: $type) }', { id, type }))
