import { expect, test } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { pageOpens } from '@/core/guard/pathOpens'
import { hasStateAccess } from '@/core/guard/rights'
import { sectionPermissions } from '@/core/guard/sectionPermissions'
import { Orvia } from '@/core/orvia'
import { registerStates } from '@/core/router'
import { routes } from '@/routes'
import '@/services'
import { destinationOf } from './destinations'
import { firstReadableArea } from './firstReadableArea'
import type { ClientMenuItem, MenuItem } from './menuItem'
import { desktopList, mobileList } from './menuLists'
import { menuMergeDefaults } from './menuMergeDefaults'
import { viewerOf } from './menuSources'
import { mergeClientMenu } from './mergeClientMenuItem'
import { getStaticMenuItems } from './staticMenu'

const { KINFOLD_READ_PERMISSION, SECTIONS_MAP } = OV_CONSTANTS

registerStates(routes)

const cases = Object.entries(SECTIONS_MAP).flatMap(([name, section]) =>
  [false, true].map((isVelmont) => [name, isVelmont, section] as const))

test.each(cases)('who may read only "%s" finds where they start and no entry that is refused (Velmont: %s)', (_, isVelmont, section) => {
  const rights = sectionPermissions({ [section]: KINFOLD_READ_PERMISSION }, false)
  Orvia.rootScope.kinfoldSectionPermissions = rights
  const viewer = {
    ...viewerOf({
      settings: {
        my_benefits_section_id: 4, has_eligible_program_resources: true,
        client_info: { telemedicine_partners: [{ id: 1, name: 'nurse_line' }] },
        member_permissions: { journey_permission: true, kinfold_permission: true, rewards_permission: true, talk_to_counsellor_permission: true },
      },
      dashboard: { dashboard_visible_programs: [{}] },
    }, false),
    isVelmont, rights, hasPriceCompare: true, hasTalkToDoctor: true,
  }
  const items = getStaticMenuItems(viewer)
  const shown = [...mobileList(items), ...desktopList(items).flatMap((item) => [item, ...item.sub_items ?? []])]
  const pageOf = ({ default_sub_item_id, state }: MenuItem) => destinationOf(default_sub_item_id || state, viewer)?.state
  const refused = shown.filter((item) => {
    const page = pageOf(item)
    return page && !pageOpens(page)
  })
  expect(refused.map(({ id }) => id)).toEqual([])
  // A client allows its entries to the member, whoever acts for them.
  const allowed = Object.keys(menuMergeDefaults(viewer)).map((id) => ({ id, allowed_access: true }) as ClientMenuItem)
  const ofClient = mergeClientMenu(allowed, viewer).map(pageOf).filter((page) => !!page)
  expect(ofClient.filter((page) => !hasStateAccess(routes.find(({ name }) => name === page)!))).toEqual([])
  expect([undefined, 'dashboard', ...shown.map(pageOf)]).toContain(firstReadableArea(rights))
})
