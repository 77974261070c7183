import type { ApiError } from '@/core/rest/client'
import { Orvia } from '@/core/orvia'

/** Any answer of the web portal, even an error, means that the member is online. */
export async function isUserOnline(): Promise<boolean> {
  try {
    await Orvia.services.accountsService.checkOnlineStatus()
    return true
  } catch (error) {
    return (error as ApiError).status !== -1
  }
}
