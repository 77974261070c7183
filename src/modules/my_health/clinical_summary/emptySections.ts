import { OV_CONSTANTS } from '@/core/constants'
import type { ClinicalSummary } from './clinicalSummary'

const { CLINICAL_SUMMARY_KEYS: { CARE_NEEDS, ELIGIBLE_CARE_NEEDS }, CLINICAL_SUMMARY_MAP } = OV_CONSTANTS

/** A section is a list, or a record with lists. Any of them may be missing. */
const sizeOf = (section: object | null) =>
  (Array.isArray(section) ? section : Object.values(section ?? {}).filter((part) => Array.isArray(part)).flat()).length

/** What of a summary can't be shared because there is nothing in it: ids of section choices. Labs that nobody knows of may be there. */
export function emptySections({ summary, use_care_need_old_flow }: ClinicalSummary, labs?: unknown[]) {
  const unused = use_care_need_old_flow ? ELIGIBLE_CARE_NEEDS : CARE_NEEDS
  const sections = Object.entries(summary).filter(([key]) => key !== unused && key in CLINICAL_SUMMARY_MAP)
  const empty = sections.filter(([, section]) => !sizeOf(section))
    .map(([key]) => CLINICAL_SUMMARY_MAP[key as keyof typeof CLINICAL_SUMMARY_MAP])
  if (labs?.length === 0) empty.push(CLINICAL_SUMMARY_MAP.labs)
  return { empty, hasData: empty.length < sections.length + 1 }
}
