interface Answer { specialities?: { name: string }[], results?: { full_name: string }[] }
interface ProviderSuggestion { label: string, isSpeciality?: true, [field: string]: unknown }

/** Specialities and providers as one list, in the order of the answer's keys. */
export const createDataForTypeAheadSearchResultsProvider = (answer: Answer): ProviderSuggestion[] =>
  Object.keys(answer).flatMap((key): ProviderSuggestion[] => {
    if (key === 'specialities') {
      return answer.specialities?.map((one) => ({ ...one, isSpeciality: true, label: one.name })) ?? []
    }
    return key === 'results' ? answer.results?.map((one) => ({ ...one, label: one.full_name })) ?? [] : []
  })
