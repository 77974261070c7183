import type { RouteState } from '@/core/routes'

export const core: RouteState[] = [
  // NOTE Clears every feature-flag override, sets one for each query parameter whose name ends a registered flag name, then goes to dashboard.
  { name: 'overrides', url: '/overrides/' },
  {
    name: 'high_volume_requests_error', url: '/high-volume-requests/?params', template: 'highVolumeRequestsErrorPage',
    controller: 'HighVolumeErrorCtrl',
  },
  // NOTE Developer catalogue: frame and index of its three child pages.
  { name: 'guides', url: '/guides/', controller: 'GuidesCtrl' },
  // NOTE Developer catalogue: the icon reference.
  { name: 'guides.icons', url: 'icons/' },
  // NOTE Developer catalogue: the dialogs.
  { name: 'guides.modals', url: 'modals/', controller: 'ModalsStaticCtrl' },
  // NOTE Developer catalogue: the components.
  { name: 'guides.components', url: 'components/', controller: 'ModalsStaticCtrl' },
]
