import type { RouteState } from '@/core/routes'
import { overrideFlags } from './forward'

export const core: RouteState[] = [
  { name: 'overrides', url: '/overrides/', redirectTo: overrideFlags },
  {
    name: 'high_volume_requests_error', url: '/high-volume-requests/?params', template: 'highVolumeRequestsErrorPage',
    controller: 'HighVolumeErrorCtrl',
  },
  // The component gallery, with three pages of its own.
  { name: 'guides', url: '/guides/', controller: 'GuidesCtrl' },
  { name: 'guides.icons', url: 'icons/' },
  { name: 'guides.modals', url: 'modals/', controller: 'ModalsStaticCtrl' },
  { name: 'guides.components', url: 'components/', controller: 'ModalsStaticCtrl' },
]
