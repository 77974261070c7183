import { openAddress } from '@/core/native/openAddress'
import { Orvia } from '@/core/orvia'

/** Opens a page of the client's patient portal. */
export async function openClientPortalLink(path?: string): Promise<void> {
  if (!path) throw new Error('The client has no such page.')
  const { client_info } = await Orvia.services.dynamicSettingsService.memberDynamicSettings()
  openAddress(`${client_info?.base_client_url ?? ''}${path}`)
}
