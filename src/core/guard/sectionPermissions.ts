/*
 * Turns raw grants into a read flag and a change flag for each section. A plain section resolves a
 * single grant, from its own entry first and from broader ones after that. A derived section
 * resolves the grants of its members and merges them. Complete access bypasses the grants
 * altogether.
 */
import { OV_CONSTANTS } from '../constants/first'

export type Grant = number | undefined
export interface SectionRights { all: boolean, read: boolean }

const { KINFOLD_ALL_PERMISSION: ALL, KINFOLD_READ_PERMISSION: READ, SECTIONS_MAP } = OV_CONSTANTS
type SectionKey = keyof typeof SECTIONS_MAP

const CLINICAL = [
  'careNeeds', 'carePlans', 'diagnose', 'allergy', 'surgery', 'familyHistory', 'encounter', 'vital', 'immunization', 'procedure',
] as const
const PLAIN = [
  ...CLINICAL, 'medication', 'labs', 'healthSurvey', 'myFitness', 'teladoc', 'doctors', 'scheduling', 'pharmacies', 'claims',
  'digitalWallet', 'myPolicy', 'journeys', 'visit', 'healthCalendar', 'profileSettings', 'dataSharing',
] as const

/** Sections that take their rights from other sections: the widest of these rights counts. */
const DERIVED = {
  notification: [
    'clinicalSummaryAll', ...CLINICAL, 'healthSurvey', 'teladoc', 'claims', 'journeys', 'medication', 'profileSettings',
    'doctors', 'scheduling', 'labs', 'myFitness',
  ],
  healthTimeline: ['clinicalSummaryAll', ...CLINICAL, 'healthSurvey', 'teladoc', 'claims'],
  clinicalSummaryAll: ['clinicalSummaryAll', ...CLINICAL, 'medication', 'labs'],
  clinicalSummaryPage: ['clinicalSummaryAll', ...CLINICAL, 'medication'],
} as const

export type Section = typeof PLAIN[number] | keyof typeof DERIVED | 'restrictedSection'
/** What the acting member may see (`read`) and change (`all`), section by section. */
export type KinfoldSectionPermissions = Record<Section, SectionRights>

/**
 * Changing includes reading: [undefined, READ, ALL] sets both flags, [READ] sets only `read`, and
 * [undefined] sets neither.
 */
const rights = (grants: Grant[]): SectionRights => ({
  all: grants.includes(ALL), read: grants.includes(ALL) || grants.includes(READ),
})

export function sectionPermissions(grants: Record<string, Grant>, hasCompleteAccess: boolean): KinfoldSectionPermissions {
  const raw = (key: SectionKey) => grants[SECTIONS_MAP[key]]
  const grant = (key: SectionKey): Grant => {
    if (hasCompleteAccess) return ALL
    const inherited = (CLINICAL as readonly string[]).includes(key) ? raw('clinicalSummaryAll') : undefined
    // The first grant that is set wins, not the widest: READ on claims stays READ even if `all`
    // holds ALL. The restricted section never inherits, so it needs its own grant or complete
    // access.
    return raw(key) || inherited || (key === 'restricted' ? undefined : raw('all'))
  }
  // Members are looked up as grants, not as finished rights, so clinicalSummaryAll can list itself
  // without a loop. A grant for labs alone makes it readable.
  return {
    ...Object.fromEntries(PLAIN.map((key) => [key, rights([grant(key)])])),
    ...Object.fromEntries(Object.entries(DERIVED).map(([key, members]) => [key, rights(members.map(grant))])),
    restrictedSection: { all: !!grant('restricted'), read: !!grant('restricted') },
  } as KinfoldSectionPermissions
}
