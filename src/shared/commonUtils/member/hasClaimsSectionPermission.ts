/*
 * One readable section of the three is enough, but only with the feature on; absent permissions
 * mean false.
 */
import type { KinfoldSectionPermissions } from '@/core/guard/sectionPermissions'

export const hasClaimsSectionPermission = (
  { claims, digitalWallet, myPolicy }: Partial<KinfoldSectionPermissions> = {}, featureEnabled?: boolean,
): boolean => !!featureEnabled && [claims, digitalWallet, myPolicy].some((section) => section?.read)
