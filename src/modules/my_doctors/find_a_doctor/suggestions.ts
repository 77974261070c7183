import { Orvia } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { toTitleCase } from '@/shared/filters/toTitleCase'
import type { DoctorSearchParams } from '@/shared/records/providerRecords'
import { serviceClient } from './engines'

export interface SearchSuggestion { id?: number | string | null, label: string, isSpeciality?: boolean, is_practice?: boolean, field?: string | null }

/** Suggestions of the platform's own search, with people's names in title case. */
export async function askPlatformSuggestions(text: string, request: DoctorSearchParams): Promise<SearchSuggestion[]> {
  const { commonUtils, doctorsService } = Orvia.services
  const found = await doctorsService.doctorTypeAheadSearchNew({ ...request, content: text })
  return commonUtils.createDataForTypeAheadSearchResultsProvider({
    specialities: found.specialities, results: found.results.map((one) => {
      const name = one.name || one.full_name || one.user?.full_name || ''
      return { ...one, id: (one.id as number | undefined) ?? one.result_object?.id, full_name: one.is_practice ? name : toTitleCase(name), profile_image: one.user?.profile_pic || one.profile_image }
    }),
  }) as SearchSuggestion[]
}

export async function askServiceSuggestions(text: string): Promise<SearchSuggestion[]> {
  const { data } = await Orvia.services.providerSearchService.getTypeahead({ search: text, client: serviceClient() })
  return recordsOf(data.providers?.search_as_you_type).map(({ field, id, text: label, type }) => ({
    id, field, label, isSpeciality: type === 'specialty' || type === 'alias', is_practice: type === 'practice',
  }))
}
