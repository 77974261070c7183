import { openAddressOnceKnown } from '@/core/native/openAddress'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'

/** Opens a page of the client's patient portal. Not every client has one. */
export async function openClientPortalLink(path?: string): Promise<void> {
  if (!path) throw new Error('The client has no such page.')
  const { dynamicSettingsService } = Orvia.services
  await openAddressOnceKnown(dynamicSettingsService.memberDynamicSettings()
    .then(({ client_info }) => client_info?.base_client_url && client_info.base_client_url + path))
}

/** `openClientPortalLink` for the app's own buttons, with an error dialog when it fails. */
export const visitClientPortal = (path?: string) => openClientPortalLink(path).catch(
  ({ status }: Partial<ApiError>) => { Orvia.services.commonUtils.openErrorModal(false, true, false, undefined, false, status) })
