import { OV_CONSTANTS } from '@/core/constants'
import type { Section } from '@/core/guard/sectionPermissions'
import { hasClaimsSectionPermission } from '../commonUtils/member/hasClaimsSectionPermission'
import type { Viewer } from './menuItem'

export const reads = ({ rights }: Pick<Viewer, 'rights'>, ...sections: Section[]) =>
  sections.some((section) => rights[section]?.read)

/** Whether any part of the health area opens. */
const readsHealth = (viewer: Viewer) => reads(viewer, ...OV_CONSTANTS.HEALTH_SECTIONS as Section[])

const tests = {
  'journey': (viewer: Viewer) => reads(viewer, 'journeys'),
  'kinfold': (viewer: Viewer) => reads(viewer, 'restrictedSection'),
  'my-health': (viewer: Viewer) => readsHealth(viewer) || (viewer.isVelmont && reads(viewer, 'doctors')),
  'myFitness': (viewer: Viewer) => reads(viewer, 'myFitness'),
  'my-doctors': (viewer: Viewer) => reads(viewer, 'doctors', 'teladoc'),
  'mychartTile_appointments': ({ portalTiles }: Viewer) => !!portalTiles.appointments,
  'scheduling': (viewer: Viewer) => reads(viewer, 'scheduling'),
  'medications-pharmacies': (viewer: Viewer) => reads(viewer, 'medication', 'pharmacies'),
  'claims-financials': ({ client, rights }: Viewer) =>
    hasClaimsSectionPermission(rights, !client.disable_claims_financials_page),
  'my-profile': (viewer: Viewer) => reads(viewer, 'profileSettings'),
  'support': (viewer: Viewer) => reads(viewer, 'restrictedSection'),
  'health-calendar': (viewer: Viewer) => reads(viewer, 'healthCalendar'),
  // The articles on benefits are in English only.
  'my-benefits': (viewer: Viewer) =>
    !!viewer.myBenefitsSectionId && !viewer.isSpanish && reads(viewer, 'restrictedSection'),
  'wellness-programs': (viewer: Viewer) => viewer.hasWellnessPrograms && reads(viewer, 'journeys'),
  'symptom-checker': ({ isVelmont }: Viewer) => isVelmont,
  'patientPortal': ({ client }: Viewer) => !!client.base_client_url,
}

/** Whether a part of the app is open to the member. Before the rights are known none is. */
export const hasSectionPermission = (viewer: Viewer, key: keyof typeof tests) =>
  Object.keys(viewer.rights).length > 0 && tests[key](viewer)
