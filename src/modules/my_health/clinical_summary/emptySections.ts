import { OV_CONSTANTS } from '@/core/constants'
import type { ClinicalSummary } from './clinicalSummary'
import { mayShareSection } from './mayShareSection'

const { CLINICAL_SUMMARY_KEYS: { CARE_NEEDS, ELIGIBLE_CARE_NEEDS }, CLINICAL_SUMMARY_MAP } = OV_CONSTANTS

/** A section is a list, or a record with lists. Any of them may be missing. */
const sizeOf = (section: object | null) =>
  (Array.isArray(section) ? section : Object.values(section ?? {}).filter((part) => Array.isArray(part)).flat()).length

export interface EmptySections { empty: number[], hasData: boolean }

/**
 * `empty` has the ids of sections without records, which can't be shared. Unknown `labs` count as
 * present. `whole` is the unfiltered result: sharing ignores filters, so its records count, too.
 */
export function emptySections({ summary, use_care_need_old_flow }: ClinicalSummary, labs?: unknown[], whole?: EmptySections): EmptySections {
  const unused = use_care_need_old_flow ? ELIGIBLE_CARE_NEEDS : CARE_NEEDS
  const sections = Object.entries({ ...summary, labs: labs ?? ['unknown'] }).filter(([key]) => key !== unused && key in CLINICAL_SUMMARY_MAP)
    .map(([key, section]) => ({ id: CLINICAL_SUMMARY_MAP[key as keyof typeof CLINICAL_SUMMARY_MAP], section }))
    .filter(({ id }) => mayShareSection(id))
  const empty: number[] = sections.filter(({ section }) => !sizeOf(section)).map(({ id }) => id)
  const hasData = empty.length < sections.length
  return whole ? { empty: empty.filter((id) => whole.empty.includes(id)), hasData: hasData || whole.hasData } : { empty, hasData }
}
