import { isSameId } from '@/core/isSameId'
import { fromUTC, shownDay } from '@/core/texts/days'
import type { ImmunizationChoice } from '@/modules/my_health/clinicalSummaryService'
import type { ImmunizationDose } from '@/modules/my_health/connected_health/dodirUPIService'

type Given = Pick<ImmunizationDose, 'date' | 'immunization'>

/** The day by which the next dose is due; undefined without a next dose, or without a date for it. */
export function dueDate(given: Given[], choices: Pick<ImmunizationChoice, 'id' | 'doses'>[]): string | undefined {
  const last = given.at(-1)
  const wait = choices.find(({ id }) => isSameId(id, last?.immunization?.immunization_id))?.doses?.[given.length]?.max_wait
  return wait ? shownDay(fromUTC(last!.date)?.add(wait, 'days')) : undefined
}
