/*
 * Builds the My Health section and exports the provider states that the Providers entry uses too.
 * The parent depends on a section right and on a health page that opens for the viewer, while the
 * sub-entries are hidden one by one by rights, page checks or patient portal tiles. The array
 * isn't sorted by place: the `order` numbers carry the sequence, and several differ for Velmont.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { pageOpens } from '@/core/guard/pathOpens'
import { translate } from '@/core/texts/texts'
import { healthPageOf } from '../firstReadableArea'
import type { MenuItem, Viewer } from '../menuItem'
import { hasSectionPermission, reads } from '../sectionRights'
import { BOTH, clicked } from './shared'

const { ROUTE_STATES: S } = OV_CONSTANTS

/** States of the member's own list of providers. */
export const CARE_TEAM = [
  S.ADD_DOCTOR_FACILITY, S.DOCTOR_ADD, S.DOCTOR_EDIT, S.FACILITY_ADD_EDIT, S.SELECT_SPECIALITY, S.DOCTORS_LIST,
]

/**
 * The section right alone isn't enough, as the viewer must also have a page to land on.
 * `healthPageOf` names the first health page that opens, and `pageOpens` then confirms it. With
 * rights to labs only, it returns `labs` and the check passes. If none of the health pages opens,
 * it returns `doctors_list`, which may still be closed, and that is the case the second check
 * catches.
 */
export function myHealth(viewer: Viewer): MenuItem {
  // Letters and Growth Charts depend on these tiles and not on rights; a tile that is absent hides
  // its sub-entry.
  const { isVelmont, portalTiles } = viewer
  // Within each edition the numbers 2 to 10 are given out once, so moving a sub-entry means
  // renumbering its neighbours. Labs, Connected Health, Health Assessments and Allergies are 4, 5,
  // 6 and 8 for Velmont, but 5, 3, 8 and 6 for the others. Care Team is for Velmont alone; the
  // others find their providers under the Providers entry, with the same id. Connected Health uses
  // two different checks, `reads` for `hidden` and the section right for `show_in_mobile`, so one
  // can pass without the other.
  return {
    id: 'my-health-item', title: translate('My Health'), state: 'health',
    permission: hasSectionPermission(viewer, 'my-health') && pageOpens(healthPageOf(viewer), {}, viewer.rights),
    order: isVelmont ? 4 : 6, order_mobile: isVelmont ? 4 : 3,
    platform: BOTH, icon: 'heartbeat', mixpanel_event: clicked('My Health'),
    sub_items: [
      {
        id: 'view-doctor-subitem', title: translate('Care Team'), state: 'viewDoctors', order: 1, select: CARE_TEAM,
        hidden: !isVelmont || !reads(viewer, 'doctors'),
      },
      {
        id: 'clinical-summary-subitem', title: translate('Health Summary'), state: 'health', order: 2,
        hidden: !reads(viewer, 'clinicalSummaryPage'),
        select: [
          S.CLINICAL_SUMMARY, S.CLINICAL_SUMMARY_ENCOUNTER, S.MEDICAL_SOURCES, S.MEMBER_CARE_PLAN_DETAIL,
          S.CARE_NEED_DETAIL_PAGE, S.SHARE_CLINICAL_SUMMARY, S.DOWNLOAD_CLINICAL_SUMMARY,
          S.INTERNAL_FAMILY_MEMBER_SURVEY, S.MEDICAL_DOCUMENTS, S.MEDICAL_DOC_SHARE,
        ],
      },
      {
        id: 'connected-health-subitem', title: translate('Connected Health'), state: 'connectedHealth',
        order: isVelmont ? 5 : 3, hidden: !reads(viewer, 'myFitness'),
        select: [S.MY_FITNESS, S.SOURCES, S.HEALTH_DATA, S.MY_FITNESS_DETAIL],
        show_in_mobile: hasSectionPermission(viewer, 'myFitness'), order_mobile: isVelmont ? 9 : 20, icon: 'device',
        mixpanel_event: clicked('Connected Health'),
      },
      {
        id: 'health-timeline-subitem', title: translate('Health Timeline'), state: 'healthTimeline',
        order: isVelmont ? 3 : 4, select: [S.HEALTH_TIMELINE], hidden: !pageOpens('health_timeline', {}, viewer.rights),
      },
      {
        id: 'labs-subitem', title: translate('Labs'), state: 'labs', order: isVelmont ? 4 : 5,
        select: [S.LABS, S.LAB_DETAIL], hidden: !reads(viewer, 'labs'),
      },
      {
        id: 'allergies-subitem', title: translate('Allergies'), state: 'allergies', order: isVelmont ? 8 : 6,
        select: [S.ADD_ALLERGY, S.EDIT_ALLERGY, S.ALLERGIES], hidden: !reads(viewer, 'allergy'),
      },
      {
        id: 'family-history-subitem', title: translate('Family History'), state: 'familyHistory', order: 7,
        select: [S.FAMILY_HISTORY, S.INVITE_FAMILY_MEMBER], hidden: !reads(viewer, 'familyHistory'),
      },
      {
        id: 'health-assesment-subitem', title: translate('Health Assessments'), state: 'healthAssessments',
        order: isVelmont ? 6 : 8, select: [S.MEDICAL_HISTORY_QUIZ, S.HEALTH_ASSESSMENTS, S.QUIZ_BASE],
        hidden: !reads(viewer, 'healthSurvey'),
      },
      {
        id: 'letters-subitem', title: translate('Letters'), state: 'mychartTile_letters', order: 9, select: [S.LETTERS],
        hidden: !portalTiles.letters,
      },
      {
        id: 'growthchart-subitem', title: translate('Growth Charts'), state: 'mychartTile_growthchart', order: 10,
        select: [S.GROWTH_CHART], hidden: !portalTiles.growthchart,
      },
      {
        id: 'medical-record-connection-subitem', title: translate('Medical Record Connection'),
        state: 'medicalConnection', hidden: !reads(viewer, 'doctors'),
        select: [S.MEDICAL_CONNECTION_LIST, S.MEDICAL_CONNECTION_DETAILS, S.MEDICAL_RECORD_AUTHORIZE],
      },
    ],
  }
}
