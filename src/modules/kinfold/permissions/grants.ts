import { OV_CONSTANTS } from '@/core/constants'
import type { KinfoldSectionChoice } from '@/shared/records/kinfoldMember'

/** Section id to permission id. A section that isn't shared has none. */
export type Grants = Record<string, number | undefined>

export const { all: FULL_ACCESS, clinicalSummaryAll: HEALTH_SUMMARY } = OV_CONSTANTS.SECTIONS_MAP
export const { KINFOLD_READ_PERMISSION: VIEW, KINFOLD_ALL_PERMISSION: EDIT } = OV_CONSTANTS

export const everySection = (sections: KinfoldSectionChoice[]) =>
  sections.flatMap((section) => [section, ...section.sub_categories ?? []])

/** Edit includes View, and switching either off removes both. */
export const grantAfter = (grant: number | undefined, pressed: number) =>
  (pressed === VIEW ? grant : grant === EDIT) ? undefined : pressed

/** The permission that all sections have in common. */
export function sharedGrant(grants: Grants, sections: KinfoldSectionChoice[]) {
  const [first, ...others] = sections.map(({ id }) => grants[id])
  return others.every((grant) => grant === first) ? first : undefined
}

/** Returns a grant for each section, also for those included in Full Access or the health summary. */
export function spelledOut(grants: Grants, sections: KinfoldSectionChoice[]): Grants {
  const full = grants[FULL_ACCESS]
  const grant = full ?? grants[HEALTH_SUMMARY]
  const meant = full ? everySection(sections) : sections.find(({ id }) => id === HEALTH_SUMMARY)?.sub_categories ?? []
  return { ...grants, ...grant && Object.fromEntries(meant.map(({ id }) => [id, grant])) }
}
/** Switches the health summary off if any of its parts has another permission. */
export function followParts(grants: Grants, sections: KinfoldSectionChoice[]) {
  const parts = sections.find(({ id }) => id === HEALTH_SUMMARY)?.sub_categories ?? []
  if (parts.some(({ id }) => grants[id] !== grants[HEALTH_SUMMARY])) grants[HEALTH_SUMMARY] = undefined
  followSections(grants, sections)
}

/** Gives Full Access the permission that all other sections have in common, or switches it off. */
export function followSections(grants: Grants, sections: KinfoldSectionChoice[]) {
  grants[FULL_ACCESS] = sharedGrant(grants, everySection(sections).filter(({ id }) => id !== FULL_ACCESS))
}

/** What the server keeps: Full Access alone, or each section that is shared. */
export function validatedPermissions(grants: Grants): Record<string, number> {
  const given = Object.entries(grants).filter((entry): entry is [string, number] => !!entry[1])
  const full = grants[FULL_ACCESS]
  return full ? { [FULL_ACCESS]: full } : Object.fromEntries(given)
}
