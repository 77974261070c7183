/*
 * Builds the entries for program resources, for benefits with wellness, and for the demo programs.
 * The first and the last share the title "Programs" but never appear together, because one
 * requires that the viewer isn't a demo and the other that it is. My Benefits is different in
 * kind: it joins two section rights under one parent and changes its shape on narrow screens.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { translate } from '@/core/texts/texts'
import type { MenuItem, Viewer } from '../menuItem'
import { hasSectionPermission } from '../sectionRights'
import { BOTH, clicked } from './shared'

const { ROUTE_STATES: S } = OV_CONSTANTS

/**
 * Has no sub-entries, so the parent itself lists the states that belong to it.
 */
export const programs = ({ hasProgramResources, isDemo }: Viewer): MenuItem => ({
  id: 'program-item', title: translate('Programs'), state: 'goToProgramResources',
  permission: !isDemo && hasProgramResources,
  select: [S.PROGRAMS_RESOURCE_CATEGORY_LIST, S.PROGRAM_RESOURCES, S.PROGRAM_RESOURCES_CATEGORY_LIST],
  order: 14, order_mobile: 11, platform: BOTH, icon: 'programs', mixpanel_event: clicked('Programs'),
})

export function myBenefits(viewer: Viewer): MenuItem {
  // Either right is enough for the parent, and each one controls its own sub-entry.
  const hasBenefits = hasSectionPermission(viewer, 'my-benefits')
  const hasWellness = hasSectionPermission(viewer, 'wellness-programs')
  // Benefits win for the target and wellness wins for the icon. With both rights the entry opens
  // `knowledgeCenterMyBenefits` under the `wellness` icon; with wellness alone it opens
  // `programs`, and with benefits alone the icon is `categorize-benefits`. The benefits sub-entry
  // has the parent's mobile place, 12, and wellness follows at 13, so the tiles stand where the
  // parent would have been.
  return {
    id: 'my-benefits-item', title: translate('My Benefits'),
    state: hasBenefits ? 'knowledgeCenterMyBenefits' : 'programs', permission: hasBenefits || hasWellness,
    // Its sub-entries replace it on narrow screens, as tiles of their own.
    hidden: viewer.isMobileView,
    order: 13, order_mobile: 12, platform: BOTH, icon: hasWellness ? 'wellness' : 'categorize-benefits',
    desktop_icon: 'wellness', mixpanel_event: 'Menu - Benefits',
    sub_items: [
      {
        id: 'benefits-item', title: translate('View My Benefits'), title_mobile: translate('Benefits'),
        state: 'knowledgeCenterMyBenefits', select: [S.KNOWLEDGE_CENTER_BENEFITS, S.KNOWLEDGE_CENTER_ARTICLE],
        hidden: !hasBenefits, show_in_mobile: hasBenefits, main_menu_hidden: viewer.isDashboard, order_mobile: 12,
        icon: 'categorize-benefits',
      },
      {
        id: 'wellness-programs-item', title: translate('Wellness Program'), title_mobile: translate('Wellness'),
        state: 'programs',
        select: [S.FEATURE_DETAIL, S.AFFIDAVIT, S.PROGRAM_DETAIL, S.PROGRAMS], hidden: !hasWellness,
        show_in_mobile: hasWellness, order_mobile: 13, icon: 'wellness',
      },
    ],
  }
}

/**
 * The parent's permission is the only gate, as the sub-entries carry no `hidden`. The introduction
 * pages are listed on the parent because none of the sub-entries claims them.
 */
export const demoPrograms = ({ isBrookhale, isDemo, isVelmont }: Viewer): MenuItem => ({
  id: 'demo-program', title: translate('Programs'), state: 'demoPrograms',
  permission: isDemo && !isVelmont && !isBrookhale,
  select: [
    S.DEMO_EVERLY_WELL_PROGRAM_INTRODUCTION, S.DEMO_GINGER_PROGRAM_INTRODUCTION, S.DEMO_MAVEN_PROGRAM_INTRODUCTION,
    S.DEMO_ROUNDTRIP_PROGRAM_INTRODUCTION, S.DEMO_RX_LIVE_PROGRAM_INTRODUCTION, S.DEMO_VIRTA_PROGRAM_INTORDUCTION,
  ],
  order: 13, order_mobile: 10, platform: BOTH, icon: 'programs', mixpanel_event: 'Menu - Programs - CUSTOM',
  sub_items: [
    { id: 'programs-home', title: translate('Programs Home'), state: 'demoPrograms', select: [S.DEMO_PROGRAMS] },
    {
      id: 'recommended-programs', title: translate('Recommended Programs'), state: 'recommendedPrograms',
      select: [S.DEMO_RECOMMENDED_PROGRAMS],
    },
    {
      id: 'programs-in-progress', title: translate('Programs In Progress'), state: 'inProgressPrograms',
      select: [S.DEMO_IN_PROGRESS_PROGRAMS],
    },
    {
      id: 'completed-programs', title: translate('Completed Programs'), state: 'completedPrograms',
      select: [S.DEMO_COMPLETED_PROGRAMS, S.DEMO_SLEEP_PROGRAM_RESULTS, S.DEMO_SLEEP_PROGRAM_SURVEY],
    },
  ],
})
