/**
 * Prefers the provider's own phone, then the first practice phone that isn't empty, then the
 * fallback. An empty text counts as missing in the first two.
 */
interface ProviderPhones {
  providerPhone?: string | null
  practiceLocations?: { practicePhone?: string | null }[] | null
  fallbackPhoneNumber?: string | null
}

export const getProviderPracticePhoneNumber = (
  { providerPhone, practiceLocations, fallbackPhoneNumber }: ProviderPhones,
): string | null | undefined =>
  providerPhone || practiceLocations?.find(({ practicePhone }) => practicePhone)?.practicePhone || fallbackPhoneNumber
