import { OV_CONSTANTS } from '@/core/constants'
import type { RouteState, TemplateKey } from '@/core/routes'
import { overrideFlags } from './forward'

const gallery = {
  guides: 'modules/guides/guides', guidesIcons: 'modules/guides/icons', guidesModals: 'modules/guides/modals',
  guidesComponents: 'modules/guides/components', guidesBench: 'modules/guides/bench/bench',
}
Object.assign(OV_CONSTANTS.templateUrls, gallery)
const page = (name: keyof typeof gallery) => name as TemplateKey

export const core: RouteState[] = [
  { name: 'overrides', url: '/overrides/', redirectTo: overrideFlags },
  {
    name: 'high_volume_requests_error', url: '/high-volume-requests/?params', template: 'highVolumeRequestsErrorPage',
    controller: 'HighVolumeErrorCtrl',
  },
  // The component gallery, with three pages of its own.
  { name: 'guides', url: '/guides/', template: page('guides'), controller: 'GuidesCtrl' },
  { name: 'guides.icons', url: 'icons/', template: page('guidesIcons') },
  { name: 'guides.modals', url: 'modals/', template: page('guidesModals'), controller: 'ModalsStaticCtrl' },
  {
    name: 'guides.components', url: 'components/?bench', controller: 'ModalsStaticCtrl',
    template: ({ bench }) => page(bench ? 'guidesBench' : 'guidesComponents'),
  },
]
