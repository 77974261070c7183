/*
 * Maps the address that overrides feature flags, which redirects to the dashboard, and the nested
 * pages of the component gallery.
 */
import type { RouteState } from '@/core/routes'
import { overrideFlags } from './forward'

/**
 * A dot in a name makes a child of `guides`, whose address is added to the parent's: 'icons/'
 * opens at /guides/icons/.
 */
export const core = [
  { name: 'overrides', url: '/overrides/', redirectTo: overrideFlags },
  // The component gallery, with three pages of its own.
  { name: 'guides', url: '/guides/', template: 'guides', controller: 'GuidesCtrl' },
  { name: 'guides.icons', url: 'icons/', template: 'guidesIcons' },
  { name: 'guides.modals', url: 'modals/', template: 'guidesModals', controller: 'ModalsStaticCtrl' },
  {
    name: 'guides.components', url: 'components/?bench', controller: 'ModalsStaticCtrl',
    // A non-empty value picks the bench, so `?bench=false` does too, being a string.
    template: ({ bench }) => (bench ? 'guidesBench' : 'guidesComponents'),
  },
] as const satisfies readonly RouteState[]
