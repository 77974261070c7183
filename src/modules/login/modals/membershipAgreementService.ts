/*
 * Fetches the link to a member's document of a given type, as a background request, for dialogs
 * such as the commitment form. The answer as a whole may be null, so callers have to check it
 * before they read `document`.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

export class MembershipAgreementService {
  constructor(private services: Services) {}

  /** `document` is the address of the PDF; empty when there is none. */
  getDocumentLink = (query: { document_type: string }) =>
    this.services.Divurodarez.one(OV_CONSTANTS.APIUrls.endpoints.client_document).inBackground().get<{ document?: string } | null>(query)
}

declare module '@/core/orvia' {
  interface Services { membershipAgreementService: MembershipAgreementService }
}
Orvia.service('membershipAgreementService', (services) => new MembershipAgreementService(services))
