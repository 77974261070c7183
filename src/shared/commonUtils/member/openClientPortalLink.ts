import { openAddressOnceKnown } from '@/core/native/openAddress'
import { Orvia } from '@/core/orvia'

/** Opens a page of the client's patient portal. Not every client has one. */
export async function openClientPortalLink(path?: string): Promise<void> {
  if (!path) throw new Error('The client has no such page.')
  const { dynamicSettingsService } = Orvia.services
  dynamicSettingsService.forgetFailures()
  await openAddressOnceKnown(dynamicSettingsService.memberDynamicSettings()
    .then(({ client_info }) => client_info?.base_client_url && client_info.base_client_url + path))
}
