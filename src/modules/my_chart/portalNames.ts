/*
 * Gathers what the dialogs call the client and its portal; failing member settings are tolerated,
 * failing client features are not.
 */
import { Orvia } from '@/core/orvia'

export async function portalNames() {
  const { dynamicSettingsService } = Orvia.services
  const [{ mychart }, settings] = await Promise.all([
    dynamicSettingsService.clientFeatures(), dynamicSettingsService.memberDynamicSettings().catch(() => undefined),
  ])
  // "Lakeside" would give the long name "Lakeside MyChart"; an empty name leaves just "MyChart".
  const clientName = settings?.client_info?.display_name ?? ''
  return {
    clientName,
    myChartOrgNameLong: mychart?.mychart_org_name?.long_version || `${clientName} MyChart`.trim(),
    myChartOrgNameShort: mychart?.mychart_org_name?.short_version || 'MyChart',
    offersNoAccount: !!settings?.mychart_settings?.enable_mychart_modal_at_todo,
  }
}
