export interface ProviderPlans {
  insurance_plan?: {
    plan?: { identifier?: { value?: string }[], network?: { display?: string }[] }[]
  }[]
}
interface TierData { tier: 1 | 2 | '', network_type: 'In Network' | 'Out of Network' | '' }

/** How the member's plan treats a provider; empty where the provider's record does not say. */
export function getTiersData({ insurance_plan }: ProviderPlans): TierData {
  const plan = insurance_plan?.[0]?.plan?.[0]
  const tier = plan?.identifier?.[0]?.value
  const network = plan?.network?.[0]?.display
  return {
    tier: tier ? tier === 'Tier2' ? 2 : 1 : '',
    network_type: network ? network.includes('Brook-Network') ? 'In Network' : 'Out of Network' : '',
  }
}
