import type { KinfoldSectionPermissions } from '@/core/guard/sectionPermissions'

/** Whether the acting member may see any part of the claims section. */
export const hasClaimsSectionPermission = (
  { claims, digitalWallet, myPolicy }: Partial<KinfoldSectionPermissions> = {}, featureEnabled?: boolean,
): boolean => !!featureEnabled && [claims, digitalWallet, myPolicy].some((section) => section?.read)
