import type { ClientConfigurations, ClientFeatures, MemberSettings } from '@/core/settings/records'
import type { ClientMenuItem } from '@/shared/menu/menuItem'
import type { SampleMember } from './members'

interface Organisation {
  settings?: Partial<MemberSettings>
  client_info?: MemberSettings['client_info']
  member_permissions?: MemberSettings['member_permissions']
  configurations?: Partial<ClientConfigurations>
  features?: Partial<ClientFeatures>
}

/** A menu of the organisation's own, with an entry of every kind. */
const menu: ClientMenuItem[] = [
  {
    id: 'my-health-item', title: 'Health', translated_title: 'Salud', dashboard_order: 1, order: 2, platform: 'both',
    icon: 'heartbeat',
    sub_items: [
      {
        id: 'labs-subitem', title: 'Test Results', translated_title: 'Resultados', subitem_visible_in_mobile: true,
        icon: 'beaker', dashboard_order: 4,
      },
      { id: 'allergies-subitem', title: 'Allergies', translated_title: 'Alergias' },
    ],
  },
  {
    id: 'dashboard-item', title: 'Home', translated_title: 'Inicio', allowed_access: true, order: 1,
    platform: 'desktop', icon: 'location-home',
  },
  {
    id: 'medicine-item', title: 'Pharmacy', translated_title: 'Farmacia', dashboard_order: 2, order: 3,
    platform: 'both', icon: 'pills',
    default_sub_item_id: 'pharmacies',
  },
  {
    id: 'knowledge-center-subitem', title: 'Benefits Guide', title_mobile: 'Guide',
    translated_title: 'Guía de beneficios',
    allowed_access: true, external_link: 'https://www.tarrow.example/benefits/', dashboard_order: 3, order: 4,
    platform: 'both', icon: 'books',
  },
  {
    id: 'settings-item', title: 'Settings', translated_title: 'Ajustes', dashboard_order: 5, order: 6,
    platform: 'both', icon: 'settings',
  },
  {
    id: 'program-item', title: 'Programs Opening in May', allowed_access: true, click_disabled: true,
    dashboard_order: 6, order: 5,
    platform: 'both', icon: 'programs',
  },
  // Needs `allowed_access`, and has none.
  { id: 'navigator', title: 'Way Finding', dashboard_order: 7, order: 7, platform: 'both', icon: 'location-navigator' },
  // The app knows no such entry.
  {
    id: 'parking-permits', title: 'Parking Permits', allowed_access: true, dashboard_order: 8, order: 8,
    platform: 'both', icon: 'car',
  },
]

const organisations: Record<string, Organisation> = {
  chart: { settings: { is_mychart_integration_enabled: true } },
  alma: { client_info: { kinfold_term: 'Circle' }, settings: { display_commitment_form: true } },
  menu: {
    client_info: {
      name: 'tarrow_logistics', display_name: 'Tarrow Logistics', way_finding: true,
      disable_claims_financials_page: true,
    },
    member_permissions: { points_permission: false },
    configurations: { is_menu_config_enabled: true, menu_config: menu, dashboard_tile_count: 2 },
    features: { hero_carousel_slide_interval: 0 },
  },
}

export function memberSettingsOf({ name }: SampleMember, settings: MemberSettings): MemberSettings {
  const { client_info, member_permissions, settings: own } = organisations[name] ?? {}
  return {
    ...settings, ...own, client_info: { ...settings.client_info, ...client_info },
    member_permissions: { ...settings.member_permissions, ...member_permissions },
  }
}
export const configurationsOf = ({ name }: SampleMember, general: ClientConfigurations): ClientConfigurations =>
  ({ ...general, ...organisations[name]?.configurations })
export const featuresOf = ({ name }: SampleMember, general: ClientFeatures): ClientFeatures =>
  ({ ...general, ...organisations[name]?.features })
