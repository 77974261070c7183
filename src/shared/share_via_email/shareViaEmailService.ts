import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

interface SharedDocument { email_id: string, content_key: string, language: string }

export class ShareViaEmailService {
  constructor(private services: Services) {}

  /** The server sends the document. `authToken` may belong to a flow that runs before sign-in. */
  shareViaEmail = (body: SharedDocument, authToken: string) => this.services.Divurodarez
    .one(OV_CONSTANTS.APIUrls.endpoints.share_via_email)
    .withHeaders({ authorization: `Token ${authToken}` })
    .post(body)
}

declare module '@/core/orvia' {
  interface Services { shareViaEmailService: ShareViaEmailService }
}
Orvia.service('shareViaEmailService', (services) => new ShareViaEmailService(services))
